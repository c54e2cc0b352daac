#include "samples.h"

#include "arrival.h"

namespace {

const Sample arrival{kCCB_DrawCardAwardPeoPanel, [] {
  rememberHeroes();
  showArrival({.id = 10000050, .color = 6});
  gameUI().removeNow(kCCB_DrawCardEffectPanel);   // the picture is of what comes out of the burst
}};

}  // namespace
