/*
 * Changes which hero stands where in a line-up, and shows a line-up as six slots whose figures can
 * be dragged. The changes of places go through edit(), which replaces the cards concerned and then
 * reports the bag as changed. LineupBoard works on what show() last read, so it has to be shown
 * again to follow a change. A touch runs through touchBegan(), touchMoved() and touchEnd(), which
 * share from_ and start_. Places count from 1, and 0 means none.
 */
#include "lineup_board.h"

#include "battle_handler.h"
#include "data_center.h"
#include "fight.pb.h"
#include "gear/SelectequipPanel.h"
#include "gear/gear_slots.h"
#include "icons.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

// The bag's records are shared, so an edited hero is a new one.
void edit(int lineup, const std::function<std::optional<int>(const OneCardItem&)>& placeOf) {
  bool changed = false;
  for (auto& card : dataCenter().cardBagData()) {
    const auto place = placeOf(*card);
    // No value leaves the hero alone, whereas 0 is a value and takes the hero out of the line-up.
    if (!place) continue;
    card = std::make_shared<OneCardItem>(*card);
    setPlaceIn(*card, lineup, *place);
    changed = true;
  }
  // Reported once after the loop, so listeners don't see a swap half done, and not at all if
  // nothing changed.
  if (changed) dataCenter().cardBagChanged(dataCenter().cardBagData());
}

}  // namespace

void putOnZhenrongRequest(int lineup, const std::string& uid, int place) {
  edit(lineup, [&](auto& card) { return card.carduid() == uid ? std::optional(place) : std::nullopt; });
}
void putOffZhenrongRequest(int lineup, int place) {
  // Heroes outside the line-up have place 0, so without the first test a call with 0 would match
  // them all.
  edit(lineup, [&](auto& card) { return place && placeIn(card, lineup) == place ? std::optional(0) : std::nullopt; });
}
void zhenrongInnerChangeRequest(int lineup, int from, int to) {
  edit(lineup, [&](auto& card) -> std::optional<int> {
    const int place = placeIn(card, lineup);
    if (!place || from == to) return {};
    // From 2 to 5, the hero at 2 gets 5 and the one at 5 gets 2. If 5 is empty, this is a plain
    // move.
    return place == from ? std::optional(to) : place == to ? std::optional(from) : std::nullopt;
  });
}

int getNewIndex(int lineup) {
  const auto places = lineupOf(lineup).places;
  const auto free = std::ranges::find(places, nullptr);
  // The index counts from 0 and places from 1: if only the first is taken, the result is 2. 0 says
  // that the line-up is full.
  return free == places.end() ? 0 : int(free - places.begin()) + 1;
}

void rangeDataByZhanLi(Records<OneCardItem>& cards) {
  std::ranges::stable_sort(cards, {}, [](const auto& card) {
    // Weakest first; the uid decides between equals, so their order doesn't depend on the bag's.
    return std::tuple(card->fightdatainfo().gongjili(), std::string_view(card->carduid()));
  });
}

Records<OneCardItem> heroesInLineup(int lineup) {
  Records<OneCardItem> all;
  for (auto& card : lineupOf(lineup).places)
    if (card) all.push_back(card);
  return all;
}

bool cardBagLoaded() {
  // Asks on each call until the bag is loaded; a caller that gets false has to come back later.
  if (!dataCenter().cardBagData().loaded) client().send(CardBagQueryRequestMessage());
  return dataCenter().cardBagData().loaded;
}

void takeOff(int lineup, const Hero& card) {
  // The last hero can't be taken off, so a line-up never becomes empty this way.
  if (lineupOf(lineup).count < 2) return addNotice("下阵了你就没牌了，2货！");
  putOffZhenrongRequest(lineup, placeIn(*card, lineup));
}

void toggleInLineup(int lineup, const Hero& card) {
  if (placeIn(*card, lineup)) return takeOff(lineup, card);
  if (const int place = getNewIndex(lineup)) putOnZhenrongRequest(lineup, card->carduid(), place);
  else addNotice("亲，你不能这样！！！！阵容已满");
}

