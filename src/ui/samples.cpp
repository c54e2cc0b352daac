#include "samples.h"

#include "config.h"
#include "help_panels.h"
#include "ui_keys.h"

namespace {

const Sample rules{kCCB_ShuomingPanel, [] { ShuomingPanel::show(config().exploreConfig()[1001].text("systemUsage")); }};

}  // namespace
