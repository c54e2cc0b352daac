/*
 * Keeps a failed update in a flag until the logo's time is up, so that the start screen can report
 * it.
 */
#include "LogoPanel.h"

#include "login/LoadGamePanel.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public LogoPanel {
 public:
  using LogoPanel::key;
  static constexpr auto layout = "legacy/LogoPanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    after(3, [this] {
      // Copied first, so nothing of the panel is read after close().
      const bool failed = updateFailed_;
      close();
      auto& start = gameUI().openOrGet<LoadGamePanel>(kUIDepth_low);
      if (failed) start.showHttpFailed();
    });
  }
  void showHttpFailed() override { updateFailed_ = true; }

 private:
  bool updateFailed_ = false;
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
