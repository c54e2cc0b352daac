// The rows of the fair's lists: a task with what it brings, and in short an event or an offer.
#pragma once
#include "events.h"
#include "row_state.h"
#include "screen.h"

struct TaskLine {
  std::string text;
  Row row;
  RowState state = RowState::later;  // `go`: to the recharge screen
  int price = 0;                     // 0: it is taken, not bought
  std::function<void()> act;
};
struct EventTaskCell : Piece {
  static constexpr auto layout = "EventTaskCell";
  using Piece::Piece;
  void show(const TaskLine& line);
};

struct EventLine {
  std::string name, text, icon;      // the icon's sheet may be its own: task/NAME.plist
  const char* colour = "soft-ink";
  RowState state = RowState::go;
  int price = 0;
  std::function<void()> act, look;   // of its button, of the row itself
};
struct WonderfulActivityCell : Piece {
  static constexpr auto layout = "WonderfulActivityCell";
  using Piece::Piece;
  void show(const EventLine& line);
};
using EventRow = std::variant<TaskLine, EventLine>;

// What stands in the list of this event.
std::vector<EventRow> rowsOf(const FairEvent& event);
