// Gear is put on and taken off, bound and unbound, sold, and made from its fragments.
#include "account.pb.h"
#include "answers.h"
#include "dots.h"
#include "gear_types.h"
#include "goods.h"
#include "item.pb.h"
#include "lists.h"
#include "strength.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

constexpr int kBinding = 4, kUnbinder = 10300007, kPriceOfUnbinder = 50;
enum Shape { gone = 3, fresh = 4 };  // a hero in another dress is another card

// Which type of gear belongs in a place. The first places are for as many weapons as the hero can hold; one who holds
// none wears armour there.
int64_t typeAt(Player& player, const OneCardItem& card, int place) {
  if (place < 1 || place > 10) return 0;
  if (place > 4) return place;
  const auto weapons = player.world.tables.row("cardInfo", card.cardid()).num("equipNum");
  if (place <= weapons) return kWeapon;
  return weapons == 0 && place < kAccessory ? place + 1 : place;
}

// The hero changes his dress: the client sees one card go and another take its place.
void dress(Player& player, OneCardItem& card, int64_t form) {
  const auto row = player.world.tables.row("cardInfo", form);
  if (!row || card.cardid() == form) return;
  CardBagFlushMessage push;
  push.set_mod(gone);
  *push.mutable_cards() = card;
  player.push(push);
  card.set_cardid(int(form));
  card.set_cardname(row.text("cardName"));
  card.set_skillid(row.num("skillID"));
  measure(player, card);
  push.set_mod(fresh);
  *push.mutable_cards() = card;
  player.push(push);
}

void takeOff(Player& player, EquipItem& piece) {
  auto* card = find(player.of<CardBagQueryResultMessage>().mutable_cards(), &OneCardItem::carduid, piece.onwhichcard());
  piece.clear_onwhichcard();
  piece.clear_pos();
  changed(player, piece);
  if (!card) return;
  if (typeOf(player, piece) == kFashion)
    dress(player, *card, player.world.tables.row("equipShizhuangConfig", piece.equipid()).num("cardId"));
  changed(player, *card);
}

EquipPutOnResultMessage putOn(const EquipPutOnRequestMessage& asked, Player& player) {
  auto& card = hero(player, asked.carduid());
  auto& piece = gear(player, asked.equipuid());
  const auto row = rowOf(player, piece);
  const auto type = row.num("type");
  const auto refuse = [&](const char* why) {
    throw Refused{why, [uid = piece.equipuid()](Player& player) {
                    changed(player, gear(player, uid));  // the client has already put it on
                  }};
  };
  const auto look = player.world.tables.row("equipShizhuangConfig", piece.equipid());
  if (!type || typeAt(player, card, asked.topos()) != type) refuse("这里不能穿这件装备");
  if (!piece.bindcarduid().empty() && piece.bindcarduid() != card.carduid()) refuse("这件装备已经和别的英雄绑定");
  if (type == kWings && player.world.tables.row("cardInfo", card.cardid()).num("beishiID") != piece.equipid())
    refuse("这不是这位英雄的背饰");
  if (type == kFashion && look.num("cardId") != card.cardid() && look.num("relatedCardId") != card.cardid())
    refuse("这件时装不合身");
  if (!piece.onwhichcard().empty()) refuse("这件装备已经穿在身上");
  for (auto& other : *player.of<EquipBagQueryResultMessage>().mutable_equips())
    if (other.onwhichcard() == card.carduid() && other.pos() == asked.topos()) takeOff(player, other);

  piece.set_onwhichcard(card.carduid());
  piece.set_pos(asked.topos());
  if (row.num("colorID") >= kBinding || type == kCrystal) piece.set_bindcarduid(card.carduid());
  if (type == kFashion) dress(player, card, look.num("relatedCardId"));
  changed(player, piece);
  return {};
}

