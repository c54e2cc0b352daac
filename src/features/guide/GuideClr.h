// The tutorial: a new role's first fight with its talks, the talks that introduce a system, and the steps that point at one
// control after the other. The server keeps which of its modules are done; screens tell this room what the player does.
#pragma once
#include "clr.h"
#include "keys.h"

class GuideClr : public Clr {
 public:
  GuideClr();

  // A module goes by its place in the server's lists, from 1. One that the server doesn't name counts as done.
  bool isDone(int module) const;
  void GuideDoneRequest(int module);   // unless it is done

  // Tells the talk of a screen or of a part of one (open_talks.h), at the player's first visit. False: there is none due.
  bool playSystemOpenTalk(Key key, std::function<void()> then = {});

  // The steps, each called by the screens when they open, close, or have done what the step before asked for. They come
  // with the screens that they point at; until then none is running.
  bool showGuide() { return true; }    // whether the two below may follow
  void showFubenGuide() {}
  void showSecondFightGuide() {}
  void showCardLevelUpGuide() {}
  void showPutOnEquipsGuide() {}
  void fixPositonOfKapai(int /*place*/) {}
  void removeGuidePanel();
  int drawCardOneFlag = -1, drawCardTwoFlag = -1, secondFightFlag = -1;   // the next step; -1: not running

 private:
  void beginFirstFight();
  void goOnWithoutFight();
  bool showFightGuide();
  void showFightDialog();
  bool isInBattleGuide() const { return fightDialogFlag_ == 0; }

  int fightDialogFlag_ = -1;
};
