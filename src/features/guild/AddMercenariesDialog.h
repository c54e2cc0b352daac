// The player chooses a hero whom the guild may hire. `posts`: those whom he lends already.
#pragma once
#include "gonghui_fwd.h"

void offerToLend(const GHQueryGuyongjunResultMessage& posts);