EquipPutOffResultMessage putOff(const EquipPutOffRequestMessage& asked, Player& player) {
  auto& piece = gear(player, asked.equipuid());
  EquipPutOffResultMessage result;
  result.set_equipuid(piece.equipuid());
  result.set_state(!piece.onwhichcard().empty() && piece.onwhichcard() == asked.carduid() ? 0 : 1);
  if (result.state() == 0) takeOff(player, piece);
  return result;
}

EquipDismissBindResultMessage unbind(const EquipDismissBindRequestMessage& asked, Player& player) {
  auto& piece = gear(player, asked.equipuid());
  if (piece.bindcarduid().empty()) throw Refused{"这件装备没有绑定"};
  pay(player, kUnbinder);
  piece.clear_bindcarduid();
  changed(player, piece);
  return {};
}

ItemBuyJiebanglingResultMessage buyUnbinder(const ItemBuyJiebanglingRequestMessage&, Player& player) {
  pay(player, coin::diamond, kPriceOfUnbinder);
  grant(player, kUnbinder);
  return {};
}

// What a piece sells for: its worth, and most of what was spent on strengthening it, in tenths of a coin.
int64_t priceOf(Player& player, const EquipItem& piece) {
  int64_t spent = 0;
  const Row steps = player.world.tables["equipLevelUpConfig"];
  for (int level = 1; level < piece.level() && steps[level]; ++level) spent += steps[level].num("needCoin");
  return 10 * rowOf(player, piece).num("basePrice") + 7 * spent;
}

EquipSellResultMessage sell(const EquipSellRequestMessage& asked, Player& player) {
  const std::set<std::string> uids(asked.equips().begin(), asked.equips().end());
  int64_t price = 0;
  for (auto& uid : uids) {
    auto& piece = gear(player, uid);
    const auto row = rowOf(player, piece);
    const auto type = row.num("type");
    const bool kept =
        type == kWings || type == kCrystal || type == kGem || row.num("colorID") >= kBinding || !row.num("basePrice");
    if (kept || !piece.onwhichcard().empty()) throw Refused{"这件装备不能出售"};
    price += priceOf(player, piece);
  }
  for (auto& uid : uids) remove(player, gear(player, uid));
  grant(player, coin::gold, price / 10);
  return {};
}

EquipSuipianSellResultMessage sellFragments(const EquipSuipianSellRequestMessage& asked, Player& player) {
  for (int id : std::set<int>(asked.equipsuipian().begin(), asked.equipsuipian().end())) {
    const int64_t count = kindOf(id) == thing::gearFragment ? owned(player, id) : 0;
    pay(player, id, count);
    grant(player, coin::gold, count * player.world.tables.row("equipSuipianConfig", id).num("sellPrice"));
  }
  return {};
}

const Dot enough{guide_pb::beibao_suipian, [](Player& player) {
                   return std::ranges::any_of(
                       player.of<EquipSuipianBagQueryResultMessage>().suipians(), [&](auto& heap) {
                         const auto row = player.world.tables.row("equipSuipianConfig", heap.equipsuipianid());
                         return row && heap.number() >= row.num("needBuildNum");
                       });
                 }};

EquipSuipianComposeResultMessage compose(const EquipSuipianComposeRequestMessage& asked, Player& player) {
  const auto row = player.world.tables.row("equipSuipianConfig", asked.equipsuipian());
  if (!row) throw Refused{"没有这种碎片"};
  pay(player, asked.equipsuipian(), row.num("needBuildNum"));
  grant(player, counterpart(asked.equipsuipian(), thing::gear));
  return {};
}

EquipONQueryResultMessage wornBy(const EquipONQueryRequestMessage& asked, Player& player) {
  EquipONQueryResultMessage result;
  result.set_carduid(asked.carduid());
  for (auto& piece : player.of<EquipBagQueryResultMessage>().equips())
    if (!asked.carduid().empty() && piece.onwhichcard() == asked.carduid()) *result.add_equip() = piece;
  return result;
}

const Answers registered{wornBy, putOn, putOff, unbind, buyUnbinder, sell, sellFragments, compose};

}  // namespace
}  // namespace practice
