#include "LoginAlertPanel.h"

#include "screen.h"

namespace {

class LoginAlertPanelScreen final : public BasePanel, public LoginAlertPanel {
 public:
  static constexpr auto key = kCCB_LoginAlertPanel;
  explicit LoginAlertPanelScreen(Layout& layout) : BasePanel(layout) {}
  void setData(const std::string& account, const std::string& password) override {
    accountBTF.setText(account);
    passwordBTF.setText(password);
  }

 private:
  Label& accountBTF = outlet("accountBTF");
  Label& passwordBTF = outlet("passwordBTF");
  Button& closeMBn = button("closeMBn", [this] { close(); });
};

const RegisterScreen<LoginAlertPanelScreen> registered;

}  // namespace
