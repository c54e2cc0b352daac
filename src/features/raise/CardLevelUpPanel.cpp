#include "heroes/CardLevelUpPanel.h"

#include "action.h"
#include "cardpro.pb.h"
#include "config.h"
#include "data_center.h"
#include "forecast.h"
#include "game_ui.h"
#include "icons.h"
#include "quality.h"
#include "rules.h"
#include "sound_handler.h"
#include "things.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kBowls[] = {10300004, 10300005, 10300006};  // small, medium, large
constexpr double kRepeat[] = {0.05, 0.1, 0.1};

class CardLevelUpPanelScreen final : public BasePanel, public CardLevelUpPanel {
 public:
  using CardLevelUpPanel::key;
  explicit CardLevelUpPanelScreen(Layout& layout) : BasePanel(layout) {
    sound("ui_composewing");
    keep(dataCenter().cardBagChanged.connect([this](auto& bag) { refresh(bag); }));
    keep(dataCenter().itemBagChanged.connect([this] { showCounts(); }));
  }
  void show(const std::shared_ptr<OneCardItem>& card) override;
  void closed() override { send(); }

  void touchBegan(Point at) override;
  void touchMoved(Point at) override {
    if (!slotAt(at)) repeat_ = {};
  }
  void touchEnd(Point) override { repeat_ = {}; }

 private:
  Progress progress() const { return {card_->cardlevel(), card_->exp()}; }
  int left(int slot) const { return std::max(0, ownedItems(kBowls[slot]) - fed_[size_t(slot)]); }
  std::optional<int> slotAt(Point at) const;
  Appetite appetite() const { return ::appetite(progress(), dataCenter().level()); }

  void refresh(const CardBag& bag);
  void showCounts();
  void showGrowth();
  void feed();
  void swallow(int slot);
  void stop(const std::string& why);
  void celebrate();
  void send();
  void finish();

  Button& closeMBn = button("closeMBn", [this] { finish(); });
  std::vector<Node*> slots = ui.outlets<Node>("itemFUp", 1, 3, "Spr");
  Sprite& levelUpTxtSpr = outlet("levelUpTxtSpr");
  std::shared_ptr<OneCardItem> card_;  // the bag's own: other screens show the growth at once
  std::array<int, 3> fed_{};           // since the screen opened; the server hears of it at the end
  std::optional<int> held_;
  Timer repeat_;
};

void CardLevelUpPanelScreen::show(const std::shared_ptr<OneCardItem>& card) {
  card_ = card;
  const Row hero = config().cardinfo()[card->cardid()];
  const auto picture = hero.text("resourceID");
  sheet("card/card/" + picture + ".plist");
  ui.get<Sprite>("cardSpr").setFrame("card_" + picture + ".png");
  Label& name = outlet("nameTTF");
  name.setText(card->cardname().empty() ? hero.text("cardName") : card->cardname());
  showQuality(name, std::max(card->colorid(), hero.num("colorID")));
  showRaceIcon(ui.get<Sprite>("raceSpr"), card->raceid());
  Label& stage = outlet("stageTTF");
  stage.setText(fmt::format("+{}", card->stage()));
  stage.setVisible(card->stage() > 0);
  for (int slot = 0; slot < 3; ++slot) {
    const Row bowl = config().wupingConfig()[kBowls[slot]];
    if (!bowl) continue;
    showIcon(ui.get<Node>(fmt::format("item{}Nod", slot + 1)),
             getLayerByItemID(kBowls[slot], {.quality = bowl.num("colorID")}));
    ui.get<Label>(fmt::format("itemName{}TTF", slot + 1)).setText(bowl.text("itemName"));
  }
  showCounts();
  showGrowth();
}

