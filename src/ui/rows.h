// A list of pieces, one for each record. The first record is at the top left.
//   Rows<MailCell> list = rows<MailCell>("listNod");
//   list.show(mails.mails());                 // calls cell.show(record) or cell.show(record, index)
// A row's pieces are made anew whenever it comes into view and end with it. A second show() refills the list. What a tap on
// a row does stands in its cell: onTap(node(), [mail] { ... });
#pragma once
#include "list.h"
#include "screen.h"

struct RowsOptions {
  int perRow = 1;
  Size cell;                       // {}: the size of the piece's layout
  float gap = 0;                   // between rows
  bool fromBottom = false;         // the first record at the bottom
  Reload reload = Reload::top;     // what a second show() does
};

// The pieces live exactly as long as their row's node.
struct PieceRow : Node {
  using Node::Node;
  std::vector<std::shared_ptr<Piece>> pieces;
};

template <class Cell> class Rows {
 public:
  Rows(ListView& list, const RowsOptions& options) : list_(&list), state_(std::make_shared<State>()) {
    state_->options = options;
    if (state_->options.cell.width <= 0) state_->options.cell = Layout(Cell::layout).root()->size();
    list.setSource({.count = [s = state_] { return s->rows(); },
                    .height = [s = state_](int row) { return s->height(row) + s->options.gap; },
                    .row = [s = state_, &list](int row) { return s->make(row, list.width()); }});
  }
  Rows(Rows&&) = default;
  Rows& operator=(Rows&&) = default;

  template <class Range> void show(const Range& records) { show(records, state_->shown ? state_->options.reload : Reload::top); }
  template <class Range> void show(const Range& records, Reload how) {
    using Record = std::decay_t<decltype(*std::begin(records))>;
    auto all = std::make_shared<std::vector<Record>>(std::begin(records), std::end(records));
    state_->records = int(all->size());
    state_->fill = [all](Cell& cell, int i) {
      if constexpr (requires { cell.show((*all)[i], i); }) cell.show((*all)[i], i);
      else cell.show((*all)[i]);
    };
    if constexpr (requires { Cell::heightOf((*all)[0]); })   // rows of different heights
      state_->heightOf = [all](int i) { return Cell::heightOf((*all)[i]); };
    state_->shown = true;
    list_->reload(how);
  }
  void refresh() { list_->reload(Reload::keepPlace); }     // the same records, drawn anew
  int count() const { return state_->records; }
  Cell* cell(int i) const {                                // if it is in view now
    auto* row = dynamic_cast<PieceRow*>(list_->row(state_->rowOf(i)));
    if (!row) return nullptr;
    int at = i % state_->options.perRow;
    return at < int(row->pieces.size()) ? static_cast<Cell*>(row->pieces[at].get()) : nullptr;
  }
  // What the list's owner adds to each cell, after it was filled: taps, marks.
  std::function<void(Cell&, int index)>& each() { return state_->each; }
  ListView& view() const { return *list_; }

 private:
  struct State {
    RowsOptions options;
    int records = 0;
    bool shown = false;
    std::function<void(Cell&, int)> fill, each;
    std::function<float(int)> heightOf;
    int rows() const { return (records + options.perRow - 1) / options.perRow; }
    int turned(int row) const { return options.fromBottom ? rows() - 1 - row : row; }
    int rowOf(int record) const { return turned(record / options.perRow); }
    int firstOf(int row) const { return turned(row) * options.perRow; }
    float height(int row) const {
      int first = firstOf(row);
      return heightOf && first < records ? heightOf(first) : options.cell.height;
    }
    std::shared_ptr<Node> make(int row, float width) {
      auto node = std::make_shared<PieceRow>(Size{width, height(row)});
      node->setAnchor(anchor::bottomLeft);
      float column = width / float(options.perRow);
      int first = firstOf(row);
      for (int i = first; i < std::min(first + options.perRow, records); ++i) {
        auto cell = makePiece<Cell>();
        cell->node().setAnchor(anchor::centre);
        cell->node().setPosition((float(i - first) + 0.5f) * column, node->height() / 2 + options.gap / 2);
        node->addChild(cell->node().shared());
        node->pieces.push_back(cell);
        fill(*cell, i);
        if (each) each(*cell, i);
      }
      return node;
    }
  };
  ListView* list_;
  std::shared_ptr<State> state_;
};

template <class Cell> Rows<Cell> Piece::rows(const std::string& list, const RowsOptions& options) {
  ListView& view = outlet(list);
  return Rows<Cell>(view, options);
}
template <class Cell> Rows<Cell> Piece::rows(const std::string& list) { return rows<Cell>(list, RowsOptions{}); }
