#include "HeroFigure.h"

#include "config.h"
#include "quality.h"

void HeroFigure::show(const CardView& card, const std::optional<HealthView>& health) {
  const Row row = config().cardinfo()[card.id];
  const auto picture = row.text("resourceID");
  const int quality = std::clamp(card.color ? card.color : row.num("colorID"), 1, 7);
  sheet("card/fight/" + picture + ".plist");
  Sprite& cardSpr = outlet("cardSpr");
  cardSpr.setFrame("fight_" + picture + ".png");
  ui.get<Sprite>("rimSpr").setFrame(fmt::format("kuang_{}.png", quality));
  showRaceIcon(outlet("raceSpr"), row.num("raceID"));
  ui.get<Label>("nameBTF").setText(row.text("cardName"));
  ui.get<Label>("lvBTF").setText(card.level ? std::to_string(card.level) : "");
  Sprite& stageSpr = outlet("stageSpr");
  showStageBg(stageSpr, card.sparColor);
  stageSpr.setVisible(card.stage > 0);
  ui.get<Label>("stageBTF").setText(card.stage ? std::to_string(card.stage) : "");
  const bool dead = health && health->hp <= 0;
  ui.get<Node>("healthNod").setVisible(health && !dead);
  if (health && health->hpLimit > 0) ui.get<Bar>("healthBar").setPercent(float(health->hp / health->hpLimit * 100));
  for (int i = 1; health && i <= 5; ++i)
    ui.get<Sprite>(fmt::format("rage{}Spr", i)).setFrame(i <= health->rage ? "anger_h.png" : "anger_n.png");
  cardSpr.setGrey(dead);
  ui.get<Node>("deadNod").setVisible(dead);
}

std::shared_ptr<HeroFigure> HeroFigure::on(Node& place, const CardView& card, const std::optional<HealthView>& health) {
  auto figure = makePiece<HeroFigure>();
  figure->show(card, health);
  figure->node().setAnchor(anchor::centre);
  figure->node().setPosition(place.width() / 2, place.height() / 2);
  figure->node().setScale(place.height() / figure->node().height());
  place.addChild(figure->node().shared());
  return figure;
}

namespace {
const RegisterPiece<HeroFigure> registered;
}
