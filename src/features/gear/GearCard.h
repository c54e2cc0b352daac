// One piece of gear, gem or rough gem in a list of two columns. What can be done with it is the list's business:
//   list.each() = [this](GearCard& card, int) { card.offer("选择", [this, entry = card.entry] { choose(entry); }); };
#pragma once
#include "bag.h"
#include "rows.h"

struct GearEntry {
  std::shared_ptr<EquipItem> piece;
  std::shared_ptr<ItemInfo> item;          // instead of a piece: a heap of rough gems
};

struct GearCard : Piece {
  static constexpr auto layout = "GearCard";
  static constexpr int perRow = 2;
  using Piece::Piece;
  void show(const GearEntry& entry);
  void offer(const std::string& caption, std::function<void()> fn);
  void tick(bool on);

  GearEntry entry;
  bool fromBag = false;                    // a tap on the icon shows the player's own piece, to work on

 private:
  void showPiece(const EquipItem& piece);
  void showItem(const ItemInfo& item);
};

std::vector<GearEntry> entriesOf(const Records<EquipItem>& pieces);
std::vector<GearEntry> gemEntries(int fits = 0, bool rough = true);   // the player's loose gems, rough ones first; that fit this gear
