// People in two columns: friends, those who sent stamina, and who is on the black list. What the buttons do is their
// list's.
#pragma once
#include "chat/ChatDialog.h"
#include "rows.h"
#include "talk.pb.h"

using Mate = netmessage::talk_pb::TalkBlackPlayerItem;

// A request about one player: client().send(about<FriendsDelRequestMessage>(uid)).
template <class M> M about(const std::string& uid) {
  M message;
  message.set_playeruid(uid);
  return message;
}

struct MateCell : Piece {
  static constexpr int perRow = 2;
  using Piece::Piece;
  void show(const Mate& mate);
};
struct FriendCell : MateCell {
  static constexpr auto layout = "FriendCell";
  using MateCell::MateCell;
};
struct TiliCell : MateCell {
  static constexpr auto layout = "TiliCell";
  static constexpr bool alike = true;  // soup is soup
  using MateCell::MateCell;
};
struct BlackListCell : MateCell {
  static constexpr auto layout = "BlackListCell";
  using MateCell::MateCell;
  void show(const Mate& mate);  // with its button that takes him off the list
};
