// Shows the name and the password that a new guest has to keep.
#pragma once
#include "keys.h"

struct LoginAlertPanel {
  static constexpr auto key = kCCB_LoginAlertPanel;
  virtual void setData(const std::string& account, const std::string& password) = 0;

 protected:
  ~LoginAlertPanel() = default;
};
