#include "blessings.h"
#include "keys.h"

namespace {

// All that was gathered on this climb.
class DMPersonalDetailsPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMPersonalDetailsPanel;
  explicit DMPersonalDetailsPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("close2MBn", [this] { close(); });
  }

 private:
  BlessingSums sums_{*this};
};

const RegisterScreen<DMPersonalDetailsPanel> registered;

}  // namespace
