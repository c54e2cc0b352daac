// Two cards strike each other in turn on a darkened field, faster than usual. Each strike is a small cast of its own.
#pragma once
#include "cast.h"

class DuelCast final : public SkillPlayer {
 public:
  static bool possible(const CastArgs& args);  // the record names the blows, and there is somebody to fight
  DuelCast(Battlefield& field, CastArgs args, const CastFamily& strikes);
  ~DuelCast() override { darkness_->removeFromParent(); }
  void run(std::function<void()> onOver) override;
  void abort() override;

 private:
  struct Strike {
    BattleCard *from, *to;
    Row row;
    int value;
  };
  void next();
  void finish();

  CastLayer layer_;
  const CastArgs args_;
  const CastFamily& strikes_;
  std::vector<Strike> order_;
  std::vector<std::unique_ptr<Cast>> played_;
  std::shared_ptr<Node> darkness_;
  bool over_ = false;
  std::function<void()> onOver_;
};
