#include "places.h"

#include "icons.h"

namespace {
constexpr int kPlaces = 6;
int placeAt(int slot, bool facing) { return facing ? kPlaces + 1 - slot : slot; }
}  // namespace

Node& placeOf(Piece& screen, const std::string& side, int slot, bool facing) {
  return screen.ui.get<Node>(fmt::format("{}{}Nod", side, placeAt(slot, facing)));
}

void showPlaces(Piece& screen, const std::string& side, const std::vector<Captain::Hero>& heroes, bool facing) {
  const auto name = [&](int slot) -> Label& { return screen.ui.get<Label>(fmt::format("{}Name{}TTF", side, placeAt(slot, facing))); };
  for (int slot = 1; slot <= kPlaces; ++slot) {
    Node& holder = placeOf(screen, side, slot, facing);
    holder.removeAllChildren();
    holder.setTouchEnabled(false);
    name(slot).setText("");
  }
  for (auto& [card, health] : heroes) {
    if (card.slot < 1 || card.slot > kPlaces) continue;
    Node& holder = placeOf(screen, side, card.slot, facing);
    const bool dead = health && health->hp <= 0;
    name(card.slot).setText(showIcon(holder, getHeadIconById(card, {.health = health, .grey = dead})));
    if (dead) holder.add<Label>("已死亡", textStyle("icon")).setColor({255, 60, 40});
  }
}
