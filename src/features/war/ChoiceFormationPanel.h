// Ticks troops and sends them.
//   gameUI().openOrGet<ChoiceFormationPanel>().offer(
//       {.kind = TroopChoice::ignition, .city = 8, .country = kWild, .ofHall = true});
#pragma once
#include "game_ui.h"
#include "keys.h"

struct TroopChoice {
  enum Kind { toHall = 1, attack, defence, ignition } kind = toHall;
  int city = 0, country = 0;  // where to, unless into the hall
  bool ofHall = false;        // the guild's troops, for its commander; else the player's own that are at home
};

// The player chooses troops to send. The panel asks the server for them itself.
struct ChoiceFormationPanel {
  static constexpr auto key = kCCB_ChoiceFormationPanel;
  virtual void offer(const TroopChoice& choice) = 0;

 protected:
  ~ChoiceFormationPanel() = default;
};
