// Asks for fights, and starts them when their records come.
#pragma once
#include "clr.h"
#include "fight_fwd.h"

class BattleClr : public Clr {
 public:
  BattleClr();
  // A stored report, shown as a fight of this mode. At its end the mode's page opens again; returnToHub() lays the list
  // of reports on top.
  void showReport(int fight, const std::string& historyKey);

 private:
  void fightHistoryQueryRequest(const std::string& key);
  void FightHistoryQueryGFestivalRequest(const std::string& key);
};
