#include "rob_popups.h"

#include "icons.h"
#include "platform.h"
#include "thing_ids.h"

namespace {

class Award final : public BasePanel, public RobAwardDialog {
 public:
  using RobAwardDialog::key;
  explicit Award(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
  }
  void show(const AwardView& award) override {
    ui.get<Label>("nameTTF").setText(
        showIcon(ui.get<Node>("iconNod"), getLayerByItemID(award.id, {.quality = award.color}), 1.2f));
    ui.get<Label>("numTTF").setText(fmt::format("X{}", award.num));
    if (award.id == coin::diamond)
      platform().report("onReward", {{"amount", std::to_string(award.num)}, {"reason", "抢夺奖励"}});
  }
};

class Robot final : public BasePanel, public RobRobotDialog {
 public:
  using RobRobotDialog::key;
  explicit Robot(Layout& layout) : BasePanel(layout) {
    button("okMBn", [this] { close(); });
  }
  void show(const CardView& card) override {
    ui.get<Label>("nameTTF").setText(showIcon(ui.get<Node>("iconNod"), getHeadIconById(card), 1.2f));
  }
};

const RegisterScreen<Award> award;
const RegisterScreen<Robot> robot;

}  // namespace
