// What players do, heard in one place. The room where it happens says so; tasks, achievements, events and rankings
// read:
//   did(player, deed::wonStage, fbID);                      did(player, deed::spent, coin::diamond, 300);
//   counted(player, deed::wonStage)  countedToday(...)  countedThisWeek(player, deed::spent, coin::diamond)
#pragma once
#include "player.h"

namespace practice {

struct Deed {
  const char* name;  // also what the state file calls it
};

// `which` stands behind each.
namespace deed {
inline constexpr Deed cameIn{"came in"};                 // once a day
inline constexpr Deed rose{"rose"};                      // by so many levels
inline constexpr Deed gained{"gained"}, spent{"spent"};  // an id: a currency, a hero, a thing
inline constexpr Deed foughtStage{"fought stage"}, wonStage{"won stage"}, sweptStage{"swept stage"},  // its id
    beatBoss{"beat boss"};                                             // also by sweeping
inline constexpr Deed wonFight{"won fight"};                           // of any kind
inline constexpr Deed drew{"drew"};                                    // the kind of draw
inline constexpr Deed strengthened{"strengthened"};                    // the type of gear
inline constexpr Deed fedHero{"fed hero"}, raisedHero{"raised hero"};  // its id
inline constexpr Deed foughtArena{"fought arena"}, wonArena{"won arena"};
inline constexpr Deed robbed{"robbed"}, escorted{"escorted"}, protectedPrincess{"protected princess"};
inline constexpr Deed explored{"explored"};                                             // the system's id, 1001 to 1005
inline constexpr Deed climbedTower{"climbed tower"}, beatTowerBoss{"beat tower boss"};  // the floor, the boss
inline constexpr Deed signedIntoGuild{"signed into guild"}, foughtInGuild{"fought in guild"},
    foughtInWar{"fought in war"};
inline constexpr Deed boughtGold{"bought gold"}, boughtStamina{"bought stamina"}, charged{"charged"};
}  // namespace deed

void did(Player& player, Deed deed, int which = 0, int64_t count = 1);
int64_t counted(Player& player, Deed deed, int which = 0);  // which 0: all together
int64_t countedToday(Player& player, Deed deed, int which = 0);
int64_t countedThisWeek(Player& player, Deed deed, int which = 0);

// For what must happen at once, a red dot say:
//   const OnDeed registered{[](Player& player, Deed deed, int which, int64_t count) { ... }};
struct OnDeed {
  using Fn = void (*)(Player& player, Deed deed, int which, int64_t count);
  explicit OnDeed(Fn fn);
};
inline bool operator==(Deed a, Deed b) { return std::string_view(a.name) == b.name; }

}  // namespace practice
