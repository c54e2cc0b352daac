// What fight is on: a stage's own id (above 0), or the id of a fight mode.
#pragma once

inline constexpr int kBattle_Pvp = -1;
inline constexpr int kBattle_PP = -2;
inline constexpr int kBattle_Nav = -3;
inline constexpr int kBattle_Rob = -4;
inline constexpr int kBattle_Guide = -5;
inline constexpr int kBattle_GHPvp = -6;
inline constexpr int kBattle_Tansuo = -7;
inline constexpr int kBattle_Guozhan = -8;
inline constexpr int kBattle_Boss = -9;
inline constexpr int kBattle_Tower = -10;
inline constexpr int kBattle_TowerBoss = -11;
inline constexpr int kBattle_Festival = -12;
inline constexpr int kBattle_Festival_Stake = -13;
inline constexpr int kBattle_GFestival_Stake = -14;
inline constexpr int kBattle_GFestival = -15;
inline constexpr int kBattle_Null = -10000;  // no fight
