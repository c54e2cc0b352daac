#include "samples.h"

#include "clock.h"
#include "fight_keys.h"
#include "keys.h"
#include "result.h"
#include "rob.pb.h"
#include "popups.h"

namespace {

// Two boxes under repair, one of them safe, and four captains with others.
const Sample page(kCCB_RobItem, [] {
  gameUI().add(kCCB_RobItem);
  RobQueryResultMessage now;
  now.set_todayremainrob(3);
  now.set_todaytotalrob(5);
  now.set_resumecountremaintime(2530);
  now.set_todayprotectcount(1);
  now.mutable_robotcard()->set_cardid(10000024);
  now.mutable_robotcard()->set_cardlevel(32);
  now.mutable_robotcard()->set_cardcolor(4);
  now.mutable_robotcard()->set_zhanli(9840);
  for (int box = 1; box <= 3; ++box) {
    auto& state = *now.add_repairboxstates();
    state.set_repairboxuid(std::to_string(box));
    state.set_repairboxid(11100001 + box);
    state.set_remaintime(1000 + 9000 * (box - 1));
    state.set_protecttype(box % 2 + 1);
    auto& item = *now.add_repairboxitems();
    item.set_repairboxuid(std::to_string(10 + box));
    item.set_repairboxid(11100001 + box);
    item.set_type(box % 2);
  }
  for (auto& [name, level, power] : {std::tuple{"熊掌不外卖", 34, 116800},
                                     {"骨头有点痒", 12, 38600},
                                     {"猫不理包子", 31, 89400},
                                     {"锅炉房老李", 33, 102300}}) {
    auto& enemy = *now.add_enemy();
    enemy.set_playername(name);
    enemy.set_playerlevel(level);
    enemy.set_totalzhanli(power);
    enemy.set_repairboxid(11100001 + now.enemy_size() % 4);
    enemy.set_canrob(now.enemy_size() != 2);
  }
  Sample::hear(now);
});
const Sample log(kCCB_RobLogPanel, [] {
  gameUI().add(kCCB_RobLogPanel);
  RobZhanbaoResultMessage log;
  for (auto& [name, head] : {std::pair{"骨头有点痒", 10000016},
                             {"熊掌不外卖", 10000054},
                             {"锅炉房老李", 10000024},
                             {"猫不理包子", 10000010},
                             {"骨头有点痒", 10000016}}) {
    const int n = log.zhanbao_size();
    const bool taken = n % 3 == 0;
    auto& report = *log.add_zhanbao();
    report.set_timestamp((wallClock().now() - 9000 * n) * 1000);
    report.set_otherplayername(name);
    report.set_otherplayerlevel(33 - n);
    report.set_otherplayerheadid(head);
    report.set_success(taken);
    report.set_repairboxid(11100001 + n % 4);
    report.set_candraw(n == 1);
  }
  Sample::hear(log);
});
const Sample award{kCCB_RobAwardDialog, [] { gameUI().add<RobAwardDialog>().show({.id = 10300002, .num = 3}); }};
const Sample robot{kCCB_RobRobotDialog,
                   [] { gameUI().add<RobRobotDialog>().show({.id = 10000024, .color = 4, .level = 32}); }};
const Sample raid(kCCB_RobResultPanel, [] {
  auto result = std::make_shared<RobFightResultMessage>();
  result->set_success(true);
  result->set_repairboxid(11100003);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_RobResultPanel)).setData({.result = result});
});

}  // namespace
