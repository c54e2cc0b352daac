#include "ChatDialog.h"

#include "ChatPanel.h"
#include "icons.h"
#include "talk.pb.h"

namespace {

class ChatDialogScreen final : public BasePanel, public ChatDialog {
 public:
  using ChatDialog::key;
  explicit ChatDialogScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }

  void show(const Talker& talker) override {
    ui.get<Label>("nameTTF").setText(talker.name);
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", talker.level));
    showHead(ui.get<Node>("headNod"), talker.headID, 100);
    button("talkMBn", [this, talker] {
      close();
      gameUI().openOrGet<ChatPanel>().talkTo(talker.name, talker.uid);
    });
    button("blackMBn", [this, uid = talker.uid] {
      confirm("是否确定将对方拉黑？", [this, uid] {
        TalkAddToBlackRequestMessage block;
        block.set_playeruid(uid);
        client().send(block);
        close();
      });
    });
    button("addMBn", [this, uid = talker.uid] {
      FriendsAddRequestMessage add;
      add.set_playeruid(uid);
      client().send(add);
      close();
    });
  }
};

const RegisterScreen<ChatDialogScreen> registered;

}  // namespace
