#include "action.h"
#include "betting.h"
#include "icons.h"
#include "keys.h"

namespace {

constexpr std::pair<int, const char*> kStages[] = {{8, "eightMBn"}, {4, "fourMBn"}, {2, "twoMBn"}};
constexpr double kTurnsEvery = 4, kTurns = 2;

// The festival's bracket on a slate, from the outside in.
class FestivalStakePanel final : public BettingPage<Festival> {
 public:
  static constexpr auto key = kCCB_FestivalStakePanel;
  explicit FestivalStakePanel(Layout& layout) : BettingPage(layout, kStages[0].first) {
    for (auto [stage, tab] : kStages) {
      button(tab, [this, stage] { query(stage); });
      ui.get<Node>(fmt::format("stage{}Nod", stage)).setVisible(false);
      for (int match = 0; match < stage / 2; ++match)
        button(control(stage, match), [this, match] { openMatch(match); });
    }
    turning_ = every(kTurnsEvery, [this] { turn(); });
    query(type_);
  }

 private:
  static std::string control(int stage, int match) { return fmt::format("match{}_{}MBn", stage, match + 1); }

  void draw() override {
    for (auto [stage, tab] : kStages) {
      ui.get<Button>(tab).setSelected(stage == type_);
      ui.get<Node>(fmt::format("stage{}Nod", stage)).setVisible(stage == type_);
    }
    for (int match = 0; match < type_ / 2; ++match) {
      const bool known = match < matches();
      auto& disc = ui.get<Button>(control(type_, match));
      disc.setVisible(known && drawn(match));
      for (int place : {2 * match, 2 * match + 1}) drawContestant(place, known);
      if (known) disc.setNormalFrame(over(match) ? "jingcai/ciyuan_jingcai_hf.png" : "jingcai/ciyuan_jingcai_jc.png");
    }
  }

  void drawContestant(int place, bool known) {
    const auto name = [&](const char* what) { return fmt::format("{}{}_{}", what, type_, place + 1); };
    ui.get<Node>(name("rival")).setVisible(known);
    auto& way = ui.get<Node>(name("way"));
    way.setVisible(known);
    if (!known) return;
    const auto& one = contestant(place);
    const bool finished = over(place / 2), own = one.playeruid() == dataCenter().playerUID();
    auto& head = ui.get<Node>(name("head"));
    const bool decided = !one.playeruid().empty();
    showIcon(head, {decided ? roundHead(one.headid(), 96) : nullptr});
    ui.get<Node>(name("nobody")).setVisible(!decided);
    ui.get<Node>(name("level")).setVisible(one.playerlevel());
    head.setOpacity(finished && !one.iswin() ? 110 : 255);
    ui.get<Label>(name("name")).setText(one.playername());
    ui.get<Label>(name("lv")).setText(one.playerlevel());
    ui.get<Label>(name("power")).setText(one.zhanli() ? fmt::format("战力 {}", one.zhanli()) : "");
    ui.get<Node>(name("bet")).setVisible(one.isstake());
    auto& result = ui.get<Sprite>(name("result"));
    result.setVisible(finished);
    result.setFrame(one.iswin() ? "saichang/ciyuan_saichang_shengli.png" : "saichang/ciyuan_saichang_shibai.png");
    way.setColor(own ? Color{255, 200, 72} : Color{232, 240, 232});
    way.setOpacity(own || one.iswin() ? 255 : 120);
    way.setZ(own ? 1 : 0);
  }

  // Animates the matches that the player can still bet on.
  void turn() {
    for (int match = 0; match < matches(); ++match)
      if (!over(match)) ui.get<Button>(control(type_, match)).run(act::rotateBy(kTurns, 720));
  }

  Timer turning_;
};

const RegisterScreen<FestivalStakePanel> registered;

}  // namespace
