#include "ThingCell.h"

#include "equip.pb.h"
#include "gains.h"
#include "gear_slots.h"
#include "thing_card.h"

void ThingCell::showThing(const Icon& icon, int quality, const std::string& text) {
  nameTTF.setText(showIcon(iconNod, icon));
  showCard(cardSpr, quality);
  textTTF.setText(text);
  valueTTF.setText("");
  for (Node* mark : std::initializer_list<Node*>{&typeSpr, &boundSpr, &grownSpr, &priceNod, &chosenSpr, &actMBn})
    mark->setVisible(false);
}

void ThingCell::showGear(const EquipItem& piece) {
  const Row gear = rowOf(piece);
  showThing(getEquipIconByData(EquipView::of(piece)), gear.num("colorID"));
  showMain(textTTF, valueTTF, gear, piece.level(), true, piece.color());
  boundSpr.setVisible(!piece.bindcarduid().empty());
  grownSpr.setVisible(piece.level() != 1);
}

void ThingCell::badge(int type, int largest) {
  typeSpr.setVisible(type <= largest);
  typeBadge(typeSpr, type, largest);
}

void ThingCell::act(const std::string& caption, std::function<void()> fn) {
  actMBn.setVisible(true);
  actMBn.setCaption(caption);
  wire(actMBn, std::move(fn));
}

void ThingCell::offer(int64_t price, bool chosen, std::function<void()> toggle, std::string_view coin) {
  priceNod.setVisible(true);
  priceTTF.setText(price);
  coinSpr.setFrame(coin);
  chosenSpr.setVisible(chosen);
  onTap(node(), std::move(toggle));
}

static const RegisterPiece<ThingCell> registered;
