#include "GuildClr.h"
#include "edit_box.h"
#include "gonghui.pb.h"
#include "keys.h"
#include "screen.h"
#include "text_checks.h"

namespace {

class GhChangeRemarkDialog final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhChangeRemarkDialog;
  explicit GhChangeRemarkDialog(Layout& layout) : BasePanel(layout) {
    if (auto* guild = room<GuildClr>().guild()) remarkEdt.setText(guild->selfghitem().showmsg());
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { save(); });
  }

 private:
  void save() {
    if (remarkEdt.text().empty()) return createAutoCloseAlert("请输入军团宣言！");
    if (!checkString(remarkEdt.text())) return;
    room<GuildClr>().setNotice(remarkEdt.text());
    close();
  }
  EditBox& remarkEdt = outlet("remarkEdt");
};

const RegisterScreen<GhChangeRemarkDialog> registered;

}  // namespace
