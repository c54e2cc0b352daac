// What a room may use up of the player's gear. All rooms take it in the same order, and so does the server: the plainest
// first, never what a hero wears.
//   const auto copies = materials(10110061);
//   useUp(*this, copies, [this] { send(); });
#pragma once
#include "bag.h"
#include "screen.h"

Records<EquipItem> materials(const std::function<bool(const EquipItem&)>& suits);
Records<EquipItem> materials(int equipId);

// Calls `then` at once if all pieces are plain. If one has levels or a gem the player is asked first.
void useUp(Piece& screen, const Records<EquipItem>& pieces, std::function<void()> then,
           const std::string& question = "已选择物品中有强化装备，是否继续？");
