#include "samples.h"

#include "config.h"
#include "help_panels.h"
#include "registry.h"
#include "ui_keys.h"

Sample::Sample(Key key, std::function<void()> open) { enrol(all(), key, std::move(open)); }

std::map<Key, std::function<void()>>& Sample::all() {
  static std::map<Key, std::function<void()>> samples;
  return samples;
}

namespace {

const Sample rules{kCCB_ShuomingPanel, [] { ShuomingPanel::show(config().exploreConfig()[1001].text("systemUsage")); }};

}  // namespace
