#include "places.h"

#include "icons.h"

namespace {
constexpr int kPlaces = 6;
int placeAt(int slot, bool facing) { return facing ? kPlaces + 1 - slot : slot; }
}  // namespace

Node& placeOf(Piece& screen, const std::string& side, int slot, bool facing) {
  return screen.ui.get<Node>(fmt::format("{}{}Nod", side, placeAt(slot, facing)));
}

void showPlaces(Piece& screen, const std::string& side, const std::vector<Opponent::Hero>& heroes,
                const PlacesLook& look) {
  const auto setName = [&](int slot, const std::string& text) {
    if (auto* label = screen.find<Label>(fmt::format("{}Name{}TTF", side, placeAt(slot, look.facing))))
      label->setText(text);
  };
  for (int slot = 1; slot <= kPlaces; ++slot) {
    Node& holder = placeOf(screen, side, slot, look.facing);
    holder.removeAllChildren();
    holder.setTouchEnabled(false);
    setName(slot, "");
    if (look.plates) showIcon(holder, getHeadIconById());
  }
  for (auto& [card, health] : heroes) {
    if (card.slot < 1 || card.slot > kPlaces) continue;
    Node& holder = placeOf(screen, side, card.slot, look.facing);
    const bool dead = health && health->hp <= 0;
    setName(card.slot,
            showIcon(holder, getHeadIconById(card, {.health = health, .grey = dead, .noRage = look.noRage})));
    if (!dead) continue;
    auto& stamp = holder.add<Label>("已死亡", textStyle("icon"));
    stamp.setColor({255, 60, 40});
    stamp.setPosition(holder.width() / 2, holder.height() / 2);
  }
}
