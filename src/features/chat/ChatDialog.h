// Somebody in the chat or on a list of people, and what one can do with him.
//   gameUI().openOrGet<ChatDialog>().show(Talker::of(item));
#pragma once
#include "game_ui.h"
#include "keys.h"

struct Talker {
  std::string uid, name;
  int headID = 0, level = 0;

  // Takes a line of talk, or an entry of a list of players.
  template <class M> static Talker of(const M& m) {
    if constexpr (requires { m.fromplayeruid(); })
      return {m.fromplayeruid(), m.fromplayername(), m.headid(), m.playerlevel()};
    else return {m.playeruid(), m.playername(), m.headid(), m.playerlevel()};
  }
};

struct ChatDialog {
  static constexpr auto key = kCCB_ChatDialog;
  virtual void show(const Talker& talker) = 0;

 protected:
  ~ChatDialog() = default;
};