// Takes the hero's new record. It lacks what he was fed here, since the server doesn't know of that yet, so he is fed
// again.
void CardLevelUpPanelScreen::refresh(const CardBag& bag) {
  if (!card_) return;
  const auto card = bag.find(card_->carduid());
  if (!card) return;
  if (card != card_) {
    card_ = card;
    for (int slot = 0; slot < 3; ++slot)
      for (int bowl = 0; bowl < fed_[size_t(slot)]; ++bowl) swallow(slot);
  }
  show(card);
}

void CardLevelUpPanelScreen::showCounts() {
  for (int slot = 0; slot < 3; ++slot)
    ui.get<Label>(fmt::format("itemCount{}TTF", slot + 1)).setText(fmt::format("x{}", left(slot)));
}

void CardLevelUpPanelScreen::showGrowth() {
  const auto now = progress();
  const int span = levelSpan(now.level);
  ui.get<Label>("levelTTF").setText(now.level);
  ui.get<Label>("expTTF").setText(span > 0 ? fmt::format("{}/{}", now.exp, span) : "");
  ui.get<Bar>("expSpr").setPercent(span > 0 ? float(now.exp) * 100 / float(span) : 100);
}

std::optional<int> CardLevelUpPanelScreen::slotAt(Point at) const {
  for (int slot = 0; slot < int(slots.size()); ++slot)
    if (slots[size_t(slot)]->screenBox().contains(at)) return slot;
  return {};
}

void CardLevelUpPanelScreen::touchBegan(Point at) {
  repeat_ = {};
  held_ = slotAt(at);
  if (!held_ || !card_ || appetite() == Appetite::grownUp) return;
  repeat_ = every(kRepeat[*held_], [this] { feed(); });
  feed();
}

void CardLevelUpPanelScreen::feed() {
  soundHandler().playUISound("ui_bt_normal");
  const int slot = *held_;
  if (appetite() == Appetite::grownUp) return;
  if (appetite() == Appetite::full) {
    return stop(card_->cardlevel() == dataCenter().level() ? "经验已满，英雄等级不能超过战队等级！" : "");
  }
  if (!left(slot)) return stop(thingOf(kBowls[slot]).name() + "已经用完!");
  ++fed_[size_t(slot)];
  const int before = card_->cardlevel();
  swallow(slot);
  Node& light = ui.get<Node>(fmt::format("itemFram{}Spr", slot + 1));
  light.stopAllActions();
  light.setVisible(true);
  light.run(act::sequence(act::fadeIn(0.2), act::fadeOut(0.2)));
  showCounts();
  showGrowth();
  if (card_->cardlevel() > before && appetite() != Appetite::full) celebrate();
}

void CardLevelUpPanelScreen::swallow(int slot) {
  const auto grown = fed(progress(), config().wupingConfig()[kBowls[slot]].num("number"), dataCenter().level());
  card_->set_cardlevel(grown.level);
  card_->set_exp(int(grown.exp));
}

void CardLevelUpPanelScreen::stop(const std::string& why) {
  repeat_ = {};
  if (!why.empty()) say(why);
}

void CardLevelUpPanelScreen::celebrate() {
  soundHandler().playUISound("ui_composewing");
  Node& place = outlet("levelUpNod");
  effect("ui_kapaishengji", place, {place.width() / 2, place.height() / 2});
  levelUpTxtSpr.stopAllActions();
  levelUpTxtSpr.setVisible(false);
  levelUpTxtSpr.run(act::sequence(act::delay(0.1), act::show(), act::delay(0.5), act::hide()));
}

void CardLevelUpPanelScreen::send() {
  const auto fed = std::exchange(fed_, {});
  if (!card_ || fed == decltype(fed){}) return;
  CardProRequestMessage request;
  request.set_carduid(card_->carduid());
  request.set_xiaojingyandannum(fed[0]);
  request.set_zhongjingyandannum(fed[1]);
  request.set_dajingyandannum(fed[2]);
  client().send(request);
}

void CardLevelUpPanelScreen::finish() {
  closeMBn.setEnabled(false);
  send();
  close();
}

const RegisterScreen<CardLevelUpPanelScreen> registered;

}  // namespace
