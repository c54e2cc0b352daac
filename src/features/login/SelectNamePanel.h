// Names the new role.
#pragma once
#include "keys.h"

struct SelectNamePanel {
  static constexpr auto key = kCCB_SelectNamePanel;
  virtual void setData(const std::string& suggested, int cardID) = 0;

 protected:
  ~SelectNamePanel() = default;
};
