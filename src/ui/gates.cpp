#include "gates.h"

#include "alerts.h"
#include "data_center.h"
#include "rules.h"

bool levelOpens(int level, const std::string& name) {
  if (dataCenter().level() >= level) return true;
  say(fmt::format("{}{}级开启，请君继续努力", name.empty() ? "该系统" : name, level));
  return false;
}

Gate systemGate(std::string_view screen) {
  const Row system = systemOf(screen);
  return {system.num("minLevel"), system.text("name")};
}
