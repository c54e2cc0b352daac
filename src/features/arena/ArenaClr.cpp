#include "ArenaClr.h"

#include "arena.pb.h"
#include "battle_handler.h"
#include "config.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "result.h"

ArenaClr::ArenaClr() {
  on<ArenaQueryResultMessage>([] { returnToHub(kCCB_PvpItem, kCCB_ZhanbaoPanel); });
}

void ArenaClr::challenge(const std::string& playerUID) {
  gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Pvp_GJ, .fight = [playerUID] {
                                            ArenaStartFightRequestMessage fight;
                                            fight.set_playeruid(playerUID);
                                            battleHandler().begin({.mode = kBattle_Pvp}, fight);
                                          }});
}

std::string arenaBadge(int rank) {
  std::string frame;
  for (Row badge : config().arenaJunxian())
    if (badge.num("rankUp") <= rank && rank <= badge.num("rankDown"))
      frame = fmt::format("junxian/jx_{}.png", badge.id());
  return frame;
}

void showArenaBadge(Sprite& sprite, int rank) {
  if (const auto frame = arenaBadge(rank); !frame.empty()) sprite.setFrame(frame);
}

const RegisterClr<ArenaClr> registered;
