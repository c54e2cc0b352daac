// A look at another captain's hero.
#include "account.pb.h"
#include "answers.h"
#include "captains.h"
#include "equip.pb.h"
#include "goods.h"
#include "strength.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

// One's own hero, as others see him.
CheckPlayerCardWithEquipResultMessage ownHero(Player& player, int cardID) {
  CheckPlayerCardWithEquipResultMessage result;
  const auto& cards = player.of<CardBagQueryResultMessage>().cards();
  const auto card = std::find_if(cards.begin(), cards.end(), [&](auto& one) { return one.cardid() == cardID; });
  if (card == cards.end()) throw Refused{"没有这位英雄"};
  *result.mutable_card() = *card;
  for (auto& piece : player.of<EquipBagQueryResultMessage>().equips()) {
    if (piece.onwhichcard() != card->carduid()) continue;
    auto& worn = *result.add_equips();
    worn.set_equipid(piece.equipid()), worn.set_equippos(piece.pos()), worn.set_equiplevel(piece.level());
    worn.set_color(piece.color()), worn.set_stoneid(piece.stoneid());
  }
  return result;
}

CheckPlayerCardWithEquipResultMessage lookAt(const CheckPlayerCardWithEquipRequestMessage& asked, Player& player) {
  if (asked.playeruid() == player.role().playeruid()) return ownHero(player, asked.cardid());
  const auto& crew = captain(player, asked.playeruid()).crew;
  const auto stranger = std::ranges::find(crew, asked.cardid(), &Stranger::cardID);
  if (stranger == crew.end()) throw Refused{"没有这位英雄"};
  CheckPlayerCardWithEquipResultMessage result;
  auto& card = *result.mutable_card() = makeCard(player, stranger->cardID, stranger->colour, stranger->level);
  card.set_stage(stranger->stage);
  measure(player, card);
  return result;
}

const Answers registered{lookAt};

}  // namespace
}  // namespace practice
