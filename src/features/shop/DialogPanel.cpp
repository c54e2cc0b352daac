#include "game_ui.h"
#include "keys.h"
#include "ways.h"

namespace {

// Says that there aren't enough diamonds, and offers to buy some.
class DialogPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DialogPanel;
  explicit DialogPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("cancelMBn", [this] { close(); });
    button("yesMBn", [this] {
      close();
      goTo("RechargePanel");
    });
  }
};

const RegisterScreen<DialogPanel> registered;

}  // namespace
