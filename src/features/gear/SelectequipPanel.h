// What the player may put into one of a hero's slots; a tap puts it on.
//   gameUI().openOrGet<SelectequipPanel>().show({.hero = card, .type = 2, .slot = 3, .replaces = worn});
#pragma once
#include "bag.h"
#include "game_ui.h"
#include "keys.h"

struct SlotChoice {
  std::shared_ptr<OneCardItem> hero;
  int type = 0;                         // of gear that the slot takes
  int slot = 0;                         // 1 to 10
  std::shared_ptr<EquipItem> replaces;  // what he wears there
};

struct SelectequipPanel {
  static constexpr auto key = kCCB_SelectequipPanel;
  virtual void show(const SlotChoice&) = 0;

 protected:
  ~SelectequipPanel() = default;
};

// A tap on the wings' slot of a hero without wings.
struct BeishiComposePanel {
  static constexpr auto key = kCCB_BeishiComposePanel;
  virtual void show(int cardId, const std::string& cardUID) = 0;

 protected:
  ~BeishiComposePanel() = default;
};
