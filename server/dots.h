// Red dots by name: setRedDot(player, guide_pb::mail, true). The names are those of GuideRedModule in guide.pb.h.
#pragma once
#include "guide.pb.h"
#include "player.h"
#include "zhenrong_fwd.h"

namespace practice {

namespace guide_pb = netmessage::guide_pb;
void setRedDot(Player& player, guide_pb::GuideRedModule module, bool on);
struct HeroDots {
  bool canRise = false, hasTalentToChoose = false, isHungry = false;
};
void setRedDots(Player& player, const OneCardItem& card, const HeroDots& dots);

}  // namespace practice
