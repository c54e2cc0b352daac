#include "account.pb.h"
#include "keys.h"
#include "platform.h"
#include "screen.h"
#include "text_checks.h"

namespace {

// A new name, typed or drawn. Whether it will do, and what it costs, is the server's business.
class ChangeNamePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ChangeNamePanel;
  explicit ChangeNamePanel(Layout& layout) : BasePanel(layout) {
    button("quxiaoMBn", [this] { close(); });
    button("randomMBn", [] { client().send(RandomNameRequestMessage()); });
    button("quedingMBn", [this] { onQueding(); });
    on<RandomNameResultMessage>([this](auto& answer) { account.setText(answer.name()); });
    on<ChangePlayerNameResultMessage>([this] { close(); });
  }

 private:
  void onQueding() {
    if (!checkString(account.text())) return;
    ChangePlayerNameRequestMessage rename;
    rename.set_newname(account.text());
    client().send(rename);
    platform().report("onPurchase", {{"item", "改名字"}, {"count", "1"}, {"price", "100"}});
  }
  EditBox& account = outlet("account");
};

const RegisterScreen<ChangeNamePanel> registered;

}  // namespace
