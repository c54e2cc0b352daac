/*
 * Shows a price and what it buys, and passes the player's choice to the callback given to ask():
 * true from the pay button, false from the close button.
 */
#include "test_channel.h"

namespace {

class ChannelPayPanelScreen final : public BasePanel, public ChannelPayPanel {
 public:
  static constexpr auto key = ChannelPayPanel::key;
  explicit ChannelPayPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { answer(false); });
    button("payMBn", [this] { answer(true); });
  }
  bool hasTalk() const override { return false; }
  void ask(const std::string& price, const std::string& what, std::function<void(bool)> fn) override {
    priceTTF.setText(price);
    whatTTF.setText(what);
    fn_ = std::move(fn);
  }

 private:
  void answer(bool pays) {
    close();
    // The member is emptied first, so a second press finds no callback to call.
    if (auto fn = std::exchange(fn_, {})) fn(pays);
  }
  Label& priceTTF = outlet("priceTTF");
  Label& whatTTF = outlet("whatTTF");
  std::function<void(bool)> fn_;
};

const RegisterScreen<ChannelPayPanelScreen> registered;

}  // namespace
