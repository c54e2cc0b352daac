// The tutorial: a new role's first fight with its talks, the talks that introduce a system, and the lessons, which point at
// one control after the other. The server keeps which of its modules are done.
#pragma once
#include "clr.h"
#include "key.h"
#include "lessons.h"

class GuideClr : public Clr {
 public:
  GuideClr();

  bool isPointing() const;  // the player can touch but one control
  void letGo();             // from this screen: he does something else there

  // What the player shall tap now.
  struct Aim {
    const GuideStep* step = nullptr;  // none: he is free
    Key on;                           // the screen
    int which = 0;                    // of several controls alike
    bool operator==(const Aim&) const = default;
  };
  void pointAt(const Aim& aim);

 private:
  bool isDone(int module) const;      // also one that the server doesn't name
  bool isKept(int module) const;      // by the server, or it will be
  void GuideDoneRequest(int module);  // unless it is kept

  // Tells the talk of a screen or of a part of one (content/world/systems.toml), at the player's first visit. False: there is none
  // due.
  bool playSystemOpenTalk(Key key, std::function<void()> then = {});
  void fightWon();

  void lead();
  bool pointsAtChest();
  bool isPointingAt(const Aim& aim) const;
  const Lesson* due();
  Aim next(const Lesson* lesson) const;
  const GuideStep* stepOn(Screen& screen, const Lesson& lesson) const;
  void giveUp(const GuideStep& step);
  void countTaps(const Aim& aim, int taps);
  void removeGuidePanel();

  void beginFirstFight();
  void goOnWithoutFight();
  bool showFightGuide();
  void showFightDialog();
  bool isInBattleGuide() const { return fightDialogFlag_ == 0; }

  std::set<int> told_;                 // modules of which the server's next state will say that they are done
  std::set<int> had_;                  // those that are over for now, though it hasn't kept them
  std::set<const GuideStep*> failed_;  // once
  std::set<int> aside_;                // whose way has proved to be barred
  std::set<const GuideStep*> passed_;  // until their screens open again
  std::map<std::pair<const GuideStep*, int>, int> taps_;  // on one control, since he has learned something
  bool leads_ = false;
  Key free_;         // on this screen the player is left alone
  Aim aim_, tried_;  // tried_: what he has tapped last
  int64_t triedAt_ = 0;
  int fightDialogFlag_ = -1;
  int firstFight_ = 0;  // the number of its request
};
