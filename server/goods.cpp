#include "goods.h"
#include "account.pb.h"
#include "equip.pb.h"
#include "item.pb.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

constexpr int kLineups = 19;                  // a card knows its place in each of them
enum BagPush { added = 0, replaced = 2 };

// What currencies are called in the role's record.
const std::map<int, const char*> kCurrencies{
    {10410001, "diamond"},    {10410002, "coin"},        {10410003, "exp"},       {10410004, "shengwang"},
    {10410005, "protectCoin"}, {10410006, "tili"},       {10410007, "gonghuiCoin"}, {10410008, "guozhanCoin"},
    {10410010, "towerCoin"},  {10410011, "prayCoin"},
};

// Raises the level as often as the experience allows: the table holds each level's threshold, the role what it has beyond.
void useExperience(Player& player) {
  auto& role = player.role();
  auto& tables = player.world.tables;
  int level = role.level();
  while (auto next = tables.row("playerLevelUp", level + 1)) {
    int64_t needed = next.num("exp") - tables.row("playerLevelUp", level).num("exp");
    if (needed <= 0 || role.exp() < needed) break;
    role.set_exp(int(role.exp() - needed));
    ++level;
  }
  if (level > role.level()) setLevel(player, level);
}

void grantCurrency(Player& player, int id, int64_t count) {
  auto found = kCurrencies.find(id);
  if (found == kCurrencies.end()) return;
  auto& role = player.role();
  auto* reflection = role.GetReflection();
  auto* field = role.GetDescriptor()->FindFieldByName(found->second);
  if (field->cpp_type() == field->CPPTYPE_INT64) {
    reflection->SetInt64(&role, field, reflection->GetInt64(role, field) + count);
  } else {
    reflection->SetInt32(&role, field, int32_t(reflection->GetInt32(role, field) + count));
  }
  if (field->name() == "exp") useExperience(player);
}

// Fragments and items lie in one heap per kind.
template <class Push, class Heap>
void pile(Player& player, google::protobuf::RepeatedPtrField<Heap>& heaps, Heap* (Push::*field)(), auto same, auto fill) {
  auto heap = std::find_if(heaps.begin(), heaps.end(), same);
  Push push;
  push.set_mod(heap == heaps.end() ? added : replaced);
  auto& changed = heap == heaps.end() ? *heaps.Add() : *heap;
  fill(changed);
  *(push.*field)() = changed;
  player.push(push);
}

}  // namespace

// The client foretells a rise by the same rule.
Strength strengthOf(Tables& tables, int cardID, int level, int colour, int stage) {
  const auto card = tables.row("cardInfo", cardID);
  const auto type = tables.row("cardInitRatio", card.num("typeID"));
  const double grace = tables.row("cardGraceInfo", 10 * colour + card.num("growType")).real("graceValue") +
                       tables.row("cardStageUpConfig", stage).real("graceAddValue");
  const double growth = 0.2 + level / 100.0, tough = card.real("ratio");
  const double hp = ((1 + 3 * tough) * 600 * growth - 70) * type.real("hp") * grace * card.real("xueliangRate");
  const double attack = (1 - 4 * tough) * 100 * growth * type.real("attack") * grace * card.real("gongjiRate");
  return {int(std::clamp(hp, 1.0, 1e6)), int(std::clamp(attack, 1.0, 1e6))};
}

netmessage::zhenrong_pb::OneCardItem makeCard(Player& player, int cardID, int colour, int level) {
  auto row = player.world.tables.row("cardInfo", cardID);
  OneCardItem card;
  card.set_carduid(player.newUid());
  card.set_cardid(cardID);
  card.set_cardname(row.text("cardName"));
  card.set_cardlevel(level);
  card.set_colorid(colour ? colour : std::max(1, int(row.num("colorID"))));
  card.set_raceid(int(row.num("raceID")));
  card.set_skillid(int(row.num("skillID")));
  for (int i = 0; i < kLineups; ++i) card.add_cardpos(0);
  auto& fight = *card.mutable_fightdatainfo();
  const auto strength = strengthOf(player.world.tables, cardID, level, card.colorid());
  fight.set_hplimit(strength.hp);
  fight.set_gongjili(strength.attack);
  fight.set_fangyu(int(row.num("fangyu")));
  fight.set_speed(int(row.num("speed")));
  fight.set_angerlimit(100);
  card.set_cleanhp(fight.hplimit());
  card.set_cleangongji(fight.gongjili());
  card.set_zhandouli(fight.hplimit() / 10 + fight.gongjili() + fight.fangyu());
  return card;
}

