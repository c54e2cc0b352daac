// The chat, opened on the private tab and addressed to somebody.
//   gameUI().openOrGet<ChatPanel>().talkTo(name, uid);
#pragma once
#include "game_ui.h"
#include "keys.h"

struct ChatPanel {
  static constexpr auto key = kCCB_ChatPanel;
  virtual void talkTo(const std::string& name, const std::string& uid) = 0;

 protected:
  ~ChatPanel() = default;
};
