#include "popups.h"

#include "draws/presents.h"
#include "icons.h"

namespace {

class RobAwardDialogScreen final : public BasePanel, public RobAwardDialog {
 public:
  using RobAwardDialog::key;
  explicit RobAwardDialogScreen(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
  }
  void show(const AwardView& award) override {
    ui.get<Label>("nameTTF").setText(
        showIcon(ui.get<Node>("iconNod"), getLayerByItemID(award.id, {.quality = award.color}), 1.2f));
    ui.get<Label>("numTTF").setText(fmt::format("X{}", award.num));
    reportReward(award, "抢夺奖励");
  }
};

class RobRobotDialogScreen final : public BasePanel, public RobRobotDialog {
 public:
  using RobRobotDialog::key;
  explicit RobRobotDialogScreen(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
  }
  void show(const CardView& card) override {
    ui.get<Label>("nameTTF").setText(showIcon(ui.get<Node>("iconNod"), getHeadIconById(card), 1.2f));
  }
};

const RegisterScreen<RobAwardDialogScreen> award;
const RegisterScreen<RobRobotDialogScreen> robot;

}  // namespace
