/*
 * Shows how a raid ended and, if a box changed hands, its icon and name; a box ID of 0 brings up
 * the note that there is no award instead.
 */
#include "fight_keys.h"
#include "result.h"
#include "rob.pb.h"

namespace {

// The end of a raid: the box that changed hands, or a defeat.
class RobResultPanel final : public ResultScreen {
 public:
  static constexpr auto key = kCCB_RobResultPanel;
  explicit RobResultPanel(Layout& layout) : ResultScreen(layout, {}) {}

  void setData(const FightEnd& end) override {
    const auto result = end.as<RobFightResultMessage>();
    // An end that carries no raid result leaves the screen untouched.
    if (!result) return;
    const int box = result->repairboxid();
    show(end, {.won = result->success(), .texts = {{"goldBTF", 0}, {"jyBTF", 0}}});
    ui.get<Node>("noAwardTTF").setVisible(!box);
    ui.get<Node>("boxNod").setVisible(box);
    if (box)
      ui.get<Label>("boxTTF").setText(showIcon(ui.get<Node>("boxIconNod"), getLayerByItemID(box, {.opened = true})));
  }
};

const RegisterScreen<RobResultPanel> registered;

}  // namespace
