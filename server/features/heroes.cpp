// A look at another captain's hero.
#include "account.pb.h"
#include "answers.h"
#include "captains.h"
#include "strength.h"
#include "world.h"

namespace practice {
namespace {

// One's own hero, as others see him.
Dressed ownHero(Player& player, int cardID) {
  for (auto& card : player.of<CardBagQueryResultMessage>().cards())
    if (card.cardid() == cardID) return {card, wornBy(player, card)};
  throw Refused{"没有这位英雄"};
}

Dressed heroOf(Player& player, const std::string& uid, int cardID) {
  if (uid == player.role().playeruid()) return ownHero(player, cardID);
  for (auto& who : captain(player, uid).crew)
    if (who.cardID == cardID) return dressed(player.world.tables, who);
  throw Refused{"没有这位英雄"};
}

CheckPlayerCardWithEquipResultMessage lookAt(const CheckPlayerCardWithEquipRequestMessage& asked, Player& player) {
  const auto hero = heroOf(player, asked.playeruid(), asked.cardid());
  CheckPlayerCardWithEquipResultMessage result;
  *result.mutable_card() = hero.card;
  for (auto& piece : hero.gear) {
    auto& worn = *result.add_equips();
    worn.set_equipid(piece.equipid());
    worn.set_equippos(piece.pos());
    worn.set_equiplevel(piece.level());
    worn.set_color(piece.color());
    worn.set_stoneid(piece.stoneid());
  }
  return result;
}

const Answers registered{lookAt};

}  // namespace
}  // namespace practice
