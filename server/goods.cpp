#include "goods.h"
#include "account.pb.h"
#include "days.h"
#include "deeds.h"
#include "equip.pb.h"
#include "guozhan2.pb.h"
#include "item.pb.h"
#include "letters.h"
#include "lineup_types.h"
#include "lists.h"
#include "strength.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

constexpr int kSecondsForStamina = 360;
constexpr int kPackagesInPackages = 8;
enum BagPush { added = 0, removed = 1, replaced = 2 };

// Currencies

// Where the role's record has each currency. Those that it doesn't have are numbers of the player.
const std::map<int, const char*> kCurrencies{
    {coin::diamond, "diamond"},      {coin::gold, "coin"},     {coin::experience, "exp"},    {coin::arena, "shengwang"},
    {coin::princess, "protectCoin"}, {coin::stamina, "tili"},  {coin::guild, "gonghuiCoin"}, {coin::war, "guozhanCoin"},
    {coin::tower, "towerCoin"},      {coin::pray, "prayCoin"},
};

// Raises the level as often as the experience allows: the table holds each level's threshold, the role what it has
// beyond.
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

int64_t balance(Player& player, int id) {
  auto found = kCurrencies.find(id);
  if (found == kCurrencies.end()) return player.number(fmt::format("money {}", id));
  auto& role = player.role();
  auto* field = role.GetDescriptor()->FindFieldByName(found->second);
  auto* get = role.GetReflection();
  return field->cpp_type() == field->CPPTYPE_INT64 ? get->GetInt64(role, field) : get->GetInt32(role, field);
}

void changeBalance(Player& player, int id, int64_t more) {
  const int64_t now = std::min(balance(player, id) + more, int64_t(1) << 53);
  auto found = kCurrencies.find(id);
  if (found == kCurrencies.end()) {
    player.number(fmt::format("money {}", id)) = now;
    if (id == coin::food) {  // grain is no part of the role's record
      FoodRefreshQueryResultMessage push;
      push.set_food(int(now));
      player.push(push);
    }
    return;
  }
  auto& role = player.role();
  auto* field = role.GetDescriptor()->FindFieldByName(found->second);
  auto* set = role.GetReflection();
  if (field->cpp_type() == field->CPPTYPE_INT64) set->SetInt64(&role, field, now);
  else set->SetInt32(&role, field, int32_t(std::min<int64_t>(now, INT_MAX)));
  if (id == coin::experience) useExperience(player);
}

// Things and fragments lie in heaps, one for each kind.

int idOf(const ItemInfo& heap) { return heap.itemid(); }
int idOf(const OneCardSuipianItem& heap) { return heap.cardsuipianid(); }
int idOf(const EquipSuipian& heap) { return heap.equipsuipianid(); }
int countOf(const ItemInfo& heap) { return heap.itemnum(); }
int countOf(const OneCardSuipianItem& heap) { return heap.number(); }
int countOf(const EquipSuipian& heap) { return heap.number(); }
void set(ItemInfo& heap, int id, int count) {
  heap.set_itemid(id);
  heap.set_itemnum(count);
}
void set(OneCardSuipianItem& heap, int id, int count) {
  heap.set_cardsuipianid(id);
  heap.set_number(count);
}
void set(EquipSuipian& heap, int id, int count) {
  heap.set_equipsuipianid(id);
  heap.set_number(count);
}
void into(ItemBagFlushMessage& push, const ItemInfo& heap) { *push.mutable_item() = heap; }
void into(CardSuipianFlushMessage& push, const OneCardSuipianItem& heap) { *push.mutable_cardsuipian() = heap; }
void into(EquipSuipianBagFlushResultMessage& push, const EquipSuipian& heap) { *push.mutable_equipsuipian() = heap; }

template <class Heap> Heap* heapOf(google::protobuf::RepeatedPtrField<Heap>* heaps, int id) {
  auto found = std::find_if(heaps->begin(), heaps->end(), [id](auto& heap) { return idOf(heap) == id; });
  return found == heaps->end() ? nullptr : &*found;
}

template <class Push, class Heap>
void change(Player& player, google::protobuf::RepeatedPtrField<Heap>* heaps, int id, int64_t more) {
  auto* heap = heapOf(heaps, id);
  Push push;
  push.set_mod(heap ? replaced : added);
  if (!heap) {
    heap = heaps->Add();
    if constexpr (requires { heap->set_itemuid(""); }) heap->set_itemuid(player.newUid());
  }
  set(*heap, id, int(std::clamp<int64_t>(countOf(*heap) + more, 0, INT_MAX)));
  if (!countOf(*heap)) push.set_mod(removed);
  into(push, *heap);
  player.push(push);
  if (!countOf(*heap)) erase(heaps, *heap);
}

