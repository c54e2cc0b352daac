// The bags as they are. Line-ups are saved whole: a card that the request doesn't name stands in none.
#include "account.pb.h"
#include "answers.h"
#include "equip.pb.h"
#include "goods.h"
#include "item.pb.h"
#include "strength.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

void saveLineup(const ZhenrongAdjustRequestMessage& asked, Player& player) {
  if (std::ranges::any_of(asked.cardpos(), [](int slot) { return slot < 1 || slot > 6; })) throw Refused{"没有这个位置"};
  for (auto& card : *player.of<CardBagQueryResultMessage>().mutable_cards()) {
    if (asked.type() < 0 || asked.type() >= card.cardpos_size()) throw Refused{"没有这个阵容"};
    auto at = std::find(asked.carduid().begin(), asked.carduid().end(), card.carduid()) - asked.carduid().begin();
    card.set_cardpos(asked.type(), at < asked.cardpos_size() ? asked.cardpos(int(at)) : 0);
  }
  player.role().set_zhanli(powerOf(player));
}

const Answers registered{
    saveLineup, asKept<CardBagQueryRequestMessage>, asKept<CardSuipianBagQueryRequestMessage>, asKept<EquipBagQueryRequestMessage>,
    asKept<EquipSuipianBagQueryRequestMessage>, asKept<ItemBagQueryRequestMessage>,
};

}  // namespace
}  // namespace practice
