#include "clr.h"
#include "data_center.h"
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
    on<GHFbMapInfoResultMessage>([this](auto& map) {
      chapter_ = map.mapid();
      if (!gameUI().get(kCCB_GhFubenItem)) returnToHub(kCCB_GhFubenResult, kCCB_GhFubenItem);
      dataCenter().setGhFubenSkipFlag(map.isfinished());
    });
    on<GHFbMapRankResultMessage>([] { gameUI().openOrGet(kCCB_GhFubenRankPanel); });
    on<GHFbRankQueryResultMessage>([] { gameUI().openOrGet(kCCB_GhServerFubenRankPanel); });
    store<GHFbStartFightResultMessage>([this](std::shared_ptr<GHFbStartFightResultMessage> end) {
      dataCenter().setGhFubenResult(std::move(end));
      dataCenter().setGhFubenID(chapter_);  // the record that follows is a fight of the legion's
    });
  }

 private:
  int chapter_ = 0;  // whose map was shown last
};

const RegisterClr<DungeonClr> registered;

}  // namespace
