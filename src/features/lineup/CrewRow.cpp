#include "CrewRow.h"

#include "icons.h"
#include "lineups.h"
#include "zhenrong.pb.h"

namespace {
constexpr int kShown = 4;
}

std::vector<CardView> crewOf(int type) {
  std::vector<CardView> crew;
  for (int slot = 1; auto& card : lineupOf(type).places) {
    if (card) crew.push_back(CardView::of(*card)), crew.back().slot = slot;
    ++slot;
  }
  return crew;
}

CrewRow::CrewRow(Piece& screen) : screen_(screen) {
  screen.button("crewLeftMBn", [this] { turn(0); });
  screen.button("crewRightMBn", [this] { turn(kShown); });
}

void CrewRow::show(std::vector<CardView> crew) {
  crew_ = std::move(crew);
  if (first_ >= int(crew_.size())) first_ = 0;
  draw();
}

void CrewRow::turn(int first) {
  if (first >= int(crew_.size())) return;
  first_ = first;
  draw();
}

void CrewRow::draw() {
  for (int i = 0; i < kShown; ++i) {
    const int hero = first_ + i;
    showIcon(screen_.ui.get<Node>(fmt::format("crew{}Nod", i + 1)), getHeadIconById(hero < int(crew_.size()) ? crew_[size_t(hero)] : CardView{}));
  }
  screen_.ui.get<Button>("crewLeftMBn").setEnabled(first_ > 0);
  screen_.ui.get<Button>("crewRightMBn").setEnabled(!first_ && int(crew_.size()) > kShown);
}
