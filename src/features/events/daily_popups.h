// The small popups of the calendar, the first seven days and the lucky bags.
#pragma once
#include "game_ui.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "keys.h"
#include "views.h"

// Today's present of the calendar. It can only be taken.
struct GetSignInRewardPanel {
  static constexpr auto key = kCCB_GetSignInRewardPanel;
  virtual void show(const DailySignInSturct& day) = 0;

 protected:
  ~GetSignInRewardPanel() = default;
};

// Another day's, to be looked at.
struct SeeSignInRewardPanel {
  static constexpr auto key = kCCB_SeeSignInRewardPanel;
  virtual void show(const DailySignInSturct& day) = 0;

 protected:
  ~SeeSignInRewardPanel() = default;
};

// The heroes of whom the last of the seven days gives one.
struct DrawSevenDayPanel {
  static constexpr auto key = kCCB_DrawSevenDayPanel;
  virtual void show(int day, int taskType, const std::vector<AwardView>& heroes) = 0;

 protected:
  ~DrawSevenDayPanel() = default;
};

enum class LuckyBag { big = 1, middle = 2, small = 3 };  // as the server counts them

struct SpringActivityChildPanel {
  static constexpr auto key = kCCB_SpringActivityChildPanel;
  virtual void show(const SpringActivityQueryResultMessage& festival, LuckyBag bag) = 0;

 protected:
  ~SpringActivityChildPanel() = default;
};
