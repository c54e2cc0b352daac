// What lies over a fight: speed, pause, the round, the gold that the enemies drop.
#pragma once
#include "fight_keys.h"

class FightPlayer;

struct FightToolbar {
  static constexpr auto key = kCCB_FightToolbar;
  static constexpr int kMaxLevelSpeed = 5;  // from this level on everybody may have double speed
  virtual void show(FightPlayer& fight) = 0;
  virtual void setHuihe(int round) = 0;
  virtual void setTopNodeVisible(bool on) = 0;
  virtual void setBeginNodeVisible(bool on) = 0;
  virtual void showEnd(bool won) = 0;
  virtual void addGold(int amount) = 0;
  virtual void setWaiting(bool on) = 0;  // for the server
  virtual void setStuck(bool on) = 0;    // the server doesn't answer: the fight can be left, whichever it is

 protected:
  ~FightToolbar() = default;
};
