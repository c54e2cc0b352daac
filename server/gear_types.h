// What the tables say of a piece of gear.
#pragma once
#include "equip.pb.h"
#include "equip_types.h"
#include "player.h"
#include "tables.h"
#include "world.h"

namespace practice {

inline Row rowOf(Player& player, const EquipItem& piece) {
  return player.world.tables.row("equipConfig", piece.equipid());
}
inline EquipType typeOf(Player& player, const EquipItem& piece) { return EquipType(rowOf(player, piece).num("type")); }
// What wings need to rise from this quality to the next one, and what that adds.
inline Row wingsFrom(Tables& tables, const EquipItem& piece, int quality) {
  return tables.row("equipChibangColorUpConfig", fmt::format("{}_{}_{}", piece.equipid(), quality, quality + 1));
}

}  // namespace practice
