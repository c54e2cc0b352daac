// One letter on the desk, with what came in it.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "mail.pb.h"

struct MailContentPanel {
  static constexpr auto key = kCCB_MailContentPanel;
  virtual void show(const MailItem& letter) = 0;  // the server hears that it is read

 protected:
  ~MailContentPanel() = default;
};
