// One line that goes by itself after four seconds.
#pragma once
#include "key.h"

namespace legacy {

struct TipLabelPanel {
  static constexpr Key key = "TipLabelPanel";
  virtual void setTipData(const std::string& text) = 0;

 protected:
  ~TipLabelPanel() = default;
};

}  // namespace legacy