auto* things(Player& player) { return player.of<ItemBagQueryResultMessage>().mutable_items(); }
auto* heroFragments(Player& player) { return player.of<CardSuipianBagQueryResultMessage>().mutable_cardsuipian(); }
auto* gearFragments(Player& player) { return player.of<EquipSuipianBagQueryResultMessage>().mutable_suipians(); }
auto* heroes(Player& player) { return player.of<CardBagQueryResultMessage>().mutable_cards(); }
auto* pieces(Player& player) { return player.of<EquipBagQueryResultMessage>().mutable_equips(); }

void changeHeap(Player& player, int id, int64_t more) {
  switch (kindOf(id)) {
    case thing::item: return change<ItemBagFlushMessage>(player, things(player), id, more);
    case thing::heroFragment: return change<CardSuipianFlushMessage>(player, heroFragments(player), id, more);
    case thing::gearFragment: return change<EquipSuipianBagFlushResultMessage>(player, gearFragments(player), id, more);
  }
}

// Heroes and gear

void push(Player& player, BagPush mod, const OneCardItem& card) {
  CardBagFlushMessage push;
  push.set_mod(mod);
  *push.mutable_cards() = card;
  player.push(push);
}

void push(Player& player, BagPush mod, const EquipItem& piece) {
  EquipBagFlushMessage push;
  push.set_mod(mod);
  *push.mutable_equip() = piece;
  player.push(push);
}

// A hero in another dress has the same fragments.
OneCardItem* sameHero(Player& player, int id) {
  const auto fragments = player.world.tables.row("cardInfo", id).num("suipianID");
  for (auto& card : *heroes(player))
    if (card.cardid() == id ||
        (fragments && player.world.tables.row("cardInfo", card.cardid()).num("suipianID") == fragments))
      return &card;
  return nullptr;
}

void grantHero(Player& player, const Award& award) {
  auto fresh = makeCard(player, award.id, award.quality);
  auto* known = sameHero(player, award.id);
  if (!known) {
    push(player, added, *heroes(player)->Add() = fresh);
    return;
  }
  if (known->colorid() < fresh.colorid()) {
    refine(player, *known, fresh.colorid());
    return changed(player, *known);
  }
  const auto worth = player.world.tables.row("cardSuipianFenjie", fresh.colorid()).num("decomposeNum");
  if (auto fragments = player.world.tables.row("cardInfo", award.id).num("suipianID"))
    changeHeap(player, fragments, std::max<int64_t>(1, worth));
}

void grantGear(Player& player, const Award& award) {
  auto& piece = *pieces(player)->Add();
  piece.set_equipuid(player.newUid());
  piece.set_equipid(award.id);
  piece.set_level(1);
  piece.set_color(award.quality ? award.quality : player.world.tables.row("equipConfig", award.id).num("colorID"));
  push(player, added, piece);
}

template <auto give> void oneByOne(Player& player, const Award& award) {
  for (int64_t left = std::min<int64_t>(award.count, 1000); left > 0; --left) give(player, award);
}
void grantHeap(Player& player, const Award& award) { changeHeap(player, award.id, award.count); }
void grantMoney(Player& player, const Award& award) { changeBalance(player, award.id, award.count); }

std::map<int, GoodsKind::Fn>& kinds() {
  static std::map<int, GoodsKind::Fn> all;
  return all;
}
const GoodsKind ofHeroes{thing::hero, oneByOne<grantHero>}, ofGear{thing::gear, oneByOne<grantGear>},
    ofThings{thing::item, grantHeap}, ofMoney{thing::money, grantMoney},
    ofHeroFragments{thing::heroFragment, grantHeap}, ofGearFragments{thing::gearFragment, grantHeap};

