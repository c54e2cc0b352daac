// The small rules on the tables that many screens share. An id without a row counts as 0, and its entry is left out.
#pragma once
#include "bag.h"
#include "table.h"

// An attribute as the player reads it, the field that holds its value, and whether that is a percentage. All empty:
// there is no such attribute. Not every table has every field, so ask row.has(field) first.
struct AttributeName {
  std::string_view label, field;
  bool percent = false;
};
AttributeName getInfoName(int attributeId);        // of equipment, bonuses and bonds
AttributeName getTalentInfoName(int attributeId);  // of talents

// The order in which lists are shown. The bags themselves stay as they are: pass a copy.
void rangeLineupData(Records<OneCardItem>& cards);       // the strongest first
void rangeSuipianData(Records<EquipSuipian>& suipians);  // the most first

struct EquipEntry {
  std::shared_ptr<EquipItem> item;
  int colorID, equipType;
};
std::vector<EquipEntry> rangeEquipData(const Records<EquipItem>& equips);

struct DaojuEntry {
  std::shared_ptr<ItemInfo> item;
  int colorID;
};
std::vector<DaojuEntry> rangeDaojuData(const Records<ItemInfo>& items);

enum class Grace { current, nextColor };
double getGraceValue(const OneCardItem& card, Grace which);

int ownedItems(int itemId);  // how many of a thing the player has

// Systems have the same ids on all servers. Their sysOpen says when each opens; its screens, ways and dots this client knows
// by itself: they stand in clientSystemConfig. This gives the row there that names something in a field that lists names,
// `screen`, `talksAt` or `red`. None does: an empty row.
Row systemWith(std::string_view field, std::string_view name);
int minLevelOf(const Row& system);  // from which it is open; 0: always
int minLevelOf(int system);
inline constexpr int kNoLevel = INT_MAX;  // of what sysOpen doesn't know: it isn't open to anybody yet

inline constexpr auto kMainMusic = "stage_select_bgm";  // of the main screen, and wherever nothing else plays
// The background music of a screen, by its key; "" when it has none of its own.
std::string getSysSoundName(std::string_view screenKey);
