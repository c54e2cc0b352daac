// The hero's page: his portrait, numbers, skills, talents and gear, and the neighbours to the left and right.
//   gameUI().openOrGet<PeopleInfoPanel>().show({.card = card});
//   gameUI().openOrGet<PeopleInfoPanel>().show({.card = stubCard(10000023), .view = HeroView::notOwned});
#pragma once
#include "bag.h"
#include "game_ui.h"
#include "keys.h"
#include "zhenrong_fwd.h"

enum class HeroView {
  own,        // everything; its neighbours can be swiped to
  justGot,    // a hero just received: only looked at
  notOwned,   // as the table has him
  others,     // another player's, with his gear
  catalogue,  // the player's own, from the catalogue: no neighbours
};

struct HeroLook {
  std::shared_ptr<OneCardItem> card;
  HeroView view = HeroView::own;
  bool strongestFirst = false;                                  // his neighbours; else they stand as in the bag
  bool hideTalent = false;                                      // of a hero that isn't owned
  std::shared_ptr<CheckPlayerCardWithEquipResultMessage> gear;  // of another player's
};

struct PeopleInfoPanel {
  static constexpr auto key = kCCB_PeopleInfoPanel;
  virtual void show(const HeroLook&) = 0;
  virtual std::string cardUID() const = 0;  // whom it shows
  virtual int slot() const = 0;             // the place of gear tapped last, 1 to 10; 0: none yet
  // Called when fashion gear is put on or taken off, which changes the hero into another card: the page then shows that
  // one.
  virtual void followFashion(int equipId) = 0;

 protected:
  ~PeopleInfoPanel() = default;
};
