#include "clr.h"
#include "data_center.h"
#include "game_ui.h"
#include "ghfb.pb.h"
#include "result.h"

namespace {

// The answers that open a screen: the way out of a fight leads to the chapter's map, and rankings are asked for from
// stages of all kinds.
struct DungeonClr : Clr {
  DungeonClr() {
    on<GHFbMapInfoResultMessage>([](auto& map) {
      if (!gameUI().get(kCCB_GhFubenItem)) returnToHub(kCCB_GhFubenResult, kCCB_GhFubenItem);
      dataCenter().setGhFubenSkipFlag(map.isfinished());
    });
    on<GHFbMapRankResultMessage>([] { gameUI().openOrGet(kCCB_GhFubenRankPanel); });
    on<GHFbRankQueryResultMessage>([] { gameUI().openOrGet(kCCB_GhServerFubenRankPanel); });
    store<GHFbStartFightResultMessage>([](std::shared_ptr<GHFbStartFightResultMessage> end) { dataCenter().setGhFubenResult(std::move(end)); });
  }
};

const RegisterClr<DungeonClr> registered;

}  // namespace
