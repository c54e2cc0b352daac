// Keeps the player's heroes and their fragments as the server changes them.
#include "config.h"
#include "data_center.h"
#include "draws/keys.h"
#include "game_ui.h"
#include "hero_show.h"
#include "gear/PeopleInfoPanel.h"
#include "sound_handler.h"
#include "zhenrong.pb.h"

namespace {

enum Push { kAdd = 0, kShapeGone = 3, kShapeNew = 4 };  // a hero changes his shape: one card goes, then another comes

class CardsClr : public Clr {
 public:
  CardsClr() {
    store<CardBagQueryResultMessage>([](auto& bag) {
      dataCenter().setCardBagData(bag.cards());
      dataCenter().cardBagChanged(dataCenter().cardBagData());
      checkHeroShow(dataCenter().cardBagData());
    });
    store<CardSuipianBagQueryResultMessage>([](auto& bag) {
      for (auto& heap : bag.cardsuipian()) print("碎片ID:{}", heap.cardsuipianid());
      dataCenter().setCardDebrisData(bag.cardsuipian());
      dataCenter().cardSuipianChanged();
    });
    store<CardBagFlushMessage>([this](auto& push) { cardBagFlush(push); });
    store<CardSuipianFlushMessage>([](auto& push) {
      dataCenter().cardDebrisData().apply(BagChange(push.mod()), push.cardsuipian());
      dataCenter().cardSuipianChanged();
      print("cardBagChangedFlushUI数据进行刷新！");
    });
    on<CheckPlayerCardWithEquipResultMessage>([](const std::shared_ptr<CheckPlayerCardWithEquipResultMessage>& hero) {
      if (gameUI().hasLeft(PeopleInfoPanel::key)) return;
      gameUI().openOrGet<PeopleInfoPanel>().show(
          {.card = std::make_shared<OneCardItem>(hero->card()), .view = HeroView::others, .gear = hero});
    });
  }

 private:
  void cardBagFlush(const CardBagFlushMessage& push) {
    CardBag& bag = dataCenter().cardBagData();
    const auto& card = push.cards();
    if (push.mod() == kShapeGone) {  // the screens wait for the other card
      gone_ = bag.apply(BagChange::del, card);
      return;
    }
    const bool added = push.mod() == kAdd || push.mod() == kShapeNew;
    if (push.mod() == kShapeNew) {
      bag.insert(bag.begin() + std::ptrdiff_t(std::min(gone_.value_or(bag.size()), bag.size())),
                 std::make_shared<OneCardItem>(card));
      if (!gameUI().get(kCCB_DrawCardEffectPanel)) {
        soundHandler().playUISound("ui_draw_card");
        gameUI().add(kCCB_DrawCardEffectPanel);
      }
    } else if (auto place = bag.apply(BagChange(push.mod()), card)) {
      gone_ = place;
    }
    dataCenter().cardBagChanged(bag);
    if (added) checkHeroShow(bag);
  }

  std::optional<size_t> gone_;  // where the last card taken out stood
};

const RegisterClr<CardsClr> registered;

}  // namespace
