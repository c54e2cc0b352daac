// A hero arrives with all pomp: the burst, the portrait, his stars, and whether he is new.
//   showArrival(award);                              // nothing waits for it
//   showArrival(award, [this] { revealNext(); });    // a reveal that goes on afterwards
// One after the other: a second hero waits until the first is closed. `then` isn't called if the player has left for
// elsewhere meanwhile; what it captures must outlive its screen or be wrapped in whileAlive().
#pragma once
#include "views.h"

struct Arrival {
  AwardView hero;
  std::string name;  // none: his table row's
};
void showArrival(const AwardView& hero, std::function<void()> then = {});
void showArrival(const Arrival& arrival, std::function<void()> then = {});
bool isHero(int id);  // by its first three digits

// Remembers which heroes the player has. Call it before a request that may bring a hero: the arrival then knows a new
// one from one that turns into fragments.
void rememberHeroes();
// For lists of what was given: heroes that turned into fragments are shown as those.
std::vector<AwardView> asTheyCame(std::vector<AwardView> given);
