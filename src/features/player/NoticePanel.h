// The server's announcement.
#pragma once
#include "keys.h"

struct NoticePanel {
  static constexpr auto key = kCCB_NoticePanel;
  virtual void show(const std::string& text) = 0;

 protected:
  ~NoticePanel() = default;
};
