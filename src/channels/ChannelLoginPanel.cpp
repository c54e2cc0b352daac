/*
 * Asks the player for a name and hands it to the callback given to ask(); closing the panel by its
 * button answers with an empty name.
 */
#include "edit_box.h"
#include "test_channel.h"

namespace {

class ChannelLoginPanelScreen final : public BasePanel, public ChannelLoginPanel {
 public:
  static constexpr auto key = ChannelLoginPanel::key;
  explicit ChannelLoginPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { answer(""); });
    // An empty input does nothing here, since an empty answer means cancelled.
    button("sureMBn", [this] {
      if (!nameInput.text().empty()) answer(nameInput.text());
    });
  }
  bool hasTalk() const override { return false; }
  void ask(const std::string& name, std::function<void(const std::string&)> fn) override {
    nameInput.setText(name);
    fn_ = std::move(fn);
  }

 private:
  void answer(const std::string& name) {
    close();
    // Emptied before the call, so one question gets one answer.
    if (auto fn = std::exchange(fn_, {})) fn(name);
  }
  EditBox& nameInput = outlet("nameInput");
  std::function<void(const std::string&)> fn_;
};

const RegisterScreen<ChannelLoginPanelScreen> registered;

}  // namespace
