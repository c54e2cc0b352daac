// The player's saved line-ups. Under this number a card's `cardPos` holds its place in each: 1 to 6, or 0 for none.
// Messages count line-ups from 0.
#pragma once

inline constexpr int kCardPos_FB_GJ = 1;   // stages, and raids
inline constexpr int kCardPos_Pvp_FS = 2;  // arena, defence
inline constexpr int kCardPos_Pvp_GJ = 3;  // arena, attack; also sparring in the guild
inline constexpr int kCardPos_PP_GJ = 4;   // protecting the princess
inline constexpr int kCardPos_Nv_40 = 5;   // escort fleets, one for each route
inline constexpr int kCardPos_Nv_45 = 6;
inline constexpr int kCardPos_Nv_vip5 = 7;
inline constexpr int kCardPos_Nv_GJ = 8;      // attack on an escort
inline constexpr int kCardPos_Rob_FS = 9;     // defence against raids; the server's robot stands in place 5
inline constexpr int kCardPos_GhFB = 10;      // the guild's dungeon
inline constexpr int kCardPos_Explore1 = 11;  // exploration, one for each map
inline constexpr int kCardPos_Explore2 = 12;
inline constexpr int kCardPos_Explore3 = 13;
inline constexpr int kCardPos_Explore4 = 14;
inline constexpr int kCardPos_Boss = 15;
inline constexpr int kCardPos_Tower = 16;
inline constexpr int kCardPos_TowerBoss = 17;
inline constexpr int kCardPos_Festival = 18;  // tournament entries
inline constexpr int kCardPos_GFestival = 19;
inline constexpr int kLineups = 19;
