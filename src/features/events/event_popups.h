// The small popups that the events' pages open.
#pragma once
#include "game_ui.h"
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

// What may be dug up or fished.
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
