// One match of a bracket: both sides with their crews, and the bet on one of them; once it is over, its fight.
#pragma once
#include "festival.pb.h"
#include "game_ui.h"
#include "keys.h"

struct CupMatch {
  struct Side {
    netmessage::festival_pb::BattleStruct who;
    netmessage::festival_pb::PlayerZhenrongStruct crew;
  };
  std::array<Side, 2> sides;
  int left = 0;              // bets that the player can still make today
  int price = 0, prize = 0;  // in diamonds
  std::function<void(const std::string& playerUID)> bet;
  std::function<void()> replay;

  bool over() const { return sides[0].who.iswin() || sides[1].who.iswin(); }
  bool betOn() const { return sides[0].who.isstake() || sides[1].who.isstake(); }
};

struct FestivalStakeChildPanel {
  static constexpr auto key = kCCB_FestivalStakeChildPanel;
  virtual void show(CupMatch match) = 0;

 protected:
  ~FestivalStakeChildPanel() = default;
};
