// A hero as a large card, as he stands on a line-up board.
//   figure = HeroFigure::on(item1Nod, CardView::of(card));
#pragma once
#include "screen.h"
#include "views.h"

struct HeroFigure : Piece {
  static constexpr auto layout = "HeroFigure";
  using Piece::Piece;
  void show(const CardView& card, const std::optional<HealthView>& health = {});
  // In the node's middle. The figure lives as long as it is held.
  static std::shared_ptr<HeroFigure> on(Node& place, const CardView& card,
                                        const std::optional<HealthView>& health = {});
};
