#include "show_hero.h"

#include "config.h"
#include "data_center.h"
#include "zhenrong.pb.h"

std::shared_ptr<OneCardItem> stubCard(int cardId, int color, int stage) {
  const Row row = config().cardinfo()[cardId];
  auto card = std::make_shared<OneCardItem>();
  card->set_carduid("0");
  card->set_cardid(cardId);
  card->set_cardname(row.text("cardName"));
  card->set_cardlevel(1);
  card->set_colorid(color ? color : row.num("colorID"));
  card->set_raceid(row.num("raceID"));
  card->set_stage(stage);
  return card;
}

void showHero(int cardId, int color, int stage, bool hideTalent) {
  const auto own = dataCenter().cardBagData().find(cardId);
  gameUI().openOrGet<PeopleInfoPanel>().show(
      own ? HeroLook{.card = own, .view = HeroView::justGot}
          : HeroLook{.card = stubCard(cardId, color, stage), .view = HeroView::notOwned, .hideTalent = hideTalent});
}
