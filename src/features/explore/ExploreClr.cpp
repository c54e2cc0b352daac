#include "clr.h"
#include "data_center.h"
#include "explore.pb.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "result.h"

namespace {

// The answers that lead back from a fight to its page, and the ends of fights, which come before their records.
struct ExploreClr : Clr {
  ExploreClr() {
    on<ExploreQueryResultMessage>([] { returnToHub(kCCB_WorldBossResult, kCCB_ExploreListItem); });
    on<ExploreMapQueryResultMessage>([] {
      if (!gameUI().get(kCCB_ExploreFubenItem)) returnToHub(kCCB_ExploreResultPanel, kCCB_ExploreFubenItem);
    });
    store<ExploreStartFightResultMessage>(
        [](std::shared_ptr<ExploreStartFightResultMessage> result) { dataCenter().setExploreResult(result); });
    store<WorldBossFightResultMessage>(
        [](std::shared_ptr<WorldBossFightResultMessage> result) { dataCenter().setWordBoss(result); });
  }
};

const RegisterClr<ExploreClr> registered;

}  // namespace
