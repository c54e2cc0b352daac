// One hero or monster on the field: its picture in a frame, hit points, rage, states, its movements and its death. It
// decides nothing: all numbers come from the record.
#pragma once
#include "battle_api.h"
#include "skeleton.h"

void showRace(Skeleton& figure, int raceID);  // its badge, on a card's frame

class Card final : public BattleCard, public std::enable_shared_from_this<Card> {
 public:
  Card(FightCard info, int uid, bool big);  // info.color: of its frame
  ~Card() override;

  Node& node() override { return *node_; }
  int slot() const override { return info_.pos; }
  const FightCard& info() const override { return info_; }
  bool dead() const override { return dead_; }

  void playStudioAction(int kind, std::function<void()> done = {}, bool keep = false) override;
  bool isOver() const override { return over_; }
  void setRage(int rage) override;
  void setHP(int hp) override;
  void setMaxHP(int hp) override;
  void loseHP(int amount) override;
  void loseRage(int amount) override;
  bool addBuff(int buff) override;
  void removeBuff(int buff) override;
  void setCardPeoVisible(bool on) override;
  void setBloodVisible(bool on) override;
  std::shared_ptr<void> hold() override { return shared_from_this(); }

  CardState state() const { return {rage_, hp_, maxHP_}; }
  void walk();
  void stop();
  void die(bool force = false);  // a card with two lives may get up again, unless forced
  void retire();                 // its place is taken by the next record's card
  std::function<void()> died;

 private:
  void dress();
  void ended(int kind);
  void showHP();
  bool has(int buff) const;
  void resumeGoldFrame();
  void showEffect(int id);
  void undo(int buff);

  FightCard info_;
  const int uid_;
  const float normalScale_;
  std::shared_ptr<Node> node_;
  std::shared_ptr<Skeleton> body_;
  Node &blood_, &effects_;
  Bar* bar_ = nullptr;
  Bar* lost_ = nullptr;  // shows for a moment what the last blow took
  int hp_ = 0, maxHP_ = 0, rage_ = 0, maxRage_ = 0, lives_;
  bool dead_ = false;
  bool down_ = false;  // it has lost a life and may get up again
  bool falling_ = false;
  bool over_ = true, bloodVisible_ = true;
  int playing_ = 0;                             // counts the movements
  std::vector<std::function<void()>> waiting_;  // for a movement's end, also for those that it replaced
  std::vector<int> buffs_;
};
