// A new best place, and what it pays.
#pragma once
#include "arena_fwd.h"

void showHighest(const ArenaFightOverResultMessage& end);
