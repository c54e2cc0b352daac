#include "fight.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

CardInFightItem fighter(const OneCardItem& card, int slot) {
  CardInFightItem fighter;
  fighter.set_cardid(card.cardid());
  fighter.set_cardname(card.cardname());
  fighter.set_pos(slot);
  fighter.set_hp(card.fightdatainfo().hplimit());
  fighter.set_hplimit(card.fightdatainfo().hplimit());
  fighter.set_nuqi(card.fightdatainfo().anger());
  fighter.set_nuqilimit(card.fightdatainfo().angerlimit());
  fighter.set_skillid(card.skillid());
  fighter.set_cardlevel(card.cardlevel());
  fighter.set_cardcolor(card.colorid());
  fighter.set_stage(card.stage());
  return fighter;
}

}  // namespace

// The enemy yields at the sight of the crew: no round is fought yet.
FightRecordResult makeFight(Player& player, int lineup) {
  FightRecordResult record;
  auto& cards = player.of<CardBagQueryResultMessage>().cards();
  for (auto& card : cards) {
    int slot = lineup <= card.cardpos_size() ? card.cardpos(lineup - 1) : 0;
    if (slot) *record.add_selfcardinfo() = fighter(card, slot);
  }
  if (!cards.empty()) {
    if (record.selfcardinfo().empty()) *record.add_selfcardinfo() = fighter(cards[0], 1);
    *record.add_othercardinfo() = fighter(cards[0], -1);
  }
  record.set_winpos(1);
  return record;
}

}  // namespace practice
