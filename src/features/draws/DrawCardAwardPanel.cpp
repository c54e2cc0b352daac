#include "DrawCardAwardPanel.h"

#include "action.h"
#include "config.h"
#include "data_center.h"
#include "DrawsClr.h"
#include "guide/GuideClr.h"
#include "hero_poster.h"
#include "huodong.pb.h"
#include "icons.h"
#include "item.pb.h"
#include "sound_handler.h"

namespace {

constexpr int kPlaces = 10, kLargePlace = 1;          // of the ten; counted from 0
constexpr Point kChest{320, 320};
constexpr int kBoxes[] = {10300051, 10310051};       // gold, fashion
constexpr int kHeroFragments = 105;

class Panel final : public BasePanel, public DrawCardAwardPanel, public Arriving {
 public:
  using DrawCardAwardPanel::key;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    for (const char* name : {"ui_draw_card", "ui_draw_item"}) sound(name);
    ui.get<Node>("lightSpr").run(act::forever(act::rotateBy(8, 360)));
    button("peoOkMBn", [this] { onClose(); });
    button("chakanMBn", [this] { onChakan(); });
    button("useAllMBn", [this] { useAllTreasure(); });
    keep(dataCenter().itemBagChanged.connect([this] { refreshXunbaoqiCount(); }));
  }

  void show(const DrawResult& result) override;
  void refreshXunbaoqiCount() override;
  HeroPoster& poster() override { return poster_; }
  bool closesAtOnce() const override { return true; }
  void closed() override {
    if (Clrs::exists()) room<GuideClr>().showGuide();   // at a restart the rooms go first
  }

 private:
  bool usesThings() const { return result_.kind == Draw::token || result_.kind == Draw::box; }
  int thing() const { return result_.kind == Draw::token ? kXunbaoling : kBoxes[result_.boxType == 1]; }
  void showOne(const AwardView& item);
  void showTen();
  void showButtons();
  void playDrawCard(int i, bool showHero);
  void land(int i);
  void onChouka();
  void onChakan();
  void useAllTreasure();
  void onClose();
  // The best hero takes the large place.
  int placeOf(int i) const { return i == best_ ? kLargePlace : i == kLargePlace ? best_ : i; }
  Node& of(const char* what, int i) { return ui.get<Node>(fmt::format("{}{}Nod", what, placeOf(i) + 1)); }

  DrawResult result_;
  int best_ = kLargePlace;
  HeroPoster poster_{*this};
  Node& tenMeu = outlet("tenMeu");
  Node& tenNod = outlet("tenNod");
  Button& againMBn = button("againMBn", [this] { onChouka(); });
};

void Panel::show(const DrawResult& result) {
  result_ = result;
  if (result_.items.empty()) return close();
  if (result_.items.size() > kPlaces) result_.items.resize(kPlaces);
  setAllButtonEnabled(true);
  const bool ten = result_.kind == Draw::ten, hero = !ten && isHero(result_.items[0].id);
  ui.get<Node>("peoNod").setVisible(hero);
  ui.get<Node>("thingsNod").setVisible(!hero);
  ui.get<Node>("oneNod").setVisible(!ten);
  tenNod.setVisible(ten);
  showButtons();
  poster_.clear();
  if (ten) return showTen();
  if (!hero) return showOne(result_.items[0]);
  room<GuideClr>().showGuide();
  soundHandler().playUISound("ui_draw_card");
  poster_.show({result_.items[0], ""});
  burst();
}

void Panel::showOne(const AwardView& item) {
  soundHandler().playUISound("ui_draw_item");
  Node& place = ui.get<Node>("itemNod");
  Label& name = ui.get<Label>("oneNameTTF");
  name.setText(showIcon(place, getLayerByItemID(item.id, {.quality = item.color, .count = item.num, .kind = RectType::Fang}), 1.8f));
  place.stopAllActions();
  place.setScale(0.2f);
  place.run(act::sequence(act::scaleTo(0.2, 1.15f), act::scaleTo(0.1, 1)));
}

