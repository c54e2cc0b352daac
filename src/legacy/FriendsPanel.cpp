/*
 * Lists the player's friends, with buttons to delete one or to chat. The answer is kept in
 * friends_, because the row callback gets only an index and looks the friend up there.
 */
#include "chat/ChatPanel.h"
#include "friends/people.h"
#include "keys.h"

namespace legacy {
namespace {

// The friends in a small window.
class FriendsPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_FriendsPanel;
  static constexpr auto layout = "legacy/FriendsPanel";
  explicit FriendsPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list_.each() = [this](FriendCell& cell, int at) {
      // The buttons keep a copy of the friend, so they still mean the same person if a later
      // answer moves the rows.
      const auto who = Talker::of(friends_.frieds(at));
      cell.ui.get<Node>("giveNod").setVisible(false);
      cell.button("delMBn", [who] { client().send(about<FriendsDelRequestMessage>(who.uid)); });
      cell.button("chatMBn", [this, who] {
        gameUI().openOrGet<ChatPanel>().talkTo(who.name, who.uid);
        close();
      });
    };
    on<FriendsQueryResultMessage>([this](auto& friends) {
      // Must be stored before the list is shown, or the callback would look up its indexes in the
      // previous answer.
      friends_ = friends;
      ui.get<Node>("nofriendBTF").setVisible(friends.frieds().empty());
      list_.show(friends.frieds());
    });
    client().send(FriendsQueryRequestMessage());
  }

 private:
  FriendsQueryResultMessage friends_;
  Rows<FriendCell> list_ = rows<FriendCell>("listNod", {.gap = 4, .reload = Reload::keepPlace});
};

const RegisterScreen<FriendsPanel> registered;

}  // namespace
}  // namespace legacy
