// What the barracks' pages share: who leads, whom a troop's line-up offers, where a troop is, and who is being drilled.
#pragma once
#include "GuozhanLineupPanel.h"
#include "TroopCell.h"
#include "Workplace.h"
#include "guozhan.pb.h"

// The heroes who can lead a troop: those of at least this quality, the strongest first.
std::vector<CrewMember> generalsOf(const ProduceQueryResultMessage& barracks, int leastQuality);
// What a troop can be made of: the generals who lead no other troop, and the soldiers who are in none. An empty `fID`
// means a new troop.
TroopPlan troopPlan(const ProduceQueryResultMessage& barracks, const std::vector<CrewMember>& generals,
                    const std::string& fID);
// Shows one of the player's own troops: where it is instead of its name. A tap opens it.
void showOwnTroop(TroopCell& cell, const TroopView& troop);

// The two gates behind which soldiers are made: the part <drill_gate>, twice.
class DrillGates {
 public:
  explicit DrillGates(Piece& page);
  DrillGates(const DrillGates&) = delete;
  void show(const ProduceQueryResultMessage& barracks);

 private:
  const netmessage::guozhan_pb::ProduceCardStruct& batch(int n) const;
  void showGate(int n);
  void hurry(int n);

  Piece& page_;
  ProduceQueryResultMessage told_;
  std::array<std::shared_ptr<Piece>, 2> soldiers_;
  Workplace<ProduceQueryRequestMessage> first_{page_, 1}, second_{page_, 2};
};
