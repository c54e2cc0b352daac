#include "samples.h"

#include "EscortClr.h"
#include "clock.h"
#include "data_center.h"
#include "keys.h"
#include "lineup/lineups.h"
#include "navigation.pb.h"
#include "result.h"

namespace {

void sail(NavQueryResultMessage& sea, const char* id, int goods,
          std::initializer_list<std::pair<const char*, const char*>> players) {
  auto& convoy = *sea.add_navitems();
  convoy.set_husongid(id);
  convoy.set_routetype(1);
  convoy.set_goodsid(goods);
  convoy.set_remainendtime(9'000'000);
  for (auto& [uid, name] : players) {
    auto& one = *convoy.add_navplayer();
    one.set_playeruid(uid);
    one.set_playername(name);
    one.set_playerlevel(42);
  }
}

NavQueryResultMessage sea() {
  NavQueryResultMessage sea;
  sail(sea, "1", 4, {{"1000001", "追风的信天翁"}, {"9", "熊掌不外卖"}});
  sail(sea, "2", 2, {{"7", "骨头有点痒"}});
  sail(sea, "3", 5, {{"8", "猫不理包子"}, {"6", "锅炉房老李"}});
  sea.set_goodsid(4);
  sea.set_routetype(2);
  sea.set_flushgoodsneedcoin(2000);
  sea.set_flushradarneedcoin(1000);
  for (int route = 0; route < 3; ++route) sea.add_flushradarremaintime(900'000);
  sea.set_remaindajiecount(3);
  sea.set_totaldajiecount(5);
  sea.set_zhanbaored(true);
  sea.set_systime(wallClock().now() * 1000);
  sea.set_lastdajieflushtime(sea.systime() - 600'000);
  return sea;
}

template <class List> void crew(List* heroes) {
  for (int place = 1; place <= 6; ++place) {
    auto& hero = *heroes->Add();
    hero.set_cardpos(place);
    hero.set_cardid(10000010 + 6 * place);
    hero.set_cardlevel(42);
    hero.set_cardcolor(place);
  }
}

// The page as it stands once the server has told of the sea.
template <Key const& key> void page() {
  Sample::answer(sea());
  room<EscortClr>().refresh();
  gameUI().add(key);
}
template <int which> void combat() {
  const auto all = sea();
  NavCheckEnemyResultMessage told;
  const auto& convoy = all.navitems(which);
  told.set_husongid(convoy.husongid());
  told.set_playeruid(convoy.navplayer(0).playeruid());
  if (convoy.navplayer_size() > 1) told.set_otherplayeruid(convoy.navplayer(1).playeruid());
  crew(told.mutable_enemy());
  crew(told.mutable_otherenemy());
  Sample::answer(told);
  openCombat(convoy);
}

const Sample quay{kItem_Navigation, page<kItem_Navigation>};
const Sample route{kItem_NavigationLine, page<kItem_NavigationLine>};
template <Key const& key> void aboard() {
  room<EscortClr>().choose(1);
  page<key>();
}
const Sample fleet{kCCB_MyFleetPanel, aboard<kCCB_MyFleetPanel>};
const Sample goods{kCCB_NavigationDialogPanel, page<kCCB_NavigationDialogPanel>};
const Sample single{kCCB_SingleCombatPanel, combat<1>};
const Sample pair{kCCB_DoubleCombatPanel, combat<2>};
const Sample won(kCCB_NavigationFightWinPanel, [] {
  auto result = std::make_shared<NavStartFightResultMessage>();
  result->set_win(true);
  result->mutable_baseawarditem()->set_itemid(10410002);
  result->mutable_baseawarditem()->set_itemnum(800);
  result->mutable_extraawarditem()->set_itemid(10110091);
  result->mutable_extraawarditem()->set_itemnum(1);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_NavigationFightWinPanel)).setData({.result = result});
});
const Sample log(kCCB_NavigationLogPanel, [] {
  NavZhanbaoResultMessage log;
  for (const char* name : {"骨头有点痒", "一路平安", "锅炉房老李", "熊掌不外卖", "猫不理包子", "一路平安"}) {
    const int n = log.logitem_size();
    auto& entry = *log.add_logitem();
    entry.set_success(n % 4 != 0);
    entry.set_playername(name);
    entry.set_timestamp((wallClock().now() - 4000 * (6 - n)) * 1000);
    entry.set_alreadydraw(n < 2);
    if (name != std::string("一路平安")) entry.add_zhanbaoitem();
  }
  Sample::answer(log);
  gameUI().add(kCCB_NavigationLogPanel);
});
const Sample fights(kCCB_NavigationLogDetailPanel, [] {
  NavZhanbaoResultMessage log;
  auto& entry = *log.add_logitem();
  for (bool held : {true, false}) {
    auto& fight = *entry.add_zhanbaoitem();
    fight.set_playernameattack("骨头有点痒");
    fight.set_playerlevelattack(41);
    fight.set_defencewin(held);
    fight.set_playernamedefence("追风的信天翁");
    fight.set_playerleveldefence(42);
    crew(fight.mutable_zhengrongattack());
    crew(fight.mutable_zhengrongdefence());
  }
  showEscortFights({entry.zhanbaoitem().begin(), entry.zhanbaoitem().end()});
});

}  // namespace
