// The tutorial's steps: which control of which screen the player is shown, one after the other. A step comes when its
// screen opens, or after what its row names; it is over when the next one comes.
#pragma once
#include "GuideClr.h"

// The modules, by their places in the server's lists, from 1. The talks that introduce a system have theirs in
// open_talks.h.
inline constexpr int kDrawOneGuide = 2, kDrawTwoGuide = 3, kChestGuide = 9, kFirstFightGuide = 37, kLevelUpGuide = 38,
                     kSecondFightGuide = 39, kStageUpGuide = 40, kThirdFightGuide = 41, kStrengthenGuide = 42,
                     kPutOnGuide = 43;

struct GuideStep {
  using Guide = int GuideClr::*;  // the guide's next step
  Guide guide;
  int value;
  Key screen;           // must be open; none: nothing is
  std::string control;  // as for findShown(); "stage", "recruit", "hero", "gear" are the player's own; none: no tap
  int talk = 0;
  float diameter = 150;
  const char* box = "center";
  struct {
    bool ends = false;       // it was the last one
    Guide starts = nullptr;  // this guide goes on at its second step, unless it is done
    int done = 0;            // a module that the server hears about
  } then = {};
  Key after = "";  // comes also when this screen has closed, or with one of these:
};
inline constexpr Key kTapped = "tapped";              // the control that the player was shown has been tapped
inline constexpr Key kStrengthened = "strengthened";  // the server has answered to a blow on a weapon
std::span<const GuideStep> guideSteps();

bool isOpen(const GuideStep& step);        // its screen, if it has one
Screen* screenOf(const GuideStep& step);   // none: it isn't open, or lies under another page
Node* controlOf(const GuideStep& step);    // none if it isn't there now
bool isDoneBefore(const GuideStep& step);  // there is nothing left to do in it
