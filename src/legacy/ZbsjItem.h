// The older page on which a piece of gear is strengthened.
#pragma once
#include "game_ui.h"
#include "model_fwd.h"

namespace legacy {

struct ZbsjItem {
  static constexpr Key key = "ZbsjItem";
  enum class From { lineup = 1, bag = 2 };  // the page that it goes back to
  virtual void setData(const std::shared_ptr<EquipItem>& piece, From from) = 0;

 protected:
  ~ZbsjItem() = default;
};

}  // namespace legacy
