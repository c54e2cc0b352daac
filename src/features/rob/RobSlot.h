// A place on the pier where a box is mended. A tap offers a shield; a box that was taken leaves its mark.
#pragma once
#include "countdown.h"
#include "rob_fwd.h"
#include "screen.h"
#include "table.h"

namespace netmessage::rob_pb {
class RobRepairBoxState;
}

struct RobSlot : Piece {
  static constexpr auto layout = "RobSlot";
  using Piece::Piece;
  static std::shared_ptr<RobSlot> on(Node& place);
  void show(const netmessage::rob_pb::RobRepairBoxState* box, int purchase);  // nullptr: nothing stands here
  void mourn(int box);  // it was taken: for a moment its remains stand here

 private:
  void protect();
  Row price() const;  // of the next shield
  std::string question() const;
  std::string uid_;
  int guard_ = 0;
  int purchase_ = 0;  // which shield of the day comes next, from 1
  Countdown left_{ui.get<Label>("timeTTF")};
};