// What may be done with the result: another draw says what it takes.
void Panel::showButtons() {
  const auto limits = config().choukaLimitConfig();
  const bool diamonds = result_.kind == Draw::diamond || result_.kind == Draw::ten, ten = result_.kind == Draw::ten;
  ui.get<Node>("chakanMBn").setVisible(!ten && isHero(result_.items[0].id));
  againMBn.setVisible(result_.kind != Draw::prize && result_.again);
  ui.get<Label>("again1BTF").setText(ten ? "再抽十次" : result_.kind == Draw::box ? "再开一次" : "再抽一次");
  ui.get<Node>("zuanshiNod").setVisible(diamonds);
  ui.get<Node>("xblhavecountBTF").setVisible(usesThings());
  ui.get<Label>("zuanshiBTF").setText(limits.num(ten ? "tenDiamondNeed" : "oneDiamondNeed"));
  Label& pity = ui.get<Label>("bottomtitle1BTF");
  pity.setVisible(result_.kind == Draw::diamond);
  pity.setText(fmt::format("再购买{}次后，下次必得一张五星英雄", result_.remainCount));
  ui.get<Node>("useAllMBn").setVisible(false);
  refreshXunbaoqiCount();
}

void Panel::refreshXunbaoqiCount() {
  if (!usesThings()) return;
  const auto name = config().wupingConfig()[thing()].text("itemName");
  ui.get<Label>("xblhavecountBTF").setText(fmt::format("{} ×{}", name, ownedItems(thing())));
  ui.get<Node>("useAllMBn").setVisible(ownedItems(thing()) > 0);
}

// Ten things fly out of the chest, one after the other. A hero among them arrives first.

void Panel::showTen() {
  const auto best = std::ranges::max_element(result_.items, {}, [](auto& item) { return isHero(item.id) ? item.color : -1; });
  best_ = isHero(best->id) ? int(best - result_.items.begin()) : kLargePlace;
  for (int i = 0; i < kPlaces; ++i) {
    of("num", i).setVisible(false);
    if (i >= int(result_.items.size())) continue;
    const auto& item = result_.items[size_t(i)];
    const bool round = isHero(item.id) || item.id / 100000 == kHeroFragments;
    const auto icon = getLayerByItemID(item.id, {.quality = item.color, .count = item.num, .kind = round ? RectType::Yuan : RectType::Fang});
    ui.get<Label>(fmt::format("name{}BTF", placeOf(i) + 1)).setText(showIcon(of("icon", i), icon));
  }
  tenMeu.setVisible(false);
  playDrawCard(0, true);
}

void Panel::playDrawCard(int i, bool showHero) {
  if (i >= int(result_.items.size())) return tenMeu.setVisible(true);
  if (showHero && isHero(result_.items[size_t(i)].id))
    return showArrival(result_.items[size_t(i)], whileAlive([this, i] { playDrawCard(i, false); }));
  auto blank = std::make_shared<Sprite>("dc_blank.png");
  blank->setPosition(kChest);
  blank->setScale(0.2f);
  tenNod.addChild(blank, 1);
  blank->run(act::sequence(act::parallel(act::scaleTo(0.4, 0.6f), act::rotateBy(0.4, 360), act::moveTo(0.4, of("num", i).position())),
                           act::call([this, i] { land(i); }), act::removeSelf()));
}

void Panel::land(int i) {
  soundHandler().playUISound("ui_draw_item");
  of("num", i).setVisible(true);
  auto light = std::make_shared<Sprite>();
  light->setPosition(of("num", i).position());
  tenNod.addChild(light, -1);
  FrameAnimation flare{.frames = {}, .delay = 0.1};
  for (int n = 1; n <= 5; ++n) flare.frames.push_back(fmt::format("dc_light_0{}.png", n));
  light->run(act::sequence(act::frames(flare), act::call([this, i] { playDrawCard(i + 1, true); }), act::removeSelf()));
}

void Panel::onChouka() {
  if (usesThings() && !ownedItems(thing())) return createAutoCloseAlert("道具不足!");
  switch (result_.kind) {
    case Draw::token: return room<DrawsClr>().ChoukaDaojuChooseRequest();
    case Draw::diamond: return room<DrawsClr>().ChoukaDiamondChooseRequest();
    case Draw::ten: return room<DrawsClr>().ChoukaDiamondChooseTenRequest();
    case Draw::prize: return;
    case Draw::box: break;
  }
  GoldBoxOpenRequestMessage open;
  open.set_type(result_.boxType);
  rememberHeroes();
  client().send(open);
}

void Panel::useAllTreasure() {
  rememberHeroes();
  if (result_.kind == Draw::token) return void(client().send(UseAllTreasureRequestMessage()));
  AllGoldBoxOpenRequestMessage open;
  open.set_type(result_.boxType);
  client().send(open);
}

void Panel::onChakan() {
  setAllButtonEnabled(false);
  after(0.5, [this] { poster_.view(whileAlive([this] { setAllButtonEnabled(true); })); });
}

void Panel::onClose() {
  setAllButtonEnabled(false);
  close();
}

const RegisterScreen<Panel> registered;

}  // namespace
