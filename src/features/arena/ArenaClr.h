// The arena: the ways into a challenge, and the answers that lead back from one.
#pragma once
#include "clr.h"
#include "keys.h"

class ArenaClr : public Clr {
 public:
  ArenaClr();
  void challenge(const std::string& playerUID);  // by way of the line-up
};

// The arena's page, as the line-up card of a captain sees it.
struct ArenaPage {
  static constexpr auto key = kCCB_PvpItem;
  virtual int rank() const = 0;                                 // the player's own
  virtual bool offers(const std::string& playerUID) const = 0;  // to fight him now
  virtual void fight(const std::string& playerUID) = 0;

 protected:
  ~ArenaPage() = default;
};

class Sprite;
std::string arenaBadge(int rank);               // its picture; "" when no badge belongs to the rank
void showArenaBadge(Sprite& sprite, int rank);  // stays as it is when no badge belongs to the rank