void grant(Player& player, int id, int64_t count, int colour) {
  switch (id / 100000) {
    case 100:
      for (; count > 0; --count) {
        CardBagFlushMessage push;
        push.set_mod(added);
        *push.mutable_cards() = *player.of<CardBagQueryResultMessage>().add_cards() = makeCard(player, id, colour);
        player.push(push);
      }
      break;
    case 101:
      for (; count > 0; --count) {
        EquipBagFlushMessage push;
        push.set_mod(added);
        auto& piece = *push.mutable_equip();
        piece.set_equipuid(player.newUid());
        piece.set_equipid(id);
        piece.set_level(1);
        piece.set_color(colour ? colour : int(player.world.tables.row("equipConfig", id).num("colorID")));
        *player.of<EquipBagQueryResultMessage>().add_equips() = piece;
        player.push(push);
      }
      break;
    case 103:
      pile(player, *player.of<ItemBagQueryResultMessage>().mutable_items(), &ItemBagFlushMessage::mutable_item,
           [&](auto& item) { return item.itemid() == id; },
           [&](auto& item) {
             if (item.itemuid().empty()) item.set_itemuid(player.newUid());
             item.set_itemid(id);
             item.set_itemnum(int(item.itemnum() + count));
           });
      break;
    case 104: grantCurrency(player, id, count); break;
    case 105:
      pile(player, *player.of<CardSuipianBagQueryResultMessage>().mutable_cardsuipian(),
           &CardSuipianFlushMessage::mutable_cardsuipian, [&](auto& heap) { return heap.cardsuipianid() == id; },
           [&](auto& heap) {
             heap.set_cardsuipianid(id);
             heap.set_number(int(heap.number() + count));
           });
      break;
    case 106:
      pile(player, *player.of<EquipSuipianBagQueryResultMessage>().mutable_suipians(),
           &EquipSuipianBagFlushResultMessage::mutable_equipsuipian, [&](auto& heap) { return heap.equipsuipianid() == id; },
           [&](auto& heap) {
             heap.set_equipsuipianid(id);
             heap.set_number(int(heap.number() + count));
           });
      break;
  }
}

void payDiamonds(Player& player, int64_t price) {
  if (player.role().diamond() < price) throw Refused{"钻石不足"};
  player.role().set_diamond(int(player.role().diamond() - price));
}

void setLevel(Player& player, int level) {
  auto& role = player.role();
  PlayerLevelUpResultMessage rise;
  rise.set_oldlevel(role.level());
  rise.set_nowlevel(level);
  rise.set_oldtili(role.tili());
  role.set_level(level);
  if (int limit = int(player.world.tables.row("sysTiliLimit", level).num("tiliLimit"))) role.set_tili_full(limit);
  role.set_tili(std::max(role.tili(), role.tili_full()));
  rise.set_nowtili(role.tili());
  if (rise.nowlevel() > rise.oldlevel()) player.push(rise);
}

void refillPurchases(Player& player) {
  auto& role = player.role();
  auto limits = player.world.tables.row("buyTiliCoinLimit", role.vip());
  if (!limits) return;
  role.set_remainbuytilicount(int(limits.num("buyTiliLimit")));
  role.set_remainbuycoincount(int(limits.num("buyCoinLimit")));
  role.set_remainbuyfoodcount(int(limits.num("buyFoodLimit")));
}

void startDay(Player& player) {
  auto today = std::time(nullptr) / 86400;
  if (!player.exists() || std::exchange(player.number("day"), today) == today) return;
  refillPurchases(player);
  player.role().set_tili(std::max(player.role().tili(), player.role().tili_full()));
}

}  // namespace practice
