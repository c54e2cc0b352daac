#include "task_ways.h"

#include "explore.pb.h"
#include "fight_keys.h"
#include "hub/MainPanel.h"

namespace {

template <int system> void explore() {
  if (!levelOpens(config().exploreConfig()[system].num("levelLimit"), "探险") || !isBuilt(kCCB_ExploreFubenItem))
    return;
  ExploreMapQueryRequestMessage map;
  map.set_systemid(system);
  client().send(map);
}

const std::map<int, TaskWay> kDaily{
    {6, openEquipment},     {7, onCardsBag},         {8, onFuben},        {9, onFuben},        {10, showRobItem},
    {11, showRobItem},      {12, onProtectPrincess}, {13, onPvp},         {14, onJuntuan},     {15, buyjinbi},
    {16, showGuildDungeon}, {17, explore<1001>},     {18, explore<1002>}, {19, explore<1003>}, {20, explore<1004>},
    {21, onCountryWar},     {22, onTower},
};
const std::map<int, TaskWay> kWeekly{{2, onFuben}, {3, onPvp}};

}  // namespace

TaskWay wayOf(TaskList list, int task) {
  const auto& ways = list == TaskList::daily ? kDaily : kWeekly;
  const auto way = ways.find(task);
  return way == ways.end() ? nullptr : way->second;
}
