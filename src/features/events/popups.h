// The small popups of the events, the calendar, the first seven days and the lucky bags.
#pragma once
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "keys.h"
#include "views.h"

struct ActivityDescPanel {
  static constexpr auto key = kCCB_ActivityDescPanel;
  virtual void show(const std::string& text) = 0;

 protected:
  ~ActivityDescPanel() = default;
};

// Title, time and rules of an event: a row of the bonus table's list of events, or of the table of a sea's first days.
struct ActivityRemarkPanel {
  static constexpr auto key = kCCB_ActivityRemarkPanel;
  virtual void show(const Row& event) = 0;

 protected:
  ~ActivityRemarkPanel() = default;
};

// Shows what can be dug up or fished.
struct AwardItemPreviewPanel {
  static constexpr auto key = kCCB_AwardItemPreviewPanel;
  virtual void show(const std::vector<AwardView>& awards) = 0;

 protected:
  ~AwardItemPreviewPanel() = default;
};

inline constexpr int kGoldBoxType = 0, kFashionBoxType = 1;

struct GoldBoxBuyPanel {
  static constexpr auto key = kCCB_GoldBoxBuyPanel;
  virtual void show(int boxType) = 0;

 protected:
  ~GoldBoxBuyPanel() = default;
};

struct GoldBoxShowPanel {
  static constexpr auto key = kCCB_GoldBoxShowPanel;
  virtual void show(int boxType) = 0;

 protected:
  ~GoldBoxShowPanel() = default;
};

// Today's present of the calendar. The only button takes it.
struct GetSignInRewardPanel {
  static constexpr auto key = kCCB_GetSignInRewardPanel;
  virtual void show(const DailySignInSturct& day) = 0;

 protected:
  ~GetSignInRewardPanel() = default;
};

// Another day's present, which can only be looked at.
struct SeeSignInRewardPanel {
  static constexpr auto key = kCCB_SeeSignInRewardPanel;
  virtual void show(const DailySignInSturct& day) = 0;

 protected:
  ~SeeSignInRewardPanel() = default;
};

// On the last of the seven days the player chooses one of these heroes.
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

struct WabaoAndFishAwardPanel {
  static constexpr auto key = kCCB_WabaoAndFishAwardPanel;
  virtual void show(const WabaoAndFishChoukaResultMessage& drawn) = 0;

 protected:
  ~WabaoAndFishAwardPanel() = default;
};

struct HeroClubAwardPanel {
  static constexpr auto key = kCCB_HeroClubAwardPanel;
  virtual void show(const JulebuChooseResultMessage& drawn) = 0;

 protected:
  ~HeroClubAwardPanel() = default;
};
