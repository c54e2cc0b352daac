// What differs from one kind of fight to the next: a row for each. A room that fights
//   - says which fight it is with dataCenter().setFBID(kBattle_Pvp), then sends its request;
//   - puts the answer into the model (`outcome`): the record comes after it, and starts the fight;
//   - has a screen with the key `result` (ui/result.h);
//   - answers `ask` with returnToHub(result, page, reports), or says in battleHandler().pages[mode] where a left fight
//     leads.
#pragma once
#include "key.h"
#include "messages.h"

struct FightMode {
  int id = 0;                // 0: stages, 1: the guild dungeon's stages
  std::string_view mission;  // its name in statistics; "": its number
  std::string_view system;   // the row of sysOpen with its ground and music; "": they go by the fight's id
  int rounds = 30;           // that the counter counts to

  // How it ends. A replay always ends on `result` again, if there is one.
  enum class End {
    shows,        // `outcome`, which came before the record, on the screen `result`
    tellsServer,  // whose answer opens that screen
    goesHome,     // to the main screen, and the page that belongs to the mode
    guides,       // the tutorial goes on
  } end = End::shows;
  Key result;
  std::shared_ptr<Message> (*outcome)() = nullptr;
  bool reports = false;  // a stored report ends with `ask`

  // The way out: a request whose answer leaves the fight and opens the mode's page. Without one the fight is left at
  // once, for what battleHandler().pages holds for the mode.
  void (*ask)() = nullptr;
  Key page;

  // The pause menu's back button.
  enum class Back { leaves, skips, asks } back = Back::leaves, backInReplays = back;
  bool pausesLive = true;       // no: only replays can be paused
  bool saysEnd = false;         // its caption, also when it doesn't skip
  bool (*maySkip)() = nullptr;  // lets a live fight be paused, and the button skip to the end
};

const FightMode& fightMode(int fightId, bool guildStage);
