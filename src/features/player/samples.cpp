#include "samples.h"

#include "ExchangeSuccessPanel.h"
#include "LevelUpPanel.h"

namespace {

const Sample gift{kCCB_ExchangeSuccessPanel, [] {
  gameUI().add<ExchangeSuccessPanel>().setData({{10410001, 500}, {10300005, 12}, {10110121}, {10500051, 5}});
}};
const Sample levelUp{kCCB_LevelUpPanel, [] { gameUI().add<LevelUpPanel>().setData({.level = 32, .oldLevel = 31}); }};

}  // namespace
