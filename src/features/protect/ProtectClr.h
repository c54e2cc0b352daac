// Protecting the princess: what the server last said of the siege, and the ways into its fights.
#pragma once
#include "clr.h"
#include "keys.h"
#include "protect_fwd.h"

struct HeroState;
struct Mercenary;

class ProtectClr : public Clr {
 public:
  ProtectClr();

 private:
  void meet(const ProtectCheckEnemyResultMessage& enemy);
  void fight(int wave);  // by way of the line-up
  std::vector<HeroState> crew() const;
  std::shared_ptr<ProtectQueryResultMessage> siege_;
  std::shared_ptr<Mercenary> hired_;
};

// The road's page, as the popups see it.
struct ProtectPrincessPanel {
  static constexpr auto key = kCCB_ProtectPrincessPanel;
  virtual void playAnimation() = 0;  // a chest is open: the next wave comes nearer
  virtual void shouWinAnim() = 0;    // all of them are beaten

 protected:
  ~ProtectPrincessPanel() = default;
};
