// Whom others see in a line-up: showCrew(player, captain, result.mutable_cards()), or nullptr for the player's own.
#pragma once
#include "captains.h"
#include "zhenrong.pb.h"

namespace practice {

template <class Card> void showCard(Card& to, const Stranger& who) {
  to.set_cardid(who.cardID);
  to.set_cardpos(who.slot);
  to.set_cardlevel(who.level);
  to.set_cardcolor(who.quality);
  to.set_cardstage(who.stage);
}
template <class Card>
void showCrew(Player& player, const Captain* captain, google::protobuf::RepeatedPtrField<Card>* to) {
  if (captain) {
    for (auto& who : captain->crew) showCard(*to->Add(), who);
    return;
  }
  for (auto& card : player.of<CardBagQueryResultMessage>().cards())
    if (const int slot = card.cardpos_size() ? card.cardpos(0) : 0)
      showCard(*to->Add(), {.cardID = card.cardid(),
                            .slot = slot,
                            .level = card.cardlevel(),
                            .quality = card.colorid(),
                            .stage = card.stage()});
}

}  // namespace practice
