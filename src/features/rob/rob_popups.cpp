#include "rob_popups.h"

#include "draws/presents.h"
#include "icons.h"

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
    reportReward(award, "抢夺奖励");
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
