#include "game_ui.h"
#include "keys.h"
#include "ways.h"

namespace {

// There aren't enough diamonds: on to where there are more?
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
