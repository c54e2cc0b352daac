// Offers to buy back a stage's entries for today.
#pragma once
#include "screen.h"
#include "table.h"

void offerEntries(const Piece& page, const Row& stage);
