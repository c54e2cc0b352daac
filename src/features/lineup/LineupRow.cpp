#include "LineupRow.h"

#include "icons.h"
#include "zhenrong.pb.h"

namespace {
constexpr size_t kShown = 4;
constexpr float kStep = 105;
constexpr int kPlaces = 6;
}  // namespace

LineupRow::LineupRow(Piece& screen, const std::string& row, const std::string& left, const std::string& right)
    : row_(screen.outlet(row)),
      left_(screen.button(left, [this] { draw(0); })),
      right_(screen.button(right, [this] { draw(kShown); })) {}

void LineupRow::show(std::vector<CardView> heroes) {
  std::erase_if(heroes, [](auto& hero) { return !hero.id; });
  heroes_ = std::move(heroes);
  for (auto* arrow : {&left_, &right_}) arrow->setVisible(heroes_.size() > kShown);
  draw(0);
}

void LineupRow::draw(size_t first) {
  row_.removeAllChildren();
  for (size_t i = first; i < std::min(heroes_.size(), first + kShown); ++i) {
    auto& place = row_.add<Node>(Size{100, 100});
    place.setPosition(kStep * (float(i - first) + 0.5f), row_.height() / 2);
    showIcon(place, getHeadIconById(heroes_[i]));
  }
}

std::vector<CardView> viewsOf(int lineup) {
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
