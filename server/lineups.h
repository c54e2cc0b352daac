// Whom others see on lists and in line-ups: another captain, or the player himself for nullptr.
//   showWho(player, captain, *result.add_items());
//   showCrew(player, captain, result.mutable_cards());
#pragma once
#include "account.pb.h"
#include "captains.h"
#include "lineup_types.h"
#include "zhenrong.pb.h"

namespace practice {

template <class Entry> void showWho(Player& player, const Captain* captain, Entry& to) {
  const auto& role = player.role();
  to.set_playeruid(captain ? captain->uid : role.playeruid());
  to.set_playername(captain ? captain->name : role.playername());
  to.set_playerlevel(captain ? captain->level : role.level());
  to.set_headid(captain ? captain->headCardID : role.headcardid());
}

// Where a hero stands in one of the player's line-ups (lineup_types.h); 0: nowhere.
inline int slotIn(const OneCardItem& card, int lineup) {
  return lineup <= card.cardpos_size() ? card.cardpos(lineup - 1) : 0;
}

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
    if (const int slot = slotIn(card, kCardPos_FB_GJ))
      showCard(*to->Add(), {.cardID = card.cardid(),
                            .slot = slot,
                            .level = card.cardlevel(),
                            .quality = card.colorid(),
                            .stage = card.stage()});
}

}  // namespace practice
