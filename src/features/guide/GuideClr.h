// The tutorial: a new role's first fight with its talks, the talks that introduce a system, and the steps that point at
// one control after the other. The server keeps which of its modules are done; screens tell this room what the player
// does.
#pragma once
#include "clr.h"
#include "key.h"

// The modules, by their places in the server's lists, from 1. The talks that introduce a system have theirs in
// open_talks.h.
inline constexpr int kDrawOneGuide = 2, kDrawTwoGuide = 3, kChestGuide = 9, kFirstFightGuide = 37, kLevelUpGuide = 38,
                     kSecondFightGuide = 39, kStageUpGuide = 40, kThirdFightGuide = 41, kStrengthenGuide = 42,
                     kPutOnGuide = 43;

struct GuideStep;
class Screen;

class GuideClr : public Clr {
 public:
  GuideClr();

  bool isDone(int module) const;      // also one that the server doesn't name
  void GuideDoneRequest(int module);  // unless it is done

  // Tells the talk of a screen or of a part of one (open_talks.h), at the player's first visit. False: there is none
  // due.
  bool playSystemOpenTalk(Key key, std::function<void()> then = {});

  // The steps (steps.h). The screens call these when they open, close, or have done what the step before asked for;
  // each shows the next step if its screen is open. False: the two fights below must not follow.
  bool showGuide(bool heroHasRisen = false);
  void showFubenGuide() { replace(&GuideClr::fubenFlag); }
  void showSecondFightGuide() { replace(&GuideClr::secondFightFlag); }
  void showCardLevelUpGuide() { replace(&GuideClr::cardLevelUpFlag); }
  void showPutOnEquipsGuide() { run(&GuideClr::putOnEquipsFlag); }
  void cardBagOpened();
  void fixPositonOfKapai(int place);  // of the hero with whom the player began, in the list of his heroes, from 1
  void showChest();                   // the first one on the map is ready
  void removeGuidePanel();
  bool isPointing() const;  // the player can touch but one control

  // The next step of each guide; -1: not running.
  int drawCardOneFlag = -1, drawCardTwoFlag = -1, fubenFlag = -1, cardLevelUpFlag = -1, secondFightFlag = -1,
      stageUpFlag = -1, thirdFightFlag = -1, strengthEquipFlag = -1, putOnEquipsFlag = -1;
  int heroPlace = 1;  // as fixPositonOfKapai() was told

 private:
  using Guide = int GuideClr::*;
  void arrive();
  void comeBack();
  void armLaterGuides();
  void replace(Guide guide);
  void run(Guide guide);
  void passOver(const GuideStep& step);
  void follow(const GuideStep& step);
  void pointAt(const GuideStep& step);

  void beginFirstFight();
  void goOnWithoutFight();
  bool showFightGuide();
  void showFightDialog();
  bool isInBattleGuide() const { return fightDialogFlag_ == 0; }

  int fightDialogFlag_ = -1;
};
