#include "samples.h"

#include "arrival.h"
#include "DrawCardAwardPanel.h"
#include "DrawCardBigPanel.h"
#include "keys.h"
#include "page.h"
#include "presents.h"

namespace {

const Sample arrival(kCCB_DrawCardAwardPeoPanel, [] {
  rememberHeroes();
  showArrival({.id = 10000050, .color = 6});
  gameUI().removeNow(kCCB_DrawCardEffectPanel);  // the picture is of what comes out of the burst
});

const Sample hub{kCCB_DrawCardItem, [] { openPage(kCCB_DrawCardItem, kType_Small); }};
const Sample dialog{kCCB_DrawCardBigPanel, [] { gameUI().add<DrawCardBigPanel>().show(true); }};
const Sample ten(kCCB_DrawCardAwardPanel, [] {
  gameUI().add<DrawCardAwardPanel>().show({.kind = Draw::ten,
                                           .items = {{.id = 10500018},
                                                     {.id = 10110121},
                                                     {.id = 10300003, .num = 2},
                                                     {.id = 10300006, .num = 5},
                                                     {.id = 10500031, .num = 3},
                                                     {.id = 10300004, .num = 10},
                                                     {.id = 10500042, .num = 5},
                                                     {.id = 10300005, .num = 3},
                                                     {.id = 10300007},
                                                     {.id = 10300101, .num = 20}}});
});

const Sample presents(kCCB_SevenDayAwardPanel, [] {
  showGiven({{.id = 10410001, .num = 100}, {.id = 10300006, .num = 5}, {.id = 10110121}, {.id = 10500009, .num = 10}});
});

}  // namespace
