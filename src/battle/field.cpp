#include "field.h"

#include "action.h"
#include "picture_reader.h"
#include "slots.h"

namespace {
constexpr double kWalkIn = 2;
constexpr int kMapDepth = 1;  // in the scene, below all screens
}  // namespace

Field::Field(const FightSetup& setup) : setup_(setup), map_(std::make_shared<BattleMap>()) {
  map_->name = "battleMap";
  director().scene()->addChild(map_, kMapDepth);
}

Field::~Field() { close(); }

void Field::close() {
  for (auto& card : cards_) card->retire();  // what waits for them may hold them
  map_->removeFromParent();
}

void Field::expect(const FightRecord& record) {
  map_->addChild(reader_ = std::make_shared<PictureReader>(record, setup_));
}

bool Field::isReading() { return reader_->isBusy(); }

void Field::showGround() {
  reader_->setVisible(false);
  map_->setResId(setup_.ground, setup_.mapStage);
}

Point Field::getCardPosition(int slot) const { return slots::positionOf(slot); }

Card* Field::cardAt(int slot) const {
  auto at = std::find_if(cards_.rbegin(), cards_.rend(),
                         [slot](auto& card) { return card->slot() == slot && !card->dead(); });
  return at == cards_.rend() ? nullptr : at->get();
}

void Field::recoverCardLayer(BattleCard& card) { card.node().setZ(slots::depthOf(card.slot())); }

void Field::setGameSpeed(int choice) {
  speed_ = choice;
  hurry(hurried_);
}

void Field::hurry(bool on) {
  constexpr double kSlowest = 1.5, kFastest = 3;
  hurried_ = on;
  director().setTimeScale(std::clamp(speed_ * (on ? 1.5 : 1), kSlowest, kFastest));
}

void Field::place(const FightRecord& record) {
  for (auto& card : cards_)
    if (!card->dead()) card->retire();
  for (auto* side : {&record.own, &record.enemy})
    for (auto& card : *side) add(card);
}

void Field::add(FightCard info) {
  info.color = std::clamp(setup_.colourOf(info), 1, 7);
  auto card = std::make_shared<Card>(info, int(cards_.size()) + 1, setup_.isBig(info));
  const Point above{0, card->own() ? 0 : slots::moveDistance()};
  card->node().setPosition(getCardPosition(card->slot()) + above);
  card->died = [this, card = card.get()] {
    if (died) died(*card);
  };
  layerChara().addChild(card->node().shared(), slots::depthOf(card->slot()));
  cards_.push_back(std::move(card));
}

void Field::walkIn(std::function<void()> done) {
  for (auto& card : cards_) {
    if (card->dead()) continue;
    card->removeBuff(0);
    if (card->own()) {
      card->walk();
    } else {
      card->playStudioAction(kCardActionType_GoBack, {}, true);
      card->node().run(act::moveTo(kWalkIn, getCardPosition(card->slot())));
    }
  }
  map_->mapYMoveBy(kWalkIn, slots::moveDistance(), [this, done = std::move(done)] {
    for (auto& card : cards_)
      if (card->own() && !card->dead()) card->stop();
    done();
  });
}

void Field::stop() {
  map_->mapStopMove();
  for (auto& card : cards_)
    if (!card->dead()) card->stop();
}

void Field::defeatEnemies() {
  for (auto& card : cards_)
    if (!card->dead()) card->own() ? card->removeBuff(0) : card->die(true);
}
