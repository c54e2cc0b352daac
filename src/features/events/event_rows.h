// The rows of the fair's lists: a task with what it brings, and in short an event or an offer.
#pragma once
#include "EventTaskCell.h"
#include "events.h"

struct EventLine {
  std::string name, text, icon;  // the icon's sheet may be its own: task/NAME.plist
  const char* colour = "soft-ink";
  RowState state = RowState::go;
  const char* wait = "未达成";
  int price = 0;
  std::function<void()> act, look;  // of its button, of the row itself
  std::function<bool()> stands;     // as of a task
};
struct WonderfulActivityCell : Piece {
  static constexpr auto layout = "WonderfulActivityCell";
  using Piece::Piece;
  void show(const EventLine& line);
};
using EventRow = std::variant<TaskLine, EventLine, OnlyTask>;

// What stands in the list of this event.
std::vector<EventRow> rowsOf(const FairEvent& event);
