#include "samples.h"

#include "PvpPreFightPanel.h"

namespace {

const Sample opponent{kCCB_PvpPreFightPanel, [] { PvpPreFightPanel::lookUp("2000060"); }};

}  // namespace