// At the highest level experience comes as gold, and so does the soup of a fight once there is a good stock. What was
// bought, promised or given comes as it is.
Award useful(Player& player, const Award& award, From from) {
  constexpr int kStock = 300, kForTheHungry = 5;  // what soup is used for
  auto& tables = player.world.tables;
  const int gold = tables.row("playerLevelUp", player.role().level()).num("coinPerExp");
  if (!gold) return award;
  const auto thing = tables.row("wupingConfig", award.id);
  const bool tooMuch = from == From::fight && thing.num("canUse") == kForTheHungry && owned(player, award.id) >= kStock;
  if (award.id != coin::experience && !tooMuch) return award;
  if (!player.number("told of the top")++)
    write(player,
          {"已经是最高级了", fmt::format("船长：\n你已经是最高级，战队经验装不下了。从今天起，每点经验换成{}枚金币。\n"
                                         "鱼汤满了{}碗，战斗里再得到的也换成金币；买来的和别人送的，照旧一碗不少。",
                                         gold, kStock)});
  return {coin::gold, award.count * (tooMuch ? thing.num("sellPrice") : gold)};
}

Award awardOf(const Row& row) { return {row.num("itemID"), std::max(1, row.num("itemNum")), row.num("itemColor")}; }

Awards grant(Player& player, const Award& given, From from, int depth) {
  const Award award = useful(player, given, from);
  if (award.count <= 0) return {};
  if (kindOf(award.id) == thing::package && depth < kPackagesInPackages) {
    const auto prizes = player.world.tables.row("fbDropLibao", award.id).rows("items");
    Awards got;
    for (int64_t left = prizes.empty() ? 0 : std::min<int64_t>(award.count, 1000); left > 0; --left) {
      const auto prize = prizes[size_t(player.roll(int(prizes.size())))].rows("item");
      for (auto& one : grant(player, awardOf(prize), from, depth + 1)) got.push_back(one);
    }
    return got;
  }
  auto kind = kinds().find(kindOf(award.id));
  if (kind == kinds().end()) throw std::invalid_argument(fmt::format("nobody knows how to give {}", award.id));
  kind->second(player, award);
  did(player, deed::gained, award.id, award.count);
  return {award};
}

std::vector<BeforeRefining::Fn>& beforeRefining() {
  static std::vector<BeforeRefining::Fn> all;
  return all;
}

const OnDate newPurchases{countPurchases};

}  // namespace

GoodsKind::GoodsKind(int digits, Fn fn) { kinds()[digits] = fn; }
BeforeRefining::BeforeRefining(Fn fn) { beforeRefining().push_back(fn); }

Awards awardsOf(const Row& rows) {
  Awards awards;
  for (const Row row : rows) awards.push_back(awardOf(row));
  return awards;
}

Awards grant(Player& player, const Awards& awards, From from) {
  Awards got;
  for (auto& award : awards)
    for (auto& one : grant(player, award, from, 0)) got.push_back(one);
  return got;
}

Awards grant(Player& player, int id, int64_t count, int quality) { return grant(player, {{id, count, quality}}); }

void bestLast(Awards& awards) {
  const auto worth = [](const Award& award) { return kindOf(award.id) == thing::hero ? award.quality : -1; };
  if (!awards.empty()) std::swap(*std::ranges::max_element(awards, {}, worth), awards.back());
}

int64_t owned(Player& player, int id) {
  auto in = [id](auto* heaps) {
    auto* heap = heapOf(heaps, id);
    return heap ? countOf(*heap) : 0;
  };
  switch (kindOf(id)) {
    case thing::hero: return sameHero(player, id) ? 1 : 0;
    case thing::gear: return int64_t(spare(player, id).size());
    case thing::item: return in(things(player));
    case thing::money: return balance(player, id);
    case thing::heroFragment: return in(heroFragments(player));
    case thing::gearFragment: return in(gearFragments(player));
  }
  return 0;
}

std::vector<EquipItem*> spare(Player& player, int id) {
  std::vector<EquipItem*> spare;
  for (auto& piece : *pieces(player))
    if (piece.equipid() == id && piece.onwhichcard().empty()) spare.push_back(&piece);
  std::ranges::stable_sort(spare, {}, [](auto* piece) {
    return std::tuple(piece->stoneid() != 0, piece->level(), piece->exp(), !piece->bindcarduid().empty());
  });
  return spare;
}

std::string nameOf(Player& player, int id) {
  const auto* kind = thingKind(id);
  return kind ? player.world.tables.row(kind->table, id).text(kind->name) : "";
}

void pay(Player& player, int id, int64_t count) { pay(player, {{id, count}}); }

