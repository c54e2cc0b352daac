#include "samples.h"

#include "SevenDayAwardPanel.h"

namespace {

const Sample presents{kCCB_SevenDayAwardPanel, [] {
  gameUI().openOrGet<SevenDayAwardPanel>().show({{.id = 10410001, .num = 100}, {.id = 10300006, .num = 5}, {.id = 10110121}, {.id = 10500009, .num = 10}});
}};

}  // namespace
