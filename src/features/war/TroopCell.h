// A troop in a list: its general's head and its name, in green when it is the player's.
//   Rows<TroopCell> list = rows<TroopCell>("listNod", {.perRow = 5});
//   list.show(troopViews(city.defensezhenrongs()));
#pragma once
#include "rows.h"
#include "views.h"

struct TroopView {
  std::string fID, playerUID, name;
  CardView general;
  int state = 0;  // TroopState; 0: not told

  template <class M> static TroopView of(const M& m) {
    TroopView v{.fID = m.fid(), .playerUID = m.playeruid(), .name = m.name(), .general = CardView::of(m)};
    if constexpr (requires { m.state(); }) v.state = m.state();
    return v;
  }
};
template <class List> std::vector<TroopView> troopViews(const List& list) {
  std::vector<TroopView> all;
  for (auto& one : list) all.push_back(TroopView::of(one));
  return all;
}
enum TroopState { kInHall = 1, kMarching, kFighting, kHome, kDefending };

struct TroopCell : Piece {
  static constexpr auto layout = "TroopCell";
  using Piece::Piece;
  void show(const TroopView& troop);
  void setChosen(bool on) { ui.get<Node>("chosenNod").setVisible(on); }
};

// Asks the server who is in the troop; the answer opens a panel that shows it. `city`: where the troop is, if in a
// city.
void lookAt(const TroopView& troop, int city = 0);
// All troops of one side, in a popup.
void listTroops(const std::vector<TroopView>& troops, int city);
