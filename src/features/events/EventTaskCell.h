// A task with the presents that it brings: a row of the fair and of the first seven days.
#pragma once
#include "row_state.h"
#include "screen.h"
#include "views.h"

struct TaskLine {
  std::string text;
  std::vector<AwardView> awards;
  RowState state = RowState::later;  // `go`: to the recharge screen
  bool missed = false;               // it can't be taken any more, though its button stands there
  int price = 0;                     // 0: it is taken, not bought
  std::function<void()> act;         // takes or buys it
  std::function<bool()> stands;      // whether it is still sold at that price
};
struct EventTaskCell : Piece {
  static constexpr auto layout = "EventTaskCell";
  using Piece::Piece;
  void show(const TaskLine& line);

 protected:
  void showTask(const TaskLine& line);  // without its presents
};

// The only task of an event: its presents have all the room.
struct OnlyTask {
  TaskLine line;
};
struct OnlyTaskCell : EventTaskCell {
  static constexpr auto layout = "OnlyTaskCell";
  using EventTaskCell::EventTaskCell;
  void show(const OnlyTask& task);
};

// Opens the screen that sells diamonds, if this edition has one.
void goRecharge();
// Makes the button ask whether the player agrees to the price, as long as the offer stands. If he does, `act` is called.
void offer(Piece& cell, const char* button, int price, const std::function<void()>& act,
           const std::function<bool()>& stands);
