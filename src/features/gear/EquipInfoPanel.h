// One piece of gear, of any kind: what it does, its gem and set, and what can be done with it.
//   gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece});                                      // from the bag
//   gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .hero = card, .slot = 3});             // worn
//   gameUI().openOrGet<EquipInfoPanel>().show({.piece = barePiece(10100001), .readOnly = true});      // only looked at
#pragma once
#include "bag.h"
#include "game_ui.h"
#include "keys.h"

struct EquipLook {
  std::shared_ptr<EquipItem> piece;   // the bag's own record, or one made for the view
  std::shared_ptr<OneCardItem> hero;  // whose slot it is looked at in
  int slot = 0;                       // there: 1 to 10
  bool readOnly = false;
  std::optional<Records<EquipItem>> othersGear;  // another player's: all that this hero of his wears
};

struct EquipInfoPanel {
  static constexpr auto key = kCCB_EquipInfoPanel;
  virtual void show(const EquipLook&) = 0;
  virtual const std::shared_ptr<EquipItem>& piece() const = 0;
  virtual void showAction() = 0;  // a burst over it: it has just grown

 protected:
  ~EquipInfoPanel() = default;
};

std::shared_ptr<EquipItem> barePiece(int equipId, int level = 1, int color = 0);  // 0: its table row's
