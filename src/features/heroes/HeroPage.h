// One of the pages side by side on the hero's screen.
#pragma once
#include "gear/PeopleInfoPanel.h"
#include "gear_places.h"
#include "screen.h"

// What a view of a hero shows, and what can be done with him there.
struct HeroRules {
  bool rise, talents, fragments, numbers, neighbours;
  enum class Gear { change, look, none } gear;
};
const HeroRules& rulesOf(HeroView view);

void showRaceName(Sprite& sprite, int raceID);  // beside the race's badge; of no race: nothing

struct HeroPage : Piece {
  static constexpr auto layout = "PeopleInfoItem";
  // All that a page needs to know of its screen.
  struct Look {
    std::shared_ptr<OneCardItem> card;
    HeroView view = HeroView::own;
    std::shared_ptr<const Records<EquipItem>> othersGear;  // of another player's hero
    GearPlace (*place)(int) = heroPlace;
    bool second = false;  // places 6 to 10 in place of 1 to 5
    std::function<void(int place)> tapped;
    std::function<void()> more;  // the other five places
  };
  explicit HeroPage(Layout& layout);
  void show(const Look& look);

 private:
  void showNumbers(const OneCardItem& card);
  void showFragments(const OneCardItem& card);
  void showGear(const Look& look);
  void write(const OneCardItem& card);
  void followFinger();
  void lift(float by);  // the block below the portrait
  void unfold(bool all);
  void text(const char* name, const std::string& value) { ui.get<Label>(name).setText(value); }

  std::function<void(int)> tapped_;
  std::function<void()> more_;
  HeroView view_ = HeroView::own;
  int fragment_ = 0;
  bool second_ = false;
  std::string portrait_;
  std::shared_ptr<UIEffect> aura_;
  int auraOf_ = 0;
};
