// The kinds of fight, a row for each, and what one is. A room that fights
//   - begins it with what its mode needs:
//       battleHandler().begin({.mode = kBattle_Tansuo, .stage = id, .place = spot}, request);
//   - has a screen with the key `result` (result.h);
//   - answers `ask` with returnToHub(page, reports), or says in battleHandler().pages[mode] where a left fight
//     leads.
// The server says how it ended (`outcome`), then sends the record, which starts it.
#pragma once
#include "bag.h"
#include "key.h"
#include "messages.h"
#include "table.h"

inline constexpr int kBattle_Stage = 0;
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
inline constexpr int kBattle_GHFb = -16;     // a stage of the guild's dungeon
inline constexpr int kBattle_Null = -10000;  // no fight

// What a fight is begun with.
struct FightArgs {
  int mode = kBattle_Stage;
  int stage = 0;         // which of the mode's fights it is, as its room counts them
  int map = 0;           // on which that lies
  Row place = {};        // its ground and music, where neither the mode nor the stage has them
  int bigSlot = 0;       // of the enemy that is drawn larger; 0: the stage knows
  bool maySkip = false;  // the place lets it be skipped, if the mode does
  bool report = false;   // a stored one: its end leads back to the list of reports
};

// A fight with all that its replay needs. It stays when the fight has been left, until the next one.
struct Fight : FightArgs {
  Records<FightRecordResult> waves;  // a record for each
  std::shared_ptr<Message> outcome;  // what its result shows
  int request = 0;                   // the number of what asked for it
};

struct FightMode {
  int id = kBattle_Null;
  const char* mission = "";  // its name in statistics; {}: the stage
  std::string_view system;   // the row of sysOpen with its ground and music
  int rounds = 30;           // that the counter counts to
  bool drops = false;        // the enemies let gold fall

  // How it ends; a report always ends on `ask`.
  enum class End {
    shows,        // `outcome`, which came before the record, on the screen `result`
    tellsServer,  // who answers with `outcome`
    goesHome,     // to the main screen, and the page that belongs to the mode
    guides,       // the tutorial goes on
  } end = End::shows;
  Key result;
  uint32_t outcome = 0;  // the message's id; 0: there is none, the record says it all

  // The way out: a request whose answer leaves the fight and opens the mode's page. Without one the fight is left at
  // once, for what battleHandler().pages holds for the mode.
  void (*ask)(const FightArgs&) = nullptr;
  Key page;

  // The pause menu's back button.
  enum class Back {
    leaves,
    skips,
    asks,
    goesOn,  // the fight does, under the menu
  } back = Back::leaves,
    backInReplays = back;
  bool pausesLive = true;                              // no: only replays can be paused
  bool saysEnd = false;                                // its caption, also when it doesn't skip
  bool (*maySkip)(const FightArgs&) = nullptr;         // lets a live fight be paused, and the button skip to the end
  std::string (*refusal)(const FightArgs&) = nullptr;  // what the player still lacks for that; "": nothing
};

std::span<const FightMode> fightModes();
const FightMode& fightMode(int id);
