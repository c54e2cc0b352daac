// Red dots by name: setRedDot(player, guide_pb::mail, true). The names are those of GuideRedModule in guide.pb.h.
#pragma once
#include "guide.pb.h"
#include "player.h"

namespace practice {

namespace guide_pb = netmessage::guide_pb;
void setRedDot(Player& player, guide_pb::GuideRedModule module, bool on);
void setRedDots(Player& player, const OneCardItem& card, bool canRise, bool hasTalentToChoose);   // of a hero

}  // namespace practice
