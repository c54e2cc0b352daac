/*
 * Slides two sprites together, tells an open LineupPanel to enter its loading state, and on
 * playOpenAni() parts them again, closes and goes to the fight.
 */
#include "action.h"
#include "battle_handler.h"
#include "curtain.h"
#include "game_ui.h"
#include "lineup/LineupPanel.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public LoadingYunPanel {
 public:
  using LoadingYunPanel::key;
  static constexpr auto layout = "legacy/LoadingYunPanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    layerTouch()->setVisible(false);
    move(150, [] {
      if (auto* lineup = gameUI().get<LineupPanel>()) lineup->enterLoading();
    });
  }
  InFights inFights() const override { return InFights::stays; }
  void playOpenAni() override {
    move(650, [this] {
      close();
      battleHandler().gotoFight();
    });
  }

 private:
  void move(float apart, std::function<void()> arrived) {
    // Both move for half a second, but only the top one carries the callback, so it runs once. In
    // a parent 960 high, 150 puts them at 630 and 330.
    Node &top = ui.get<Node>("topSpr"), &bottom = ui.get<Node>("bottomSpr");
    const float middle = top.parent()->height() / 2;
    top.run(act::sequence(act::moveTo(0.5, {320, middle + apart}), act::call(std::move(arrived))));
    bottom.run(act::moveTo(0.5, {320, middle - apart}));
  }
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
