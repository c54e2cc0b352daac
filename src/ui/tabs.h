// Buttons of which one is selected: the views of a page, the kinds of a list.
//   Tabs tabs{*this, {"dailyMBn", "weekMBn"}, [this](int tab) { show(tab); }};
//   tabs.select(0);               // as a tap does: marks it, then shows it
#pragma once
#include "screen.h"

class Tabs {
 public:
  Tabs(Piece& owner, const std::vector<std::string>& buttons, std::function<void(int tab)> show);
  Tabs(const Tabs&) = delete;
  void select(int tab);
  int selected() const { return selected_; }

 private:
  std::vector<Button*> buttons_;
  std::function<void(int)> show_;
  int selected_ = 0;
};
