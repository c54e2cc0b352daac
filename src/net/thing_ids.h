// What the number of a thing says: the first three digits which kind it is, the other five which one. A hero and his
// fragments end alike, and so do a piece of gear and its own.
#pragma once

namespace thing {
inline constexpr int hero = 100, gear = 101, item = 103, money = 104, heroFragment = 105, gearFragment = 106,
                     package = 108, box = 111;
}
inline constexpr int kSweepTicket = 10300001;
inline constexpr int kStandInSkill = 10200001;  // for one that has no row, and for what happens without any
constexpr int kindOf(int id) { return id / 100000; }
constexpr int counterpart(int id, int kind) { return kind * 100000 + id % 100000; }  // (10500023, hero): 10000023

// Where the tables have each kind of thing, and in which fields its name and its description. A package has no row here:
// nobody keeps one, as it is opened at once. The build reads this list, too.
struct ThingKind {
  int digits;
  const char *table, *name, *text;
};
inline constexpr ThingKind kThingKinds[] = {
    {thing::hero, "cardInfo", "cardName", "cardDesc"},
    {thing::gear, "equipConfig", "equipName", "equipDesc"},
    {thing::item, "wupingConfig", "itemName", "desc"},
    {thing::money, "jingqianItem", "itemName", "desc"},
    {thing::heroFragment, "cardSuipian", "name", "desc"},
    {thing::gearFragment, "equipSuipianConfig", "name", ""},
    {thing::box, "repairBox", "name", "desc"},
};
constexpr const ThingKind* thingKind(int id) {  // nullptr: there is no such kind
  for (auto& kind : kThingKinds)
    if (kind.digits == kindOf(id)) return &kind;
  return nullptr;
}

namespace coin {
inline constexpr int diamond = 10410001, gold = 10410002, experience = 10410003, arena = 10410004, princess = 10410005,
                     stamina = 10410006, guild = 10410007, war = 10410008, food = 10410009, tower = 10410010,
                     pray = 10410011;
}
