#include "LevelUpPanel.h"

#include "account.pb.h"
#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "NewSystemOpen.h"
#include "lineup/lineups.h"
#include "platform.h"
#include "sound_handler.h"

namespace {

constexpr int kSlots = 3;

int tiliLimit(int level) { return config().table("sysTiliLimit")[level].num("tiliLimit"); }

Row known(const Row& system) { return config().clientSystemConfig()[system.id()]; }
std::vector<Row> inOrderOfOpening() {
  std::vector<Row> all;
  for (Row row : config().sysOpen())
    if (const int edition = known(row).num("edition"); !edition || edition == build().GAME_NUM) all.push_back(row);
  std::ranges::stable_sort(all, {}, [](auto& row) { return row.num("minLevel"); });
  return all;
}
bool isListed(const Row& system) { return !system.text("showType").empty(); }
// A banner tells of it. Another server may open a system that this client doesn't know: then only its name is told.
bool isAnnounced(const Row& system) { return !known(system) || !known(system).text("way").empty(); }

class LevelUpPanelScreen final : public BasePanel, public LevelUpPanel {
 public:
  static constexpr auto key = kCCB_LevelUpPanel;
  explicit LevelUpPanelScreen(Layout& layout) : BasePanel(layout) {
    button("yesMBn", [this] { onClose(); });
    on<PlayerLevelUpResultMessage>([this](auto& rise) {
      if (toldTili_) return;
      if (!oldTili_) oldTili_ = rise.oldtili();  // several levels come one by one
      show("tili", *oldTili_, rise.nowtili());
    });
  }
  InFights inFights() const override { return InFights::waits; }
  void setVisible(bool on) override {
    const bool returns = on && !node().visible();
    BasePanel::setVisible(on);
    if (returns) celebrate();
  }
  void setData(const LevelUp& rise) override;

 private:
  void celebrate() {
    ui.run("riseTL");
    ui.run("lightTL");
    soundHandler().playFanfare("ui_battle_win", 5, *this);
  }
  void show(const std::string& value, int before, int now) {
    const bool risen = before != now;
    ui.get<Label>("c" + value + "BTF").setText(before);
    ui.get<Sprite>(value + "ArrowSpr").setGrey(!risen);
    auto& current = ui.get<Label>("n" + value + "BTF");
    current.setText(now);
    current.setColor(styleColor(risen ? "green" : "pale"));
  }
  void showItemByData(int slot, const Row& system, bool opened);
  void onClose();

  bool toldTili_ = false;  // whoever opened it may not have known the stamina
  std::optional<int> oldTili_;
  Row opened_;  // for the banner: a listed one if there is any
};

void LevelUpPanelScreen::setData(const LevelUp& rise) {
  toldTili_ = rise.tili.has_value();
  oldTili_ = {};
  const auto& me = dataCenter();
  const int level = rise.level, before = rise.oldLevel.value_or(std::min(me.level(), level - 1));
  for (auto* value : {"lv", "cardtop", "equiptop"}) show(value, before, level);
  show("tilitop", tiliLimit(before), tiliLimit(level));
  show("tili", rise.oldTili.value_or(me.tili()), rise.tili.value_or(me.tili()));
  show("cardcount", lineupLimit(before).listed, lineupLimit(level).listed);

  opened_ = {};
  int slot = 0;
  for (const Row& system : inOrderOfOpening()) {
    const int opens = system.num("minLevel");
    const bool opensNow = opens > before && opens <= level && isAnnounced(system);
    if (opensNow && isListed(system) >= isListed(opened_)) opened_ = system;
    if (opens >= level && isListed(system) && slot < kSlots) showItemByData(++slot, system, opens == level);
  }
  while (slot < kSlots) ui.get<Node>(fmt::format("item{}Nod", ++slot)).setVisible(false);
  celebrate();
  platform().report("onLevel", {{"account", me.playerUID()}, {"level", std::to_string(level)}});
}

void LevelUpPanelScreen::showItemByData(int slot, const Row& system, bool opened) {
  const auto of = [&](const char* what, const char* kind) { return fmt::format("{}{}{}", what, slot, kind); };
  ui.get<Node>(of("item", "Nod")).setVisible(true);
  ui.get<Sprite>(of("itemBg", "Spr")).setFrame(opened ? "row_on.png" : "row.png");
  ui.get<Node>(of("itemFlag", "Spr")).setVisible(opened);
  ui.get<Node>(of("itemBt", "Spr")).setVisible(!opened);
  Label& caption = outlet(of("itemBt", "BTF"));
  caption.setVisible(!opened);
  caption.setText(fmt::format("{}级开启", system.num("minLevel")));
  ui.get<Label>(of("itName", "BTF")).setText(system.text("name"));
  ui.get<Label>(of("itCon", "BTF")).setText(system.text("showContent"));
  const auto picture = system.text("showPic");
  if (picture.starts_with("rw_")) sheet("task/" + picture.substr(3) + ".plist");
  Sprite& icon = outlet(of("itemIcon", "Spr"));
  if (!icon.setFrame(picture + ".png")) icon.setFrame("sign_lucky.png");
}

// Closes the panel and shows the system that has just opened. After a fight that waits until the player has seen what he
// has won, and has left.
void LevelUpPanelScreen::onClose() {
  close();
  if (!opened_) return;
  gameUI().comes(GameUI::News::offer,
                 [system = opened_] { gameUI().openOrGet<NewSystemOpen>(kUIDepth_highAlert + 1).setData(system); });
}

const RegisterScreen<LevelUpPanelScreen> registered;

}  // namespace
