/*
 * Opens screens with made-up contents, so that they have something to show. samples() maps a
 * screen's key to a function that opens it and hands over its data. Building the map opens
 * nothing; the functions read cards and tables from dataCenter() and config() when they are
 * called, so both must be filled by then.
 */
#include "samples.h"

#include "battle_handler.h"
#include "catalogue/ExampleHeroPanel.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "fight.pb.h"
#include "game_ui.h"
#include "guide/FubenDialogPanel.h"
#include "guide/NewSystemOpen.h"
#include "help_panels.h"
#include "login/LoginAlertPanel.h"
#include "login/SelectNamePanel.h"
#include "login/ServerPanel.h"
#include "player/ExchangeSuccessPanel.h"
#include "player/LevelUpPanel.h"
#include "zhenrong.pb.h"

namespace {

void showResult() {
  auto result = std::make_shared<FBOverResultMessage>();
  result->set_success(true);
  result->set_awardcoin(12800);
  result->set_awardexp(240);
  result->mutable_fbitem()->set_star(3);
  for (int id : {10300004, 10110041, 10500051}) {
    auto& item = *result->add_items();
    item.set_itemid(id);
    item.set_itemnum(id == 10300004 ? 20 : 1);
  }
  // The cast is to a reference, so it throws std::bad_cast if the key opens a screen of another
  // class.
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ResultPanel)).setData({result});
}

void showDamage() {
  auto fight = std::make_shared<FightRecordResult>();
  const auto& heroes = dataCenter().cardBagData();
  for (int place = 1; place <= 6; ++place) {
    for (bool own : {true, false}) {
      auto& card = own ? *fight->add_selfcardinfo() : *fight->add_othercardinfo();
      // Own heroes are cards 1 to 6 of the bag, the others 21 to 26, so it must hold at least 27.
      card.set_cardid(heroes[size_t(own ? place : place + 20)]->cardid());
      // The other side's places are negative, and each damage record repeats its card's place,
      // which ties the two together.
      card.set_pos(own ? place : -place);
      auto& damage = own ? *fight->add_selfdpsrecord() : *fight->add_otherdpsrecord();
      damage.set_cardpos(card.pos());
      // Divides twice, in whole numbers: 1284000 for place 1, 321000 for place 2, 35666 for place
      // 6, so the bars differ widely.
      damage.set_totalhurt(1'284'000 / place / place);
    }
  }
  // The panel is handed nothing when it is added, so the replay has to be set before.
  dataCenter().setLastReplay(fight, false);
  gameUI().add(kCCB_SettlementPanel);
}

void showServers() {
  Json servers = Json::object(), file = Json::object();
  for (int id = 1; id <= 11; ++id) {
    // Servers 10 and 11 get xinfu 1, the other nine 0, so the list shows both kinds.
    auto server = Json::object().set("id", id).set("name", fmt::format("{}区 初航湾", id)).set("xinfu", id > 9 ? 1 : 0);
    servers.set(std::to_string(id), server);
  }
  file.set("server_list", servers);
  ServerList list(file);
  list.setLogined(Json::array().add(3).add(7));
  gameUI().add<ServerPanel>().setData(list, [](auto&) {});
}

}  // namespace

const std::map<Key, std::function<void()>>& samples() {
  // Built at the first call and kept until the program ends, so callers may hold on to the
  // reference.
  static const std::map<Key, std::function<void()>> all = {
      {ExampleHeroPanel::key, [] { gameUI().add<ExampleHeroPanel>().show(*dataCenter().cardBagData()[17]); }},
      {kCCB_ExchangeSuccessPanel,
       [] { gameUI().add<ExchangeSuccessPanel>().setData({{10410001, 500}, {10300005, 12}, {10110121}, {10500051, 5}}); }},
      {kCCB_FubenDialogPanel, [] { tell({config().fbTalkInfo()[10700008]}); }},
      {kCCB_LevelUpPanel, [] { gameUI().add<LevelUpPanel>().setData({.level = 32, .oldLevel = 31}); }},
      {kCCB_LoginAlertPanel, [] { gameUI().add<LoginAlertPanel>().setData("dv1700000000", "abcdefghjk"); }},
      {kCCB_NewSystemOpen, [] { gameUI().add<NewSystemOpen>().setData(1, "竞技场"); }},
      {kCCB_ResultPanel, showResult},
      {kCCB_SelectNamePanel, [] { gameUI().add<SelectNamePanel>().setData("追风的信天翁", 10000001); }},
      {kCCB_ServerPanel, showServers},
      {kCCB_SettlementPanel, showDamage},
      {kCCB_ShuomingPanel, [] { ShuomingPanel::show(config().exploreConfig()[1001].text("systemUsage")); }},
  };
  return all;
}
