// The line-up editor: the way into every fight, and the place where defences, fleets and tournament entries are set.
//   gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Tower, .fight = [] { room<TowerClr>().fight(); }});
//   gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Pvp_FS});          // only saved
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "lineup_types.h"
#include "model_fwd.h"
#include "views.h"

// The health that a hero has left after earlier fights. The server names him by one of the two ids.
struct HeroState {
  std::string cardUID;
  int cardID = 0;
  HealthView health;  // hp 0: can't stand again
};
std::optional<HealthView> healthOf(const OneCardItem& card, const std::vector<HeroState>& states);  // none: unhurt

// A hero lent by another member of the guild for one line-up. Whoever opens the editor keeps this record; the editor
// writes the place into it once the server has saved it.
struct Mercenary {
  std::string cardUID, playerID;  // none yet: the editor offers those for hire
  CardView card;
  HealthView health;
  int place = 0;  // 1 to 6; 0: not placed
  int price = 0;  // gold
  int64_t power = 0;

  template <class M> static Mercenary of(const M& m) {
    return {.cardUID = m.carduid(),
            .playerID = m.playerid(),
            .card = CardView::of(m),
            .health = HealthView::of(m),
            .place = CardView::of(m).slot,  // a server may say -1 for none
            .price = m.price(),
            .power = m.zhanli()};
  }
};

struct LineupLook {
  int type = kCardPos_FB_GJ;
  // Begins the fight (battleHandler().begin). It is called when the server has saved the line-up, under a mask that the
  // fight's record removes. Without it the line-up is only saved.
  std::function<void()> fight;
  // For a fight that goes on: the heads show health. Heroes who aren't in the list are unhurt.
  std::optional<std::vector<HeroState>> states;
  int leastLevel = 0;             // heroes below it aren't offered
  std::optional<CardView> fixed;  // stands in place 5, whatever the player does
  int fixedPower = 0;
  std::shared_ptr<Mercenary> mercenary;  // none: this line-up takes no mercenaries
};

struct LineupPanel {
  static constexpr auto key = kCCB_LineupPanel;
  virtual void show(const LineupLook&) = 0;
  virtual void enterLoading() = 0;  // the fight begins, with the line-up that the server has

 protected:
  ~LineupPanel() = default;
};
