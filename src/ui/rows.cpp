#include "rows.h"

namespace {

// The cells live as long as their row's node is in view, or until the box that one of them has opened is answered.
struct RowOfPieces : Node {
  using Node::Node;
  struct Cell {
    size_t kind;
    std::shared_ptr<Piece> piece;
  };
  std::vector<Cell> cells;
  void left() override {
    if (parent()) return;  // hidden with its screen, and back again
    for (auto& cell : cells) cell.piece->endAll();
  }
};

}  // namespace

struct PieceList::State {
  struct Line {
    int first, count;
    float height;
  };
  Piece& asker;
  RowsOptions options;
  std::vector<Kind> kinds;
  Records records;
  std::vector<Line> lines;
  bool shown = false;

  size_t kind(int record) const { return records.kind(record); }
  void arrange();
  void fill(RowOfPieces& row, int line, float width);
};

void PieceList::State::arrange() {
  lines.clear();
  for (int i = 0; i < records.count;) {
    const Kind& its = kinds[kind(i)];
    const int perRow = std::max(1, its.perRow ? its.perRow : options.perRow);
    int count = 1;
    while (count < perRow && i + count < records.count && kind(i + count) == kind(i)) ++count;
    const float own = records.height(i), given = options.cell.height;
    lines.push_back({i, count, own > 0 ? own : given > 0 ? given : its.size.height});
    i += count;
  }
  if (options.fromBottom) std::ranges::reverse(lines);
}

void PieceList::State::fill(RowOfPieces& row, int at, float width) {
  const auto [first, count, height] = lines[size_t(at)];
  const Kind& its = kinds[kind(first)];
  const float column = width / float(its.perRow ? its.perRow : options.perRow);
  row.setSize({width, height});
  while (int(row.cells.size()) > count) {
    row.cells.back().piece->node().removeFromParent();
    row.cells.pop_back();
  }
  for (int i = 0; i < count; ++i) {
    if (i == int(row.cells.size())) {
      auto& piece = row.cells.emplace_back(kind(first), std::shared_ptr<Piece>(its.make())).piece;
      piece->askFor(asker);
      piece->node().setAnchor(anchor::centre);
      piece->node().name = std::to_string(i + 1);
      row.addChild(piece->node().shared());
    }
    Piece& piece = *row.cells[size_t(i)].piece;
    piece.node().setPosition((float(i) + 0.5f) * column, height / 2 + options.gap / 2);
    piece.refill([&] { records.fill(piece, first + i); });
  }
}

PieceList::PieceList(ListView& list, Piece& asker, const RowsOptions& options, std::vector<Kind> kinds)
    : list_(&list), state_(std::make_shared<State>(asker, options, std::move(kinds))) {
  auto s = state_;
  list.setSource({.count = [s] { return int(s->lines.size()); },
                  .height = [s](int line) { return s->lines[size_t(line)].height + s->options.gap; },
                  .row =
                      [s, &list](int line) {
                        auto row = std::make_shared<RowOfPieces>();
                        row->setAnchor(anchor::bottomLeft);
                        s->fill(*row, line, list.width());
                        return row;
                      },
                  .refill =
                      [s, &list](int line, Node& node) {
                        auto& row = static_cast<RowOfPieces&>(node);
                        if (row.cells.empty() || row.cells.front().kind != s->kind(s->lines[size_t(line)].first))
                          return false;
                        s->fill(row, line, list.width());
                        return true;
                      }});
}

void PieceList::show(Records records, std::optional<Reload> how) {
  state_->records = std::move(records);
  state_->arrange();
  list_->reload(how ? *how : std::exchange(state_->shown, true) ? state_->options.reload : Reload::top);
  state_->shown = true;
}

int PieceList::count() const { return state_->records.count; }

Piece* PieceList::piece(int record) const {
  const auto& lines = state_->lines;
  const auto line =
      std::ranges::find_if(lines, [=](auto& l) { return record >= l.first && record < l.first + l.count; });
  if (line == lines.end()) return nullptr;
  auto* row = dynamic_cast<RowOfPieces*>(list_->row(int(line - lines.begin())));
  const auto at = size_t(record - line->first);
  return row && at < row->cells.size() ? row->cells[at].piece.get() : nullptr;
}
