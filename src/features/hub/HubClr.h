// What the main screen keeps track of, with every screen closed too, and the answers to what it asks when it opens.
#pragma once
#include "clr.h"
#include "guide_fwd.h"
#include "huodong_fwd.h"
#include "model_fwd.h"

class HubClr : public Clr {
 public:
  HubClr();
  void queryAll();      // the main screen opens
  void queryNews();     // for who has just come
  void playerLoaded();  // after each player load, once the model has it
  void tick();          // each frame of the main screen
  void tip();           // the scrolling notices go on, with a tip if nothing else waits

  std::map<int, std::shared_ptr<FBItem>> hideFb;  // the hidden stages that are open, by map
  // A timed recharge activity runs that the player hasn't looked at today; whoever shows it to him says so.
  bool firstChargeTips() const { return firstChargeTips_; }
  void chargeActivitySeen();
  std::string today() const;  // kept with what is shown once a day
  // A present for time in the game can be taken.
  bool presentWaits() const { return presentWaits_; }

  double fubenOpened = -1;  // when the stages were last opened

 private:
  void greetPlayer();
  void watchDay();
  void keepReds(const GuideRedResultMessage& news);
  void keepPresents(const OnlineAwardQueryResultMessage& presents);
  int64_t counted_ = 0;  // until when the hidden stages' seconds are counted
  int64_t ahead_ = 0;    // seconds that the server's clock shows more than the device's
  std::string day_;      // the server's, as the open screens know it
  bool firstChargeTips_ = false, presentWaits_ = false;
  int64_t nextPresent_ = 0;  // when it can be taken; 0: none is running
};
