#include "game_ui.h"
#include "keys.h"
#include "quality.h"
#include "rewards.h"
#include "rows.h"
#include "vip_levels.h"

namespace {

constexpr int kCabins = 5;  // each level has another colour than its neighbours

struct VipPrivilegeCell : Piece {
  static constexpr auto layout = "VipPrivilegeCell";
  using Piece::Piece;
  void show(int level) {
    showIcon(ui.get<Node>("vipLvNod"), {digits("digit_", level)}, 0.5f);
    ui.get<Label>("vipNumTTF").setText(fmt::format("VIP{} 礼包", level));
    ui.get<Label>("privilegeBTF").setText(config().table("vipInfoConfig")[level].text("vipShowMsg"));
    ui.get<Sprite>("cabinSpr").setFrame(fmt::format("vip_cabin{}.png", 1 + (level - 1) % kCabins));
    const auto gift = vipGift(level);
    showRewards(ui.get<Node>("cellNod"), gift, {.step = 96, .scale = 0.8f, .names = true});
    ui.get<Node>("giftNod").setVisible(!gift.empty());
  }
};

// What each VIP level brings.
class VipPrivilegePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_VipPrivilegePanel;
  explicit VipPrivilegePanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    std::vector<int> levels;
    for (int level = 1; level <= highestVip(); ++level) levels.push_back(level);
    list.show(levels);
  }

 private:
  Rows<VipPrivilegeCell> list = rows<VipPrivilegeCell>("listNod", {.gap = 4});
};

const RegisterScreen<VipPrivilegePanel> registered;
const RegisterPiece<VipPrivilegeCell> cell;

}  // namespace
