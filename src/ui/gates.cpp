#include "gates.h"

#include "alerts.h"
#include "data_center.h"
#include "rules.h"

bool levelOpens(int level) {
  if (dataCenter().level() >= level) return true;
  if (level == kNoLevel) createAutoCloseAlert("功能暂未开启,敬请期待!");
  else say(fmt::format("该系统{}级开启，请君继续努力", level));
  return false;
}

int systemLevel(std::string_view screen) { return minLevelOf(systemWith("screen", screen)); }
