// Another captain before a fight, or only looked at: name, level, power, legion, and his line-up.
//   gameUI().openOrGet<PvpPreFightPanel>().show({.captain = Captain::of(opponent), .fight = [=] { challenge(uid); }});
//   PvpPreFightPanel::lookUp(playerUID);           // asks the server who he is, then shows him; the ranking lists do so
#pragma once
#include "game_ui.h"
#include "views.h"

struct Captain {
  std::string uid, name, guild;
  int level = 0;
  int64_t power = 0;
  int head = 0;                                     // the card on his portrait
  struct Hero {
    CardView card;
    std::optional<HealthView> health;               // how he came out of earlier fights
  };
  std::vector<Hero> heroes;
};

struct OpponentLook {
  Captain captain;
  std::function<void()> fight;                      // none: only looked at, and the button closes
  std::string button;                               // its text; none: the layout's
  std::string note;                                 // in place of the legion
  bool inspect = false;                             // a tap on a hero of a real player shows him with his gear
  bool closeOnFight = false;
};

struct PvpPreFightPanel {
  static constexpr auto key = kCCB_PvpPreFightPanel;
  virtual void show(const OpponentLook&) = 0;
  static void lookUp(const std::string& playerUID);

 protected:
  ~PvpPreFightPanel() = default;
};
