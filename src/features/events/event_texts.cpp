// What an event is about, and what can be won.
#include "common.h"
#include "event_popups.h"
#include "help_panels.h"
#include "draws/presents.h"

namespace {

class Description final : public BasePanel, public ActivityDescPanel {
 public:
  using ActivityDescPanel::key;
  explicit Description(Layout& layout) : BasePanel(layout) {
    button("sureMBn", [this] { close(); });
  }
  void show(const std::string& text) override { showText(outlet("textScr"), text); }
};

class Remark final : public BasePanel, public ActivityRemarkPanel {
 public:
  using ActivityRemarkPanel::key;
  explicit Remark(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(const Row& event) override {
    if (event.has("detail"))
      fill(event.text("desc"),
           formatTimeStr(event.text("taskStartTime")) + "———" + formatTimeStr(event.text("taskEndTime")),
           event.text("detail"));
    else fill(event.text("title"), fmt::format("开服第{}天", event.num("day")), event.text("desc"));
  }

 private:
  void fill(const std::string& title, const std::string& time, const std::string& text) {
    ui.get<Label>("titleTTF").setText(title);
    ui.get<Label>("timeTTF").setText(time);
    showText(outlet("textScr"), text);
  }
};

class Preview final : public BasePanel, public AwardItemPreviewPanel {
 public:
  using AwardItemPreviewPanel::key;
  explicit Preview(Layout& layout) : BasePanel(layout) {
    button("sureMBn", [this] { close(); });
  }
  void show(const std::vector<AwardView>& awards) override { showPresents(outlet("itemNod"), awards); }
};

const RegisterScreen<Description> description;
const RegisterScreen<Remark> remark;
const RegisterScreen<Preview> preview;

}  // namespace
