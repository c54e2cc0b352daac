#include "ArenaClr.h"

#include "PvpPreFightPanel.h"
#include "arena.pb.h"
#include "config.h"
#include "data_center.h"
#include "gonghui.pb.h"
#include "lineup/LineupPanel.h"
#include "result.h"

ArenaClr::ArenaClr() {
  on<ArenaQueryResultMessage>([] {
    if (!gameUI().get(kCCB_PvpItem)) returnToHub(kCCB_PvpResultPanel, kCCB_PvpItem, kCCB_ZhanbaoPanel);
  });
  store<ArenaFightOverResultMessage>([](std::shared_ptr<ArenaFightOverResultMessage> end) { dataCenter().setPvpResultInfo(std::move(end)); });
  on<QieCuoZhengrongResultMessage>([this](auto& partner) { spar(partner); });
}

void ArenaClr::challenge(const std::string& playerUID) {
  gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Pvp_GJ, .fight = [playerUID] {
    dataCenter().setFBID(kBattle_Pvp);
    ArenaStartFightRequestMessage fight;
    fight.set_playeruid(playerUID);
    client().send(fight);
  }});
}

// A member of the legion, whom its page has asked for and opened the preview for.
void ArenaClr::spar(const QieCuoZhengrongResultMessage& partner) {
  auto* preview = gameUI().get<PvpPreFightPanel>();
  if (!preview) return;
  const auto fight = [uid = partner.playerinfo().playeruid()] {
    gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Gonghui_QC, .fight = [uid] {
      dataCenter().setFBID(kBattle_GHPvp);
      GHQieCuoRequestMessage spar;
      spar.set_playeruid(uid);
      client().send(spar);
    }});
  };
  preview->show({.captain = Captain::of(partner.playerinfo()), .fight = fight, .lineup = kCardPos_Gonghui_QC});
}

void showArenaBadge(Sprite& sprite, int rank) {
  for (Row badge : config().arenaJunxian())
    if (badge.num("rankUp") <= rank && rank <= badge.num("rankDown")) sprite.setFrame(fmt::format("junxian/jx_{}.png", badge.id()));
}

const RegisterClr<ArenaClr> registered;
