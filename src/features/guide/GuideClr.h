// The tutorial: a new role's first fight with its talks, the talks that introduce a system, and the steps that point at
// one control after the other. It watches what opens and closes, what the player taps and what the server answers; the
// server keeps which of its modules are done.
#pragma once
#include "clr.h"
#include "key.h"

struct GuideStep;
class Screen;

class GuideClr : public Clr {
 public:
  GuideClr();

  bool isPointing() const;   // the player can touch but one control
  bool leadsBackToChests();  // the player may not go home from there yet: he is shown the next step
  void showGuide();          // the next step, if its screen is open

  // The next step of each guide; -1: not running. Here for the tests alone.
  int drawCardOneFlag = -1, drawCardTwoFlag = -1, fubenFlag = -1, cardLevelUpFlag = -1, secondFightFlag = -1,
      stageUpFlag = -1, thirdFightFlag = -1, strengthEquipFlag = -1, putOnEquipsFlag = -1;

 private:
  using Guide = int GuideClr::*;
  using Comes = std::function<bool(const GuideStep&)>;

  bool isDone(int module) const;      // also one that the server doesn't name
  void GuideDoneRequest(int module);  // unless it is done

  // Tells the talk of a screen or of a part of one (open_talks.h), at the player's first visit. False: there is none
  // due.
  bool playSystemOpenTalk(Key key, std::function<void()> then = {});

  void opened(Screen& screen);
  void closed(Key key);
  void tapped(const GuideStep& step);
  void happened(Key what);
  void arrive();
  void comeBack();
  void armLaterGuides();
  void dropDone();
  void goOn(const Comes& comes);
  const GuideStep* next(Guide guide) const;
  void show(const GuideStep& step);
  void showNext(Guide guide);
  void follow(const GuideStep& step);
  void pointAt(const GuideStep& step);
  void removeGuidePanel();
  void showChest();
  void fightWon();

  void beginFirstFight();
  void goOnWithoutFight();
  bool showFightGuide();
  void showFightDialog();
  bool isInBattleGuide() const { return fightDialogFlag_ == 0; }

  int fightDialogFlag_ = -1;
};
