// What feeding and rising will make of a hero. The server reckons by the same tables and comes to the same numbers.
#pragma once
#include "bag.h"

// A hero's level, and his experience since it began.
struct Progress {
  int level = 1;
  int64_t exp = 0;
  bool operator==(const Progress&) const = default;
};
int levelSpan(int level);                       // experience from this level to the next; 0: there is none
enum class Appetite { hungry, full, grownUp };  // full: his captain's level holds him back; grownUp: he knows it all
Appetite appetite(const Progress& hero, int captainLevel);
Progress fed(Progress hero, int64_t experience, int captainLevel);

struct Material {
  int id = 0;  // a piece of gear, or his fragments
  std::string name;
  int have = 0, need = 1;
};
// What a hero needs for his next grade or, from purple on, for his next stage.
struct Rise {
  bool inStage = false, highest = false;
  int stage = 0, color = 0;  // after the rise
  std::string target;        // "蓝", "紫+3"
  std::vector<Material> materials;
  bool known = false;      // the tables tell what it costs; otherwise he can't rise
  int coin = 0;            // the gold that it costs
  int level = 0;           // that the hero needs
  int hp = 0, attack = 0;  // after the rise

  bool complete() const;  // all the materials are there
};
Rise riseOf(const OneCardItem& card);
