// What a gift code gave.
#pragma once
#include "keys.h"
#include "views.h"

struct ExchangeSuccessPanel {
  static constexpr auto key = kCCB_ExchangeSuccessPanel;
  virtual void setData(const std::vector<AwardView>& items) = 0;

 protected:
  ~ExchangeSuccessPanel() = default;
};
