// Fights that can be watched again: keepReport(player, "arena", record) gives the key that the list of reports has, and that
// the client asks for. Of each room the last few are kept.
#pragma once
#include "player.h"

namespace practice {

inline constexpr int kReports = 8;
std::string keepReport(Player& player, const std::string& room, const FightRecordResult& record);

}  // namespace practice
