// A list of pieces, one for each record. The first record is at the top left.
//   Rows<MailCell> list = rows<MailCell>("listNod");
//   list.show(mails.mails());                 // calls cell.show(record) or cell.show(record, index)
//
// Several kinds of row: records are variants, whose first kind is shown by the first cell, and so on.
//   Rows<HeadingRow, HeroCell> list = rows<HeadingRow, HeroCell>("listNod");
//   std::vector<std::variant<std::string, Hero>> lines;
//
// A cell may say `static constexpr int perRow = 4;` (side by side) and `static float heightOf(const Record&)`. In pilot
// scripts the second cell of the third row is listNod[2].2.
//
// Cells exist while they are in view. A second show() calls show() again on those in view: it must set all that it ever
// sets, also what is to be hidden. Timers, listeners, effects and taps that it starts end with the next call; a finger
// that is on a cell keeps its tap. What a tap on a row does stands in its cell: onTap(node(), [mail] { ... }). Its
// boxes and requests belong to the list's screen: their answers count when the cell has long scrolled away.
//
// A list knows whom each row is about. When the next one moves up under the finger, a quick second tap on 拒绝 doesn't
// send him away, too. Where the next is as good, as with presents, a cell says `static constexpr bool alike = true;`
#pragma once
#include "list.h"
#include "screen.h"

struct RowsOptions {
  int perRow = 1;               // of cells that don't say it themselves
  Size cell;                    // {}: the size of the piece's layout
  float gap = 0;                // between rows
  bool fromBottom = false;      // the first record at the bottom
  Reload reload = Reload::top;  // what a second show() does
};

// Whom or what a record is about: another player, a hero, a piece of gear, a thing in the bag. "": nobody.
template <class Record> std::string subjectOf(const Record& record) {
  if constexpr (requires { record.playeruid(); }) return record.playeruid();
  else if constexpr (requires { record.carduid(); }) return record.carduid();
  else if constexpr (requires { record.equipuid(); }) return record.equipuid();
  else if constexpr (requires { record.itemuid(); }) return record.itemuid();
  else if constexpr (requires { std::string(record.uid); }) return record.uid;
  else if constexpr (requires { *record; }) return record ? subjectOf(*record) : "";
  else if constexpr (requires { subjectOf(record.card); }) return subjectOf(record.card);
  else if constexpr (requires { subjectOf(record.data); }) return subjectOf(record.data);
  else return "";
}

// Which record stands where; Rows<...> below gives it types.
class PieceList {
 public:
  struct Kind {
    Piece* (*make)();
    int perRow;  // 0: as the options say
    Size size;
  };
  struct Records {
    int count = 0;
    std::function<size_t(int)> kind;
    std::function<float(int)> height;  // 0: the layout's
    std::function<void(Piece&, int)> fill;
  };
  PieceList(ListView& list, Piece& asker, const RowsOptions& options, std::vector<Kind> kinds);
  void show(Records records, std::optional<Reload> how);
  Piece* piece(int record) const;  // if it is in view now
  int count() const;
  ListView& view() const { return *list_; }

 private:
  struct State;
  ListView* list_;
  std::shared_ptr<State> state_;
};

template <class... Cells> class Rows {
  using First = std::tuple_element_t<0, std::tuple<Cells...>>;
  template <class Cell> using Each = std::function<void(Cell&, int index)>;

 public:
  Rows(ListView& list, Piece& asker, const RowsOptions& options) : list_(list, asker, options, {kind<Cells>()...}) {}

  template <class Range> void show(const Range& records, std::optional<Reload> how = {}) {
    using Record = std::decay_t<decltype(*std::begin(records))>;
    auto all = std::make_shared<std::vector<Record>>(std::begin(records), std::end(records));
    const auto with = [all, each = each_](int i, const auto& fn) {
      return select((*all)[size_t(i)], *each, fn, std::index_sequence_for<Cells...>());
    };
    list_.show({.count = int(all->size()),
                .kind = [all](int i) { return kindOf((*all)[size_t(i)]); },
                .height =
                    [with](int i) {
                      float height = 0;
                      with(i, [&]<class Cell>(const Each<Cell>&, auto& record) {
                        if constexpr (requires { Cell::heightOf(record); }) height = float(Cell::heightOf(record));
                      });
                      return height;
                    },
                .fill =
                    [with](Piece& piece, int i) {
                      with(i, [&]<class Cell>(const Each<Cell>& each, auto& record) {
                        auto& cell = static_cast<Cell&>(piece);
                        if constexpr (!requires { Cell::alike; }) cell.node().about = subjectOf(record);
                        if constexpr (requires { cell.show(record, i); }) cell.show(record, i);
                        else cell.show(record);
                        if (each) each(cell, i);
                      });
                    }},
               how);
  }
  void refresh() { list_.view().reload(Reload::keepPlace); }  // the same records, drawn anew
  int count() const { return list_.count(); }
  // If it is in view.
  template <class Cell = First> Cell* cell(int i) const { return dynamic_cast<Cell*>(list_.piece(i)); }
  // What the list's owner adds to each cell, after it was filled: taps, marks.
  template <class Cell = First> Each<Cell>& each() { return std::get<Each<Cell>>(*each_); }
  ListView& view() const { return list_.view(); }

 private:
  template <class Cell> static PieceList::Kind kind() {
    int perRow = 0;
    if constexpr (requires { Cell::perRow; }) perRow = Cell::perRow;
    return {newPiece<Cell>, perRow, Layout(Cell::layout).root()->size()};
  }
  template <class Record> static size_t kindOf(const Record& record) {
    if constexpr (sizeof...(Cells) > 1) return record.index();
    else return 0;
  }
  // Calls fn with the cell's type, what the owner adds to it, and the record itself.
  template <class Record, class Fn, size_t... at>
  static void select(Record& record, const std::tuple<Each<Cells>...>& each, const Fn& fn, std::index_sequence<at...>) {
    if constexpr (sizeof...(Cells) == 1) fn.template operator()<First>(std::get<0>(each), record);
    else
      ((record.index() == at ? fn.template operator()<Cells>(std::get<at>(each), std::get<at>(record)) : void()), ...);
  }
  std::shared_ptr<std::tuple<Each<Cells>...>> each_ = std::make_shared<std::tuple<Each<Cells>...>>();
  PieceList list_;
};

template <class... Cells> Rows<Cells...> Piece::rows(const std::string& list, const RowsOptions& options) {
  ListView& view = outlet(list);
  return Rows<Cells...>(view, *this, options);
}
template <class... Cells> Rows<Cells...> Piece::rows(const std::string& list) {
  return rows<Cells...>(list, RowsOptions{});
}
