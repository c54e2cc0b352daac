// Another captain's convoy, or that of two: their heroes, what a raid brings, and the way into it.
#pragma once
#include "EscortClr.h"

void openCombat(const Convoy& convoy);
