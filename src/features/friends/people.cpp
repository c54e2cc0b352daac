#include "people.h"

#include "data_center.h"
#include "icons.h"

void MateCell::show(const Mate& mate) {
  const auto who = Talker::of(mate);
  ui.get<Label>("nameTTF").setText(who.name);
  ui.get<Label>("lvTTF").setText(who.level);
  auto& head = ui.get<Node>("headNod");
  showHead(head, who.headID, 92);
  onTap(head, [who] {
    if (who.uid != dataCenter().playerUID()) gameUI().openOrGet<ChatDialog>().show(who);
  });
}

void BlackListCell::show(const Mate& mate) {
  MateCell::show(mate);
  ui.get<Node>("addMBn").setVisible(false);
  button("removeMBn", [uid = mate.playeruid()] {
    client().send(about<TalkDismissFromBlackRequestMessage>(uid));
  }).setVisible(true);
}

namespace {
const RegisterPiece<FriendCell> mate;
const RegisterPiece<TiliCell> giver;
const RegisterPiece<BlackListCell> blocked;
}  // namespace
