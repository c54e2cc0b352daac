// What the tutorial teaches, one lesson after the other, and where the player taps on the way to each. Nobody counts how
// far he is: that follows from what he has and from the screen he stands on.
#pragma once
#include "bag.h"
#include "key.h"
#include "model_fwd.h"

class Node;
class Screen;

// The modules, by their places in the server's lists, from 1. The talks that introduce a system have theirs in
// content/world/systems.toml.
inline constexpr int kDrawOneGuide = 2, kDrawTwoGuide = 3, kChestGuide = 9, kFirstFightGuide = 37, kLevelUpGuide = 38,
                     kSecondFightGuide = 39, kStageUpGuide = 40, kThirdFightGuide = 41, kStrengthenGuide = 42,
                     kPutOnGuide = 43;

struct GuideStep {
  Key screen;           // any page, if it has none
  std::string control;  // as for findShown(); "stage", "recruit", "gear", "hero.sjMBn" are the player's own
  int talk = 0;
  float diameter = 150;
  const char* box = "center";
  bool (*when)() = nullptr;  // else the next one of its screen comes
  bool once = false;         // each time that its screen opens
  bool fromBelow = false;    // the arrow would hide what stands above
};

struct Lesson {
  int module;
  bool (*learned)();                            // what he has shows it, whether or not the server has heard
  bool (*possible)();                           // nothing on the way refuses the player
  std::shared_ptr<OneCardItem> (*hero)() = {};  // to whom it happens
  std::vector<GuideStep> steps;
};
std::span<const Lesson> lessons();          // in the order in which the player meets them
std::span<const GuideStep> waysBack();      // from wherever a lesson has ended
const GuideStep& chestHint();               // a chapter's first chest waits; said once, whatever is being taught
inline constexpr int kFarewell = 30000019;  // the talk after the last one

bool isPage(Screen& screen);

// Which of several similar controls the step means: its place from 1, or its id.
int whichOf(const GuideStep& step, const Lesson* lesson, Screen& screen);
Node* controlOf(const GuideStep& step, int which, Screen& screen);