void pay(Player& player, const Awards& prices) {
  std::map<int, int64_t> sums;
  for (auto& price : prices) sums[price.id] += std::max<int64_t>(0, price.count);
  for (auto& [id, count] : sums) {
    if (owned(player, id) >= count) continue;
    const std::string name = nameOf(player, id);
    throw Refused{(name.empty() ? "材料" : name) + "不足"};
  }
  for (auto& [id, count] : sums) {
    if (!count) continue;
    if (kindOf(id) == thing::gear) {
      for (int64_t left = count; left > 0; --left) remove(player, *spare(player, id).front());
    } else if (kindOf(id) == thing::money) {
      changeBalance(player, id, -count);
    } else {
      changeHeap(player, id, -count);
    }
    did(player, deed::spent, id, count);
  }
}

OneCardItem& hero(Player& player, const std::string& uid) {
  auto* found = find(heroes(player), &OneCardItem::carduid, uid);
  if (!found) throw Refused{"没有这个英雄"};
  return *found;
}

EquipItem& gear(Player& player, const std::string& uid) {
  auto* found = find(pieces(player), &EquipItem::equipuid, uid);
  if (!found) throw Refused{"没有这件装备"};
  return *found;
}

void changed(Player& player, OneCardItem& card) {
  measure(player, card);
  push(player, replaced, card);
  player.role().set_zhanli(powerOf(player));
}

void changed(Player& player, EquipItem& piece) {
  push(player, replaced, piece);
  if (auto* wearer = find(heroes(player), &OneCardItem::carduid, piece.onwhichcard())) changed(player, *wearer);
}

void remove(Player& player, EquipItem& piece) {
  const std::string wearer = piece.onwhichcard();
  const int stone = piece.stoneid();
  push(player, removed, piece);
  erase(pieces(player), piece);
  if (auto* card = find(heroes(player), &OneCardItem::carduid, wearer)) changed(player, *card);
  if (stone) grant(player, stone);
}

void refine(Player& player, OneCardItem& card, int quality) {
  for (auto settle : beforeRefining()) settle(player, card);
  card.set_colorid(quality);
}

netmessage::zhenrong_pb::OneCardItem makeCard(Player& player, int cardID, int quality, int level) {
  auto row = player.world.tables.row("cardInfo", cardID);
  OneCardItem card;
  card.set_carduid(player.newUid());
  card.set_cardid(cardID);
  card.set_cardname(row.text("cardName"));
  card.set_cardlevel(level);
  card.set_colorid(quality ? quality : std::max(1, row.num("colorID")));
  card.set_raceid(row.num("raceID"));
  card.set_skillid(row.num("skillID"));
  for (int i = 0; i < kLineups; ++i) card.add_cardpos(0);
  measure(player, card);
  return card;
}

void setLevel(Player& player, int level) {
  auto& role = player.role();
  PlayerLevelUpResultMessage rise;
  rise.set_oldlevel(role.level());
  rise.set_nowlevel(level);
  rise.set_oldtili(role.tili());
  role.set_level(level);
  if (int limit = player.world.tables.row("sysTiliLimit", level).num("tiliLimit")) role.set_tili_full(limit);
  role.set_tili(std::max(role.tili(), role.tili_full()));
  rise.set_nowtili(role.tili());
  if (rise.nowlevel() <= rise.oldlevel()) return;
  player.push(rise);
  did(player, deed::rose, 0, rise.nowlevel() - rise.oldlevel());
}

const Moments staminaSince{"stamina since"};
void recover(Player& player) {
  auto& role = player.role();
  auto& since = player.number("stamina since");
  const int64_t points = (player.now() - since) / kSecondsForStamina;
  if (role.tili() >= role.tili_full() || points < 0) {
    since = player.now();
  } else if (points > 0) {
    role.set_tili(int(std::min<int64_t>(role.tili_full(), role.tili() + points)));
    since += points * kSecondsForStamina;
  }
}

int64_t& purchases(Player& player, int kind) { return player.daily(fmt::format("purchases {}", kind)); }
void countPurchases(Player& player) {
  auto& role = player.role();
  auto limits = player.world.tables.row("buyTiliCoinLimit", role.vip());
  if (!limits) return;
  const auto left = [&](const char* limit, int kind) {
    return std::max(0, int(limits.num(limit) - purchases(player, kind)));
  };
  role.set_remainbuytilicount(left("buyTiliLimit", 1));
  role.set_remainbuycoincount(left("buyCoinLimit", 2));
  role.set_remainbuyfoodcount(left("buyFoodLimit", 3));
}

}  // namespace practice
