// What icons and lists are drawn from. Each view takes any message, or table row, that tells of such a thing, whatever
// its fields are called there; what isn't told is 0 or "". Views are for drawing only: what several screens edit stays
// one shared record.
//   getHeadIconById(card);        getLayerByItemID(award);
// The file that hands a message over includes its .pb.h.
#pragma once
#include "table.h"

namespace views {
template <class M>
concept Card = requires(const M& m) {
  m.cardid();
};
template <class M>
concept Health = requires(const M& m) {
  m.hp();
  m.hplimit();
};
template <class M>
concept Equip = requires(const M& m) {
  m.equipid();
};
template <class M>
concept Award = requires(const M& m) {
  m.itemid();
  m.itemnum();
};
// The first of these fields that the row has.
inline int field(const Row& row, std::initializer_list<std::string_view> names) {
  for (auto name : names)
    if (row.has(name)) return row.num(name);
  return 0;
}
// A row that names a thing in this field, or is that thing's own.
inline int idOf(const Row& row, std::string_view name) { return row.has(name) ? row.num(name) : row.id(); }
}  // namespace views

// A hero of the player's, of an enemy's, of a line-up or a ranking.
struct CardView {
  int id = 0;     // 0: an empty place
  int color = 0;  // its quality; 0: its table row's
  int stage = 0, sparColor = 0;
  int level = 0;  // 0: not shown
  int slot = 0;   // in a line-up, 1 to 6; 0: none
  std::string uid;

  template <views::Card M> static CardView of(const M& m) {
    CardView v{.id = m.cardid()};
    if constexpr (requires { m.colorid(); }) v.color = m.colorid();
    if constexpr (requires { m.cardcolor(); }) v.color = m.cardcolor();
    if constexpr (requires { m.stage(); }) v.stage = m.stage();
    if constexpr (requires { m.cardstage(); }) v.stage = m.cardstage();
    if constexpr (requires { m.sparcolor(); }) v.sparColor = m.sparcolor();
    if constexpr (requires { m.cardlevel(); }) v.level = m.cardlevel();
    if constexpr (requires { m.carduid(); }) v.uid = m.carduid();
    if constexpr (requires { int(m.cardpos()); }) v.slot = m.cardpos();
    else if constexpr (requires { int(m.pos()); }) v.slot = m.pos();
    if (v.slot < 1 || v.slot > 6) v.slot = 0;
    return v;
  }
  static CardView of(const Row& row) {  // config().cardinfo()[id], or any that has a `cardID`
    return {.id = views::idOf(row, "cardID"),
            .color = views::field(row, {"cardColor", "colorID"}),
            .stage = views::field(row, {"cardStage", "stage"}),
            .level = views::field(row, {"cardLevel"})};
  }
};

// How a hero stands in a fight that goes on.
struct HealthView {
  double hp = 0, hpLimit = 0;
  int rage = 0;

  template <views::Health M> static HealthView of(const M& m) {
    HealthView v{.hp = double(m.hp()), .hpLimit = double(m.hplimit())};
    if constexpr (requires { m.anger(); }) v.rage = m.anger();
    return v;
  }
};

struct EquipView {
  int id = 0;
  int color = 0;    // its quality now; 0: its table row's
  int level = 0;    // 0: not shown
  int stoneID = 0;  // in its socket; 0: none

  template <views::Equip M> static EquipView of(const M& m) {
    EquipView v{.id = m.equipid()};
    if constexpr (requires { m.color(); }) v.color = m.color();
    if constexpr (requires { m.level(); }) v.level = m.level();
    if constexpr (requires { m.stoneid(); }) v.stoneID = m.stoneid();
    return v;
  }
  static EquipView of(const Row& row) {  // config().equipConfig()[id], or any that has an `equipID`
    return {.id = views::idOf(row, "equipID"), .color = views::field(row, {"color", "colorID"})};
  }
};

struct AwardView {
  int id = 0;
  int64_t num = 1;
  int color = 0;  // 0: its table row's

  template <views::Award M> static AwardView of(const M& m) {
    AwardView v{.id = m.itemid(), .num = m.itemnum()};
    if constexpr (requires { m.itemcolor(); }) v.color = m.itemcolor();
    return v;
  }
  static AwardView of(const Row& row) {
    return {.id = row.num("itemID"),
            .num = row.has("itemNum") ? row.num("itemNum") : 1,
            .color = views::field(row, {"itemColor"})};
  }
};

// All of a list: awardViews(message.items()), awardViews(row.rows("items")).
template <class List> std::vector<AwardView> awardViews(const List& list) {
  std::vector<AwardView> all;
  for (const auto& each : list) all.push_back(AwardView::of(each));
  return all;
}
