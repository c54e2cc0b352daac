// A full-screen page: a panel with the shared bars at the top and at the bottom. Its layout is built on the part
// <page>, which brings the bars; they fill and refresh themselves.
//
//   class TaskItem : public BaseItem {
//    public:
//     static constexpr auto key = kCCB_TaskItem;
//     explicit TaskItem(Layout& layout) : BaseItem(layout) { ... }
//   };
#pragma once
#include "model_fwd.h"
#include "screen.h"

enum HeadType { kType_Big = 1, kType_Small = 2 };  // of the bar at the top

class BaseItem : public BasePanel {
 public:
  enum class Kind { normal, guozhan };  // the country war's pages show and sell grain, not stamina
  explicit BaseItem(Layout& layout, Kind kind = Kind::normal);
  const bool isGuozhanPanel;
  bool keepsUp() const override { return true; }

  void setHeadType(HeadType type);
  void refreshTopData(const RoleBaseInfo& role);  // it does so by itself whenever the role changes
  void refreshFood(int food);
  virtual void onShouye();  // back to the main screen

 private:
  void wireBars();
  void showTime();
  void onIcon();
};

// A page that others open at one of its tabs.
struct Tabbed {
  virtual void onChangeTag(int tab) = 0;

 protected:
  ~Tabbed() = default;
};

// In place of all other screens.
void openPage(Key key, HeadType head);

void refreshFood(int food);  // the player's grain, for the pages that are open or will be
