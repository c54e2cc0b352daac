// The chat, opened on the private tab and addressed to somebody.
//   if (auto* chat = dynamic_cast<ChatPanel*>(openPage(kCCB_ChatPanel, kType_Big) ? gameUI().get(kCCB_ChatPanel) : nullptr)) chat->talkTo(name, uid);
#pragma once
#include "game_ui.h"

struct ChatPanel {
  static constexpr auto key = kCCB_ChatPanel;
  virtual void talkTo(const std::string& name, const std::string& uid) = 0;

 protected:
  ~ChatPanel() = default;
};
