// What gear grows by, in a list of two columns: pieces, gems, and heaps of rough gems. What can be done with one is the
// list's business:
//   list.each() = [this](GearCard& card, int) { card.act("选择", [this, entry = card.entry] { choose(entry); }); };
#pragma once
#include "ThingCell.h"
#include "bag.h"

struct GearEntry {
  std::shared_ptr<EquipItem> piece;
  std::shared_ptr<ItemInfo> item;  // instead of a piece: a heap of rough gems
};

struct GearCard : ThingCell {
  using ThingCell::ThingCell;
  void show(const GearEntry& entry);  // a tap on its icon tells more
  GearEntry entry;
};

std::vector<GearEntry> entriesOf(const Records<EquipItem>& pieces);
// The player's loose gems, rough ones first; `fits`: only those for this type of gear.
std::vector<GearEntry> gemEntries(int fits = 0, bool rough = true);
