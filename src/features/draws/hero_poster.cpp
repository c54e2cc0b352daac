#include "hero_poster.h"

#include "action.h"
#include "burst.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "gear/show_hero.h"
#include "quality.h"
#include "zhenrong.pb.h"

namespace {

constexpr float kCardWidth = 640, kBackScale = 1.7f;
constexpr float kNews = 172;  // so far down from the top reaches the strip where news scroll by
constexpr double kNoteStays = 6;
constexpr std::string_view kRaceNames[] = {"renzu", "maozu", "jixiezu", "guzu", "longzu", "shouhuzu"};

std::string colourOf(int quality) {
  const auto name = getColorName(quality);
  return name.empty() ? name : name + "色";
}

// The best quality in which this hero is among them, in any shape; 0 if he isn't.
int ownedQuality(const Records<OneCardItem>& heroes, int id) {
  int quality = 0;
  for (auto& card : heroes)
    if (card->cardid() == id || compareForShizhuang(card->cardid(), id)) quality = std::max(quality, card->colorid());
  return quality;
}

// As he comes: in his own quality if the server doesn't say another.
int qualityOf(const AwardView& hero) {
  return std::clamp(hero.color ? hero.color : config().cardinfo()[hero.id].num("colorID"), 1, 7);
}

int fragmentsFor(int quality) { return config().cardComposeFenjie()[quality].num("decomposeNum"); }

// With him, so that a second one in the same draw isn't called new.
Records<OneCardItem> with(const AwardView& hero, Records<OneCardItem> heroes) {
  auto& card = *heroes.emplace_back(std::make_shared<OneCardItem>());
  card.set_cardid(hero.id);
  card.set_colorid(qualityOf(hero));
  return heroes;
}

}  // namespace

std::vector<AwardView> asTheyCame(std::vector<AwardView> given) {
  auto heroes = dataCenter().oldCardBagData();
  for (auto& one : given) {
    if (!isHero(one.id)) continue;
    const int quality = qualityOf(one), fragments = config().cardinfo()[one.id].num("suipianID");
    if (!fragments || ownedQuality(heroes, one.id) < quality) heroes = with(one, std::move(heroes));
    else one = {.id = fragments, .num = fragmentsFor(quality) * std::max<int64_t>(1, one.num)};
  }
  return given;
}

HeroPoster::HeroPoster(Piece& screen) : screen_(screen), ui_(screen.ui) {
  ui_.get<Node>("biganimSpr").run(act::forever(act::rotateBy(8, 360)));
}

void HeroPoster::show(const Arrival& arrival) {
  arrival_ = arrival;
  const Row row = config().cardinfo()[arrival.hero.id];
  const int quality = arrival_.hero.color = qualityOf(arrival.hero);
  ui_.get<Sprite>("groundSpr").setFrame(burstOf(quality));

  const auto picture = row.text("resourceID");
  screen_.sheet("card/card/" + picture + ".plist");
  Sprite& card = ui_.get<Sprite>("peoSpr");
  card.setVisible(card.setFrame("card_" + picture + ".png"));
  const float room = display().PreferredUISize.height - kNews - card.y();
  if (card.width() > 0) card.setScale(std::min(kCardWidth / card.width(), room / card.height()));

  Label& name = ui_.get<Label>("cardnameBTF");
  name.setText(arrival.name.empty() ? row.text("cardName") : arrival.name);
  name.setColor(getColorByColorID(quality));
  const int race = row.num("raceID");
  showRaceIcon(ui_.get<Sprite>("raceSpr"), race);
  if (race >= 1 && race <= int(std::size(kRaceNames)))
    ui_.get<Sprite>("raceNameSpr").setFrame(fmt::format("CK_{}.png", kRaceNames[race - 1]));
  showTypeIcon(ui_.get<Sprite>("liminzhiTypeSpr"), row.num("typeID"));
  stars_ = std::clamp(row.num("star"), 0, 5);
  showStar(ui_, "xjS", stars_);
  tellOwned();
  dataCenter().setOldCardBagData(with(arrival.hero, dataCenter().oldCardBagData()));
}

void HeroPoster::tellOwned() {
  hide_.stop();
  const int had = ownedQuality(dataCenter().oldCardBagData(), arrival_.hero.id), now = arrival_.hero.color;
  Node& note = ui_.get<Node>("ownCardNod");
  owned_ = had > 0;
  note.setVisible(owned_);
  if (!owned_) return;
  Label& first = ui_.get<Label>("flag110BTF");
  Label& second = ui_.get<Label>("flag111BTF");
  if (had < now) {
    first.setText(fmt::format("恭喜获得{}英雄,原有{}英雄将", colourOf(now), colourOf(had)));
    second.setText("被替换为新英雄");
    return;
  }
  first.setText("已经拥有该英雄，本次获得英雄将");
  second.setText(fmt::format("自动转换转化为碎片{}个。", fragmentsFor(now)));
  hide_ = screen_.after(kNoteStays, [this] {
    owned_ = false;
    ui_.get<Node>("ownCardNod").setVisible(false);
  });
}

void HeroPoster::turn() {
  if (!hero()) return;
  Node& back = ui_.get<Node>("backSpr");
  Node& card = ui_.get<Node>("peoSpr");
  const float full = card.scale();
  card.setVisible(false);
  back.setVisible(true);
  back.setScale(kBackScale);
  back.run(act::sequence(act::scaleTo(0.12, 0, kBackScale), act::scaleTo(0.12, kBackScale, kBackScale),
                         act::scaleTo(0.12, 0, kBackScale), act::hide(), act::call([&card, full] {
                           card.setVisible(true);
                           card.setScale(0, full * 0.8f);
                           card.run(
                               act::sequence(act::scaleTo(0.14, full * 1.06f, full * 1.06f), act::scaleTo(0.1, full)));
                         })));
  for (const char* later : {"nameNod", "ownCardNod"}) ui_.get<Node>(later).setVisible(false);
  for (int star = 1; star <= stars_; ++star) ui_.get<Node>(fmt::format("xjS{}Spr", star)).setVisible(false);
}

void HeroPoster::land() {
  if (!hero()) return;
  for (int star = 1; star <= stars_; ++star) ui_.get<Node>(fmt::format("xjS{}Spr", star)).setVisible(false);
  Node& name = ui_.get<Node>("nameNod");
  name.setVisible(true);
  name.setScale(2.4f);
  name.run(act::scaleTo(0.18, 1));
  landStar(1);
}

void HeroPoster::landStar(int star) {
  if (star > stars_) {
    gameUI().shake(1);
    ui_.get<Node>("ownCardNod").setVisible(owned_);
    return;
  }
  Node& sprite = ui_.get<Node>(fmt::format("xjS{}Spr", star));
  const float scale = sprite.scale();
  sprite.setVisible(true);
  sprite.setScale(scale * 3);
  sprite.run(act::sequence(act::parallel(act::fadeIn(0.2), act::scaleTo(0.2, scale)),
                           act::call([=, this] { landStar(star + 1); })));
}

void HeroPoster::view(std::function<void()> closed) {
  showHero(hero(), arrival_.hero.color);
  if (auto* page = gameUI().get(kCCB_PeopleInfoPanel)) whenClosed(*page, std::move(closed));
  else closed();
}
