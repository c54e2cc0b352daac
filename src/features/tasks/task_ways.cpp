#include "task_ways.h"

#include "explore.pb.h"
#include "offers.h"
#include "ways.h"

namespace {

TaskWay to(Key way) {
  return [way] { goTo(way); };
}
TaskWay explore(int system) {
  return [system] {
    ExploreMapQueryRequestMessage map;
    map.set_systemid(system);
    client().send(map);
  };
}

const std::map<int, TaskWay> kDaily{
    {6, to("BeibaoItem")},
    {7, to("KapaiBeibaoItem")},
    {8, to("FubenItem")},
    {9, to("FubenItem")},
    {10, to("RobItem")},
    {11, to("RobItem")},
    {12, to("ProtectPrincessPanel")},
    {13, to("PvpItem")},
    {14, to("HaveGonghuiItem")},
    {15, buyjinbi},
    {16, to("GhFubenListItem")},
    {17, explore(1001)},
    {18, explore(1002)},
    {19, explore(1003)},
    {20, explore(1004)},
    {21, to("GuozhanMapItem")},
    {22, to("DragonMineItem")},
};
const std::map<int, TaskWay> kWeekly{{2, to("FubenItem")}, {3, to("PvpItem")}};

}  // namespace

TaskWay wayOf(TaskList list, int task) {
  const auto& ways = list == TaskList::daily ? kDaily : kWeekly;
  const auto way = ways.find(task);
  return way == ways.end() ? nullptr : way->second;
}
