// Where the parts of one cast play: a layer of its own above the cards, in design units (the screen is 640 wide).
// Its nodes, timers and sheets end with it.
#pragma once
#include "battle_api.h"
#include "effect_look.h"

class CastLayer : public Owner {
 public:
  explicit CastLayer(Battlefield& field);
  ~CastLayer() override { close(); }
  void close();  // silently: nothing calls back afterwards

  Battlefield& field() const { return field_; }
  Node& node() const { return *node_; }
  Size size() const { return node_->size(); }
  float unit() const { return node_->scale(); }  // screen units in one of its own
  Point at(BattleCard& card) const { return card.node().position() * (1 / unit()); }
  Point place(int slot) const { return field_.getCardPosition(slot) * (1 / unit()); }

  void sheet(const std::string& path);                   // loaded as long as this plays
  const EffectLook& look(int id);                        // with its sheets
  void sound(int id) const;                              // of the table of skill sounds
  std::shared_ptr<Node> darkness(float unit = 1) const;  // over what shall step back

  // An effect on a card, played once. The light around an attacker is turned over for the enemy's side.
  enum Turn { upright, mirrored, turned };
  std::shared_ptr<Node> light(int id, BattleCard& card, Turn turn, std::function<void()> over = {});
  void light(int id, Point place);

  // Later ones lie above earlier ones; numbers and intros above all of them.
  enum Depth { effects, numbers, intro };

 private:
  void play(const EffectLook& effect, const std::shared_ptr<Node>& node, std::function<void()> over);
  Battlefield& field_;
  std::shared_ptr<Node> node_;
  std::vector<std::shared_ptr<Node>> behind_;  // what stands among the cards
  std::map<int, EffectLook> looks_;
  std::vector<std::string> sheets_;
};
