/*
 * Shows one text and closes itself by a timer that ticks each second.
 */
#include "TipLabelPanel.h"

#include "game_ui.h"

namespace legacy {
namespace {

class Panel final : public Screen, public TipLabelPanel {
 public:
  using TipLabelPanel::key;
  static constexpr auto layout = "legacy/TipLabelPanel";
  explicit Panel(Layout& layout) : Screen(layout) {
    every(1, [this] {
      // The value before the decrement is tested: the ticks see 3, 2, 1 and 0, so the fourth
      // closes it.
      if (left_-- == 0) close();
    });
  }
  void setTipData(const std::string& text) override { ui.get<Label>("tip_labelTTF").setText(text); }

 private:
  int left_ = 3;
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
