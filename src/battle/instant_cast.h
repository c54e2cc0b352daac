// A cast without a picture: its outcome is there at once. For fights that nobody watches, and for casts that don't end.
#pragma once
#include "battle_api.h"

class InstantCast final : public SkillPlayer {
 public:
  explicit InstantCast(CastArgs args) : args_(std::move(args)) {}
  void run(std::function<void()> onOver) override {
    if (args_.attacker) write(*args_.attacker, args_.after);
    for (size_t i = 0; i < args_.targets.size(); ++i)
      if (args_.targets[i] != args_.attacker) write(*args_.targets[i], args_.targetAfter[i]);
    onOver();
  }
  void abort() override {}

 private:
  static void write(BattleCard& card, const CardState& state) {
    card.setNQ(state.nuqi);
    card.setHP(state.hp);
    card.setMaxHP(state.maxHP);
  }
  CastArgs args_;
};
