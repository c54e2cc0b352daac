#include "config.h"
#include "help_panels.h"
#include "keys.h"

namespace {

// How the war goes, told once on this device.
class GuozhanGuidePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GuozhanGuidePanel;
  explicit GuozhanGuidePanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    showText(ui.get<ScrollView>("ttScr"), config().sysUsage()["guozhan"].text("systemUsage"));
  }
};

const RegisterScreen<GuozhanGuidePanel> registered;

}  // namespace
