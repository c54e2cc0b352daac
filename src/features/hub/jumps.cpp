// Where the main screen's buttons lead.
#include "HubClr.h"
#include "MainPanel.h"
#include "account.pb.h"
#include "arena.pb.h"
#include "channel.h"
#include "chat/keys.h"
#include "config.h"
#include "escort/EscortClr.h"
#include "events/keys.h"
#include "explore.pb.h"
#include "fight_keys.h"
#include "friends/keys.h"
#include "guild_dungeon/keys.h"
#include "game_ui.h"
#include "gonghui.pb.h"
#include "guide.pb.h"
#include "heroes/keys.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "lineup/LineupPanel.h"
#include "lineup/keys.h"
#include "mail/keys.h"
#include "net_constants.h"
#include "page.h"
#include "player/keys.h"
#include "protect.pb.h"
#include "rob.pb.h"
#include "sheet_registry.h"
#include "shop/RechargeWebViewPanel.h"
#include "shop/ShopClr.h"
#include "shop/keys.h"
#include "stages/keys.h"
#include "tasks/keys.h"
#include "tick_handler.h"
#include "tournament/keys.h"
#include "tower/keys.h"
#include "ui_keys.h"
#include "ways.h"

namespace {

template <int system> int levelOf() { return config().sysOpen()[system].num("minLevel"); }
int exploreLevel() {
  int lowest = 1000;
  for (Row map : config().exploreConfig()) lowest = std::min(lowest, map.num("levelLimit"));
  return lowest;
}

// The main screen asks for them, too, and opens nothing.
void showPresents() {
  if (!isBuilt(kCCB_OnlineAwardPanel)) return;
  client().ask(OnlineAwardQueryRequestMessage(), Client::Turn::room,
               [](auto&) { gameUI().openOrGet(kCCB_OnlineAwardPanel); });
}

void openPanel(Key key) {
  if (isBuilt(key)) gameUI().openOrGet(key);
}
// The answer opens the screen.
template <class Request> void ask(Key screen, Request request = {}) {
  if (isBuilt(screen)) client().send(std::move(request));
}

}  // namespace

void onShouye() {
  gameUI().removeAllUIAndOpen();
  sheetRegistry().removeAllPlistFromCache();
}

void onFuben() {
  auto& last = room<HubClr>().fubenOpened;
  const double now = tickHandler().getTime();
  if ((last >= 0 && now - last <= 1) || !openPage(kCCB_FubenItem, kType_Small)) return;
  last = now;
}

void showExplore() {
  if (levelOpens(exploreLevel(), "探险")) ask<ExploreQueryRequestMessage>(kCCB_ExploreListItem);
}
void onTower() {
  if (systemOpens(114)) openPanel(kCCB_DragonMineItem);
}
void onPvp() {
  if (systemOpens(1)) ask<ArenaQueryRequestMessage>(kCCB_PvpItem);
}
void onProtectPrincess() {
  if (systemOpens(2)) ask<ProtectQueryRequestMessage>(kCCB_ProtectPrincessPanel);
}
void showRobItem() {
  if (systemOpens(5)) ask<RobQueryRequestMessage>(kCCB_RobItem);
}
void onJuntuan() {
  if (systemOpens(4)) ask<GHQueryRequestMessage>(kCCB_HaveGonghuiItem);
}
void showGuildDungeon() {
  const auto role = dataCenter().roleBaseInfo();
  if (!role || !role->gonghuiid()) return onJuntuan();
  if (systemOpens(4) && isBuilt(kCCB_GhFubenListItem)) gameUI().removeAllUIAndOpen(kCCB_GhFubenListItem);
}
void showEscorts() {
  if (systemOpens(116) && isBuilt(kItem_Navigation)) room<EscortClr>().queryNavDataAndOpenPanel();
}
void onShop() {
  if (systemOpens(20) && isBuilt(kCCB_Shop)) room<ShopClr>().shopQuery(TYPE_NORMAL);
}

