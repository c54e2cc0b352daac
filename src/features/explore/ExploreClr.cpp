#include "clr.h"
#include "explore.pb.h"
#include "game_ui.h"
#include "keys.h"
#include "result.h"

namespace {

// The answers that lead back from a fight to its page.
struct ExploreClr : Clr {
  ExploreClr() {
    on<ExploreQueryResultMessage>([] { returnToHub(kCCB_ExploreListItem); });
    on<ExploreMapQueryResultMessage>([] { returnToHub(kCCB_ExploreFubenItem); });
  }
};

const RegisterClr<ExploreClr> registered;

}  // namespace
