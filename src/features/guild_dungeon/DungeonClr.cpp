#include "clr.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "ghfb.pb.h"
#include "keys.h"
#include "result.h"

namespace {

// The answers that open a screen: the way out of a fight leads to the chapter's map, and rankings are asked for from
// stages of all kinds.
struct DungeonClr : Clr {
  DungeonClr() {
    on<GHFbMapInfoResultMessage>([] {
      if (!gameUI().get(kCCB_GhFubenItem)) returnToHub(kCCB_GhFubenResult, kCCB_GhFubenItem);
    });
    on<GHFbMapRankResultMessage>([] { gameUI().openOrGet(kCCB_GhFubenRankPanel); });
    on<GHFbRankQueryResultMessage>([] { gameUI().openOrGet(kCCB_GhServerFubenRankPanel); });
  }
};

const RegisterClr<DungeonClr> registered;

}  // namespace
