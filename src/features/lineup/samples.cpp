#include "samples.h"

#include "LineupPanel.h"

namespace {
const Sample lineup{kCCB_LineupPanel, [] { gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_FB_GJ, .fight = [] {}}); }};
}
