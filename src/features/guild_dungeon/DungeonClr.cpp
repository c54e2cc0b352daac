#include "answered.h"
#include "clr.h"
#include "ghfb.pb.h"
#include "keys.h"
#include "result.h"

namespace {

// The answers that open a screen: the way out of a fight leads to the chapter's map, and rankings are asked for from
// stages of all kinds.
struct DungeonClr : Clr {
  DungeonClr() {
    on<GHFbMapInfoResultMessage>([] { returnToHub(kCCB_GhFubenItem); });
    on<GHFbMapRankResultMessage>([] { answered(kCCB_GhFubenRankPanel); });
    on<GHFbRankQueryResultMessage>([] { answered(kCCB_GhServerFubenRankPanel); });
  }
};

const RegisterClr<DungeonClr> registered;

}  // namespace
