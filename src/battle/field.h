// The place of a fight: its ground, the cards on it, and how fast time runs there.
#pragma once
#include "battle_map.h"
#include "card.h"
#include "fight_setup.h"

class PictureReader;

class Field final : public Battlefield {
 public:
  explicit Field(const FightSetup& setup);  // an empty ground in the running scene
  ~Field() override;
  void close();                            // out of sight; an ending cast may still hold its cards
  void expect(const FightRecord& record);  // reads the pictures that it needs while the loading screen is up
  bool isReading();                        // is still at it
  void showGround();                       // its sheet is loaded now

  Node& layerTop() override { return map_->layerTop; }
  Node& layerChara() override { return map_->layerChara; }
  Point getCardPosition(int slot) const override;
  Card* cardAt(int slot) const override;
  void moveCardToTopLayer(BattleCard& card, int z) override { card.node().setZ(z); }
  void recoverCardLayer(BattleCard& card) override;
  void shake() override { map_->shake(); }
  void hurry(bool on) override;
  void setGameSpeed(int choice);  // 1 to 3

  // The cards of a record take the places of the last one's. Enemies stand above theirs, ready to come down.
  void place(const FightRecord& record);
  void walkIn(std::function<void()> done);
  void stop();  // whatever moves
  void defeatEnemies();
  const std::vector<std::shared_ptr<Card>>& cards() const { return cards_; }
  std::function<void(Card&)> died;

 private:
  void add(FightCard card);
  const FightSetup& setup_;
  std::shared_ptr<BattleMap> map_;
  std::shared_ptr<PictureReader> reader_;
  std::vector<std::shared_ptr<Card>> cards_;  // of all records: a cast that ends may still hold an old one
  int speed_ = 1;
  bool hurried_ = false;
};
