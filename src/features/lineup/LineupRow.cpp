#include "LineupRow.h"

#include "icons.h"
#include "zhenrong.pb.h"

namespace {
constexpr size_t kShown = 4;
constexpr float kStep = 105;
constexpr int kPlaces = 6;
}  // namespace

LineupRow::LineupRow(Piece& screen, const std::string& row, const std::string& left, const std::string& right)
    : row_(screen.outlet(row)) {
  screen.button(left, [this] {
    first_ = 0;
    draw();
  });
  screen.button(right, [this] {
    first_ = kShown;
    draw();
  });
}

void LineupRow::show(std::vector<CardView> heroes) {
  std::erase_if(heroes, [](auto& hero) { return !hero.id; });
  heroes_ = std::move(heroes);
  draw();
}

void LineupRow::draw() {
  row_.removeAllChildren();
  for (size_t i = first_; i < std::min(heroes_.size(), first_ + kShown); ++i) {
    auto& place = row_.add<Node>(Size{100, 100});
    place.setPosition(kStep * (float(i - first_) + 0.5f), row_.height() / 2);
    showIcon(place, getHeadIconById(heroes_[i]));
  }
}

std::vector<CardView> heroesIn(int lineup) {
  std::vector<CardView> heroes;
  const auto places = lineupOf(lineup).places;
  for (int place = 1; place <= kPlaces; ++place) {
    auto& card = places[size_t(place - 1)];
    if (!card) continue;
    heroes.push_back(CardView::of(*card));
    heroes.back().slot = place;
  }
  return heroes;
}
