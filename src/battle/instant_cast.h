// A cast without a picture: its outcome is there at once. For fights that nobody watches, and for casts that don't end.
#pragma once
#include "battle_api.h"

class InstantCast final : public SkillPlayer {
 public:
  explicit InstantCast(CastArgs args) : args_(std::move(args)) {}
  void run(std::function<void()> onOver) override {
    writeStates(args_, true);
    onOver();
  }
  void abort() override {}

 private:
  CastArgs args_;
};
