// Red dots by name: those of GuideRedModule in guide.pb.h.
//   setRedDot(player, guide_pb::rob_rizhi, true);   // of news, until they are read
#pragma once
#include "guide.pb.h"
#include "player.h"
#include "zhenrong_fwd.h"

namespace practice {

namespace guide_pb = netmessage::guide_pb;
void setRedDot(Player& player, guide_pb::GuideRedModule module, bool on);

// Lit as long as something waits, which is looked at after whatever happens. With several rules one is enough.
//   const Dot gifts{guide_pb::sevenday, [](Player& player) { return hasGifts(player); }};
struct Dot {
  Dot(guide_pb::GuideRedModule module, bool (*waits)(Player& player));
};
void refreshDots(Player& player);

// The same for each hero.
struct HeroDots {
  bool canRise = false, hasTalentToChoose = false, isHungry = false;
};
struct HeroDot {
  HeroDot(HeroDots (*waits)(Player& player, const OneCardItem& card));
};
void setRedDots(Player& player, const OneCardItem& card, const HeroDots& dots);

}  // namespace practice
