// How a hero becomes more: he is fed, rises in grade and stage, and chooses talents. Each of these opens its screen.
#pragma once
#include "bag.h"

void openLevelUp(const std::shared_ptr<OneCardItem>& card);
void openRise(const std::shared_ptr<OneCardItem>& card);  // at the highest stage a word says so instead
enum class Talents { choose, look };                      // look: of a hero who isn't the player's, or not yet
void openTalents(const std::shared_ptr<OneCardItem>& card, Talents what = Talents::choose);
