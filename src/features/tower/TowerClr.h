// The mine of the magic dragon: what its page and popups show, and the ways into its two kinds of fight.
#pragma once
#include "clr.h"
#include "tower_fwd.h"

class TowerClr : public Clr {
 public:
  TowerClr();

  // The server's last answer; nullptr before the first one. A purchase or a blessing changes it at once.
  std::shared_ptr<const TowerQueryResultMessage> tower() const { return tower_; }
  std::shared_ptr<const BossQueryResultMessage> bosses() const { return bosses_; }
  void take(std::shared_ptr<TowerQueryResultMessage> tower) { tower_ = std::move(tower); }

  void climb(int layer, int difficulty);  // by way of the line-up
  void fightBoss(int boss);
  void bless(int attribute, int stars);  // what it costs

 private:
  std::shared_ptr<TowerQueryResultMessage> tower_;
  std::shared_ptr<BossQueryResultMessage> bosses_;
};

void showSweep(const TowerSweepResultMessage& swept);
