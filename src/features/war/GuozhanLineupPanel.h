// Composes a troop: a hero as its general, and up to five soldiers.
//   gameUI().openOrGet<GuozhanLineupPanel>().show({.fID = troop.fID, .generals = ..., .soldiers = ...});
#pragma once
#include "CrewCell.h"
#include "game_ui.h"
#include "keys.h"

struct TroopPlan {
  struct Soldier : CrewMember {
    int place = 0;  // in this troop, 1 to 6; 0: free
  };
  std::string fID;                   // "": a new one
  std::vector<CrewMember> generals;  // who may lead it, the strongest first
  std::vector<Soldier> soldiers;
  int revived = 0;  // how often today
};

struct GuozhanLineupPanel {
  static constexpr auto key = kCCB_GuozhanLineupPanel;
  // If it is called again while the panel is open, the cards placed so far stay, except those that are gone.
  virtual void show(const TroopPlan& plan) = 0;
  virtual const std::string& fID() const = 0;

 protected:
  ~GuozhanLineupPanel() = default;
};
