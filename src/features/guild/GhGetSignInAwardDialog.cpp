#include "GhGetSignInAwardDialog.h"

namespace {

class GhGetSignInAwardDialogScreen final : public BasePanel, public GhGetSignInAwardDialog {
 public:
  using GhGetSignInAwardDialog::key;
  explicit GhGetSignInAwardDialogScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
  }
  void show(int amount, Kind kind) override {
    ui.get<Label>("numBTF").setText(fmt::format("+{}", amount));
    ui.get<Node>("tiliSpr").setVisible(kind == Kind::stamina);
    ui.get<Node>("liangcaoSpr").setVisible(kind == Kind::grain);
  }
};

const RegisterScreen<GhGetSignInAwardDialogScreen> registered;

}  // namespace