void chooseGear(const Hero& hero, int type) {
  // Several slots may take the same type; the lowest empty one is opened.
  for (int slot = 1; slot <= kWingsSlot; ++slot)
    if (slotType(hero->cardid(), slot) == type && !gearIn(hero->carduid(), slot))
      return gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = type, .slot = slot});
  addNotice("装备满啦");
}

void fightRecordRequest(const std::vector<int>& own, const std::vector<int>& others) {
  FightRecordRequest fight;
  for (int card : own) fight.add_selfcardids(card);
  for (int card : others) fight.add_othercardids(card);
  battleHandler().begin({}, fight);
}

void LineupBoard::show(int lineup, const Health& health) {
  lineup_ = lineup;
  heroes_ = lineupOf(lineup);
  for (int place = 1; place <= 6; ++place) {
    auto& figure = figures_[size_t(place - 1)];
    // The slot's tree holds the node too, so letting go of the figure alone would leave the old
    // picture there.
    if (figure) figure->node().removeFromParent();
    figure.reset();
    if (auto& card = heroes_.places[size_t(place - 1)])
      figure = HeroFigure::on(slotAt(place), CardView::of(*card), health ? health(*card) : std::nullopt);
  }
}

int LineupBoard::placeUnder(Point p) const {
  for (int place = 1; place <= 6; ++place)
    if (slotAt(place).shown() && slotAt(place).screenBox().contains(p)) return place;
  return 0;
}

void LineupBoard::touchBegan(Point p) {
  from_ = placeUnder(p);
  start_ = p;
  // An empty slot starts no drag.
  if (from_ && !figures_[size_t(from_ - 1)]) from_ = 0;
  // Lifts the slot above its neighbours, so the figure isn't covered while it is dragged;
  // touchEnd() sets it back.
  if (from_) slotAt(from_).setZ(1);
}

void LineupBoard::touchMoved(Point p) {
  if (!from_ || !figures_[size_t(from_ - 1)]) return;
  Node& slot = slotAt(from_);
  // Both points are turned into the slot's own measure before they are subtracted, so a scaled
  // board still follows the finger. Adding the difference to the centre keeps the figure from
  // jumping to the touch.
  const Point by = slot.toLocal(p) - slot.toLocal(start_);
  figures_[size_t(from_ - 1)]->node().setPosition(slot.width() / 2 + by.x, slot.height() / 2 + by.y);
}

void LineupBoard::touchEnd(Point p) {
  // Cleared before anything is called, so the drag is over even if a callback shows the board
  // again.
  const int from = std::exchange(from_, 0), to = placeUnder(p);
  if (!from) return;
  slotAt(from).setZ(0);
  Node& slot = slotAt(from);
  if (auto& figure = figures_[size_t(from - 1)]) figure->node().setPosition(slot.width() / 2, slot.height() / 2);
  // A copy, because tapped_ may lead to show(), which replaces heroes_.
  const Hero card = heroes_.places[size_t(from - 1)];
  if (to == from && tapped_ && card) tapped_(card);
  else if (to && to != from) zhenrongInnerChangeRequest(lineup_, from, to);
}

void HeroCell::show(const HeroChoice& choice) {
  // Without health a hero counts as alive; with it, 0 or less turns the icon grey.
  const bool dead = choice.health && choice.health->hp <= 0;
  const CardView card = CardView::of(*choice.card);
  Label& name = outlet("nameTTF");
  name.setText(showIcon(outlet("iconNod"), getHeadIconById(card, {.health = choice.health, .grey = dead})));
  name.setColor(getColorByColorID(card.color));
  ui.get<Node>("chosenNod").setVisible(choice.chosen);
  ui.get<Label>("attackTTF").setText(fmt::format("攻击 {}", choice.card->fightdatainfo().gongjili()));
  Label& note = outlet("deadNod");
  note.setText(choice.note);
  note.setColor(choice.noteColor);
  note.setVisible(!choice.note.empty());
  onTap(node(), choice.tap);
}

}  // namespace legacy
