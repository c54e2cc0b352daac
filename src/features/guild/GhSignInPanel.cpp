#include "GuildClr.h"
#include "config.h"
#include "data_center.h"
#include "keys.h"
#include "ways.h"

namespace {

constexpr int kFree = 1, kPaid = 2;

// The day's soup: a small bowl for nothing, a large one for diamonds.
class GhSignInPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhSignInPanel;
  explicit GhSignInPanel(Layout& layout) : BasePanel(layout) {
    const Row table = config().table("ghCheckIn");
    for (int type : {kFree, kPaid}) {
      ui.get<Label>(fmt::format("tili{}BTF", type)).setText(fmt::format("+{}", table[type].num("gainTili")));
      button(fmt::format("sign{}MBn", type), [this, row = table[type], type] { signIn(type, row); });
    }
    ui.get<Label>("zuanshiBTF").setText(table[kPaid].num("consumeDiamond"));
    button("closeMBn", [this] { close(); });
  }

 private:
  void signIn(int type, const Row& row) {
    if (type == kPaid && dataCenter().diamond() < row.num("consumeDiamond"))
      return confirm("钻石不足是否充值？", [] { goTo("RechargePanel"); });
    room<GuildClr>().signIn(type, row.num("gainTili"));
    close();
  }
};

const RegisterScreen<GhSignInPanel> panel;

}  // namespace