void onHeishi() {
  auto& shops = room<ShopClr>();
  if (shops.mayKeepHeishi()) shops.keepHeishi();
  else if (isBuilt(kCCB_Shop)) shops.visitHeishi();
}

void onChat() {
  if (systemOpens(6)) openPage(kCCB_ChatPanel, kType_Big);
}
void onMail() {
  if (systemOpens(11)) openPanel(kCCB_MailPanel);
}
void onSignIn() {
  if (systemOpens(12)) openPanel(kCCB_SignInPanel);
}
void showClub() { openPage(kCCB_HeroClubItem, kType_Small); }

void onKefu() {
  const bool vestrin = build().GAME_NUM == GAME_NUM_VESTRIN;
  const auto& contact = vestrin ? build().groupContact : build().serviceContact;
  if (channel().appStore && !contact.empty()) say((vestrin ? "QQ交流群:" : "客服QQ:") + contact);
  else if (isBuilt(kCCB_RechargeWebViewPanel))
    gameUI().openOrGet<RechargeWebViewPanel>().show(netConstants.serviceUrl(), WebPage::service);
}

void buyjinbi() {
  offerPurchase(Purchase::jinbi, [](int diamonds) { reportPurchase("购买金币", diamonds); });
}
void buytili() {
  offerPurchase(Purchase::tili, [](int diamonds) { reportPurchase("购买体力", diamonds); });
}

std::span<const Way> ways() {
  static constexpr Way all[] = {
      // The harbour
      {"fubenMBn", onFuben, nullptr, true},
      {"shopMBn", onShop, levelOf<20>, true},
      {"mailMBn", onMail, levelOf<11>, true},
      {"heishiMBn", onHeishi, nullptr, true},
      {"pkMBn", onPvp, levelOf<1>, true},
      {"robMBn", showRobItem, levelOf<5>, true},
      {"juntuanMBn", onJuntuan, levelOf<4>, true},
      {"protectPrincessMBn", onProtectPrincess, levelOf<2>, true},
      {"quayMBn", showEscorts, levelOf<116>, true},
      {"exploreMBn", showExplore, exploreLevel},
      {"towerMBn", onTower, levelOf<114>},
      {"captainAwakenMBn", showTown},
      {"festivalMBn", [] { openPanel(kCCB_FestivalPanel); }},
      // Day by day
      {"SignInMBn", onSignIn, levelOf<12>},
      {"onlineAwardMBn", showPresents},
      {"sevendayMBn", [] { ask<SevenDayQueryRequestMessage>(kCCB_SevenDayItem); }},
      {"heroclubMBn", showClub},
      {"springMBn", [] { ask<SpringActivityQueryRequestMessage>(kCCB_SpringActivityPanel); }},
      {"rechargeMBn", [] { openPanel(kCCB_RechargePanel); }},
      {"rechargeactivityMBn", [] { ask<RechargeAcitvityQueryRequestMessage>(kCCB_RechargeActivityItem); }},
      // Talk, and the menu
      {"chatMBn", onChat, levelOf<6>},
      {"haoyouMBn",
       [] {
         if (levelOpens(levelOf<6>(), "好友")) openPanel(kCCB_FriendItem);
       },
       levelOf<6>},
      {"chengjiuMBn", [] { openPage(kCCB_ChengjiuItem, kType_Big); }},
      {"tujianMBn", [] { openPanel(kCCB_HeroShowPanel); }},
      {"gonglueMBn", [] { openPanel(kCCB_StrategyPanel); }},
      {"zhenrongMBn",
       [] {
         if (isBuilt(kCCB_LineupPanel)) gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_FB_GJ});
       }},
      {"duihuanMBn", [] { openPanel(kCCB_ExchangePanel); }},
      {"gonggaoMBn", [] { ask<GuideGonggaoRequestMessage>(kCCB_NoticePanel); }},
      {"shezhiMBn", [] { openPanel(kCCB_PersonInfoPanel); }},
      {"kefuMBn", onKefu},
  };
  return all;
}
