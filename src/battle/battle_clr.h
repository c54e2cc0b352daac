// Asks for fights, and starts them when their records come.
#pragma once
#include "clr.h"

class BattleClr : public Clr {
 public:
  BattleClr();
  // Stored fights. Say what fight it is first: dataCenter().setFBID.
  void fightHistoryQueryRequest(const std::string& key);
  void FightHistoryQueryGFestivalRequest(const std::string& key);
};
