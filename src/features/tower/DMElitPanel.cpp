#include "offers.h"
#include "TowerClr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "rewards.h"
#include "tower.pb.h"

namespace {

constexpr int kPlaces = 4, kFights = 3;

// The elite bosses, four at a time, beaten one after the other.
class DMElitPanel final : public BaseItem {
 public:
  static constexpr auto key = kCCB_DMElitPanel;
  explicit DMElitPanel(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("leftMBn", [this] { turn(-kPlaces); });
    button("rightMBn", [this] { turn(kPlaces); });
    button("fightMBn", [this] { room<TowerClr>().fightBoss(selected_); }).setEnabled(false);
    button("resetMBn", [this] { reset(); });
    for (int place = 1; place <= kPlaces; ++place)
      button(fmt::format("head{}MBn", place), [this, place] {
        if (isOpen(start_ + place - 1)) select(place);
      });
    state() ? show() : fillPage();
    ask(BossQueryRequestMessage(), [this] { show(); });
  }

 private:
  const BossQueryResultMessage* state() const { return room<TowerClr>().bosses().get(); }
  static int count() { return int(config().table("towerBossConfig").size()); }
  int killed() const { return state() ? state()->maxkilledbossid() : 0; }
  int unlocked() const { return state() ? state()->maxcanchallengeid() : 0; }
  bool isOpen(int boss) const {
    return boss <= count() && (boss <= killed() || (boss == killed() + 1 && boss <= unlocked()));
  }
  Node& at(const char* name, int place, const char* kind) {
    return ui.get<Node>(fmt::format("{}{}{}", name, place, kind));
  }

  void show() {
    if (selected_ && client().refreshes()) {  // the player's choice stays
      fillPage();
      select(selected_ - start_ + 1);
      return showCount();
    }
    const int next = killed() + (killed() < unlocked());
    start_ = next <= kPlaces ? 1 : std::max(1, std::min(next, count() - kPlaces + 1));
    selected_ = 0;
    fillPage();
    selectLast();
    ui.get<Button>("fightMBn").setEnabled(selected_ > 0);
    showCount();
  }
  void showCount() {
    const int left = state() ? state()->surpluscount() : 0;
    if (state()) ui.get<Label>("fightNumTTF").setText(fmt::format("{}/{}", left, std::max(left, kFights)));
  }

  void fillPage() {
    for (int place = 1; place <= kPlaces; ++place) {
      const int boss = start_ + place - 1;
      const Row row = config().table("towerBossConfig")[boss];
      at("place", place, "Nod").setVisible(row && state());
      at("light", place, "Spr").setVisible(false);
      if (!row) continue;
      const bool open = isOpen(boss);
      showHead(at("head", place, "Nod"), row.num("showMonsterID"), 97);
      at("lock", place, "Spr").setVisible(!open);
      ui.get<Label>(fmt::format("lockTxt{}BTF", place)).setText(open ? "" : lockText(boss));
    }
    ui.get<Button>("leftMBn").setVisible(start_ > 1);
    ui.get<Button>("rightMBn").setVisible(state() && start_ + kPlaces <= count());
  }
  std::string lockText(int boss) const {
    if (boss > unlocked()) return fmt::format("第{}层开启", 3 * boss);
    const Row before = config().cardinfo()[config().table("towerBossConfig")[boss - 1].num("showMonsterID")];
    return "战胜" + before.text("cardName") + "后开启";
  }

  void turn(int by) {
    start_ = std::max(1, std::min(start_ + by, count() - kPlaces + 1));
    fillPage();
    selectLast();
  }
  void selectLast() {
    for (int place = kPlaces; place > 0; --place)
      if (isOpen(start_ + place - 1)) return select(place);
    if (selected_) return;
    showBoss(config().table("towerBossConfig")[start_], false);
    ui.get<Label>("bossTTF").setText("？？？");
  }

  // Shows the boss, as a shadow if he can't be fought yet. Returns his name.
  std::string showBoss(const Row& boss, bool open) {
    const Row card = config().cardinfo()[boss.num("showMonsterID")];
    const auto picture = card.text("resourceID");
    if (picture.empty()) return "";
    sheet("card/card/" + picture + ".plist");
    auto& sprite = ui.get<Sprite>("bossSpr");
    sprite.setFrame("card_" + picture + ".png");
    sprite.setColor(open ? Color{255, 255, 255} : Color{8, 26, 40});
    return card.text("cardName");
  }

  void select(int place) {
    for (int i = 1; i <= kPlaces; ++i) at("light", i, "Spr").setVisible(i == place);
    selected_ = start_ + place - 1;
    const Row row = config().table("towerBossConfig")[selected_];
    ui.get<Label>("bossTTF").setText(showBoss(row, true));
    ui.get<Label>("contextBTF").setText(row.text("reamark"));
    const bool first = selected_ > killed();
    const Row awards =
        first ? config().table("towerBossFirstAwardConfig") : config().table("towerBossNormalAwardConfig");
    for (auto& icon : showRewards(ui.get<Node>("rewardNod"), awardViews(awards[selected_].rows("awards")))) {
      if (!first) break;
      auto badge = std::make_shared<Sprite>("molong_jy_shoutong.png");
      badge->setPosition({-40, 45});
      icon->addChild(badge, 10);
    }
  }

  void reset() {
    if (!state()) return;
    if (state()->surpluscount() > 0) return say("挑战次数为0时才能重置");
    if (!mayBuy("buyTowerBossResetLimit", state()->alreaybuybosscount())) return;
    const int price = config().table("buyTowerBoss")[1].num("needDiamond");
    const auto question = [this, price]() -> std::string {
      return !state() || state()->surpluscount() > 0 ? "" : fmt::format("是否花费{}钻石重置挑战次数？", price);
    };
    confirm(question, [this] { ask(BuyBossResetCountRequestMessage(), [this] { showCount(); }); });
  }

  int start_ = 1, selected_ = 0;
};

const RegisterScreen<DMElitPanel> registered;

}  // namespace
