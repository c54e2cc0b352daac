// Gear grows: by gold, by eating other gear, by a better colour, by gems. Wings, pets and crystals are made here, too.
#include "account.pb.h"
#include "answers.h"
#include "deeds.h"
#include "equip2.pb.h"
#include "gear_types.h"
#include "goods.h"
#include "item.pb.h"
#include "lists.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

constexpr int kWingsSlot = 5, kMostEaten = 4, kOneInCritical = 10, kGemsForOne = 4, kLuckForFailure = 10;

int64_t qualityOf(Player& player, const EquipItem& piece) { return rowOf(player, piece).num("colorID"); }
auto* pieces(Player& player) { return player.of<EquipBagQueryResultMessage>().mutable_equips(); }
bool isFree(const EquipItem& piece) { return piece.onwhichcard().empty() && !piece.stoneid(); }

EquipItem& gearOf(Player& player, const std::string& uid, EquipType type) {
  auto& piece = gear(player, uid);
  if (typeOf(player, piece) != type) throw Refused{"这件装备不能这样强化"};
  return piece;
}

void raise(Player& player, EquipItem& piece, int level) {
  did(player, deed::strengthened, typeOf(player, piece), std::max(0, level - piece.level()));
  piece.set_level(level);
  changed(player, piece);
}

// By gold

int64_t priceOfLevel(Player& player, EquipItem& piece) {
  const EquipType type = typeOf(player, piece);
  if (type == kWings || type == kPet || type == kFashion || type == kGem) throw Refused{"这件装备不能用金币强化"};
  const auto price = player.world.tables.row("equipLevelUpConfig", piece.level());
  if (!price) throw Refused{"装备已经强化到顶级了！！"};
  if (piece.level() >= player.role().level()) throw Refused{"装备等级不能超过战队等级！"};
  return price.num("needCoin");
}

// One in ten blows is so lucky that its gold comes back.
EquipLevelUpResultMessage strengthen(const EquipLevelUpRequestMessage& asked, Player& player) {
  auto& piece = gear(player, asked.equipuid());
  const int64_t price = priceOfLevel(player, piece);
  pay(player, coin::gold, price);
  EquipLevelUpResultMessage result;
  result.set_state(0);
  result.set_baoji(player.roll(kOneInCritical) == 0);
  if (result.baoji()) grant(player, coin::gold, price);
  raise(player, piece, piece.level() + 1);
  result.set_nowlevel(piece.level());
  return result;
}

EquipAutoLevelUpResultMessage strengthenFully(const EquipAutoLevelUpRequestMessage& asked, Player& player) {
  auto& piece = gear(player, asked.equipuid());
  int64_t sum = priceOfLevel(player, piece);
  if (owned(player, coin::gold) < sum) throw Refused{"金币不足"};
  int level = piece.level() + 1;
  while (level < player.role().level()) {
    const auto next = player.world.tables.row("equipLevelUpConfig", level);
    if (!next || owned(player, coin::gold) < sum + next.num("needCoin")) break;
    sum += next.num("needCoin");
    ++level;
  }
  pay(player, coin::gold, sum);
  raise(player, piece, level);
  EquipAutoLevelUpResultMessage result;
  result.set_state(0);
  result.set_nowlevel(level);
  return result;
}

// By eating

// The pieces that another one is to eat: up to four, each once, worn by nobody and without a gem.
std::vector<EquipItem*> foodOf(Player& player, const EquipItem& eater,
                               const google::protobuf::RepeatedPtrField<std::string>& uids, auto&& suits) {
  if (uids.empty()) throw Refused{"请先放入强化材料!"};
  if (uids.size() > kMostEaten || std::set(uids.begin(), uids.end()).size() != size_t(uids.size()))
    throw Refused{"材料不对"};
  std::vector<EquipItem*> food;
  for (auto& uid : uids) {
    auto& piece = gear(player, uid);
    if (&piece == &eater || !isFree(piece) || !suits(piece)) throw Refused{"材料不对"};
    food.push_back(&piece);
  }
  return food;
}

// Removes what was eaten. That moves the bag's pieces: look for the eater again.
EquipItem& eat(Player& player, const std::string& eater, const google::protobuf::RepeatedPtrField<std::string>& uids) {
  for (auto& uid : uids) remove(player, gear(player, uid));
  return gear(player, eater);
}

Row nextColour(Player& player, const EquipItem& piece) {  // of wings; nothing: they have the last
  return wingsFrom(player.world.tables, piece, piece.color());
}

// At each colour wings grow up to the level from which they can take the next one.
int topOfWings(Player& player, const EquipItem& piece) {
  const auto next = nextColour(player, piece);
  return next ? std::min(player.role().level(), next.num("levelLimit")) : player.role().level();
}

// Experience beyond the highest level counts after the next rise.
int levelByExperience(Player& player, EquipItem& piece) {
  auto needed = [&](int level) { return player.world.tables.row("equipBeishiLevelUpExpConfig", level); };
  int level = piece.level();
  while (level < topOfWings(player, piece) && needed(level + 1)) {
    const auto span = needed(level + 1).num("needExp") - needed(level).num("needExp");
    if (piece.exp() < span) break;
    piece.set_exp(int(piece.exp() - span));
    ++level;
  }
  return level;
}

EquipBeishiLevelUpResultMessage feedWings(const EquipBeishiLevelUpRequestMessage& asked, Player& player) {
  auto* eater = &gearOf(player, asked.equipuid(), kWings);
  if (!player.world.tables.row("equipBeishiLevelUpExpConfig", eater->level() + 1))
    throw Refused{"装备已经强化到顶级了！！"};
  if (eater->level() >= player.role().level()) throw Refused{"装备等级不能超过人物等级!"};
  if (eater->level() >= topOfWings(player, *eater)) throw Refused{"当前品阶不可继续强化，请进阶!"};
  const auto food = foodOf(player, *eater, asked.consumeequipuidlist(), [&](auto& piece) {
    const EquipType type = typeOf(player, piece);
    const auto quality = qualityOf(player, piece);
    return (quality == 2 || quality == 3) && type != kCrystal && type != kPet && type != kGem && type != kEmblem;
  });
  const auto worth = player.world.tables["equipBeishiLevelUpConsumeConfig"];
  int64_t experience = 0;
  for (auto* piece : food)
    experience += worth.num(qualityOf(player, *piece) == 2 ? "greenProvideExp" : "blueProvideExp") +
                  (piece->level() - 1) * worth.num("expXishu");
  pay(player, coin::gold, experience * worth.num("coinXishu"));
  eater = &eat(player, asked.equipuid(), asked.consumeequipuidlist());
  eater->set_exp(int(eater->exp() + experience));
  raise(player, *eater, levelByExperience(player, *eater));
  EquipBeishiLevelUpResultMessage result;
  result.set_nowlevel(eater->level());
  return result;
}

int sumOfLevels(const std::vector<EquipItem*>& food) {
  return std::accumulate(food.begin(), food.end(), 0, [](int sum, auto* piece) { return sum + piece->level(); });
}

PetLevelUpResultMessage feedPet(const PetLevelUpRequestMessage& asked, Player& player) {
  auto* eater = &gearOf(player, asked.equipuid(), kPet);
  int top = player.role().level();
  if (eater->level() >= top) throw Refused{"装备等级不能超过人物等级!"};
  int highest = 0;
  for (const Row row : player.world.tables["petLevelUpConfig"]) highest = std::max(highest, row.id());
  top = std::min(top, highest);
  if (eater->level() >= top) throw Refused{"当前等级不可继续强化，请进阶!"};
  const auto food = foodOf(player, *eater, asked.consumeequipuidlist(), [&](auto& piece) {
    return typeOf(player, piece) == kPet && qualityOf(player, piece) == qualityOf(player, *eater);
  });
  int64_t price = 0;
  for (auto* piece : food) {
    const auto worth = player.world.tables.row("petConvertExpConfig", qualityOf(player, *piece));
    price += worth.num("petExp") * worth.num("coinXishu");
  }
  const int more = sumOfLevels(food);
  pay(player, coin::gold, price);
  eater = &eat(player, asked.equipuid(), asked.consumeequipuidlist());
  raise(player, *eater, std::min(top, eater->level() + more));
  PetLevelUpResultMessage result;
  result.set_nowlevel(eater->level());
  return result;
}

FashionLevelUpResultMessage feedFashion(const FashionLevelUpRequestMessage& asked, Player& player) {
  auto* eater = &gearOf(player, asked.fashionuid(), kFashion);
  const int top = player.world.tables["fashionConfig"].num("maxLevel");
  if (eater->level() >= top) throw Refused{"时装更高等级上限暂未开放，无法继续升级！!"};
  if (eater->level() >= player.role().level()) throw Refused{"装备等级不能超过人物等级!"};
  const auto food = foodOf(player, *eater, asked.consumefashionuidlist(),
                           [&](auto& piece) { return piece.equipid() == eater->equipid(); });
  const int more = sumOfLevels(food);
  eater = &eat(player, asked.fashionuid(), asked.consumefashionuidlist());
  raise(player, *eater, std::min({top, player.role().level(), eater->level() + more}));
  FashionLevelUpResultMessage result;
  result.set_nowlevel(eater->level());
  return result;
}

// Wings are sewn for one hero, who wears them at once.

EquipItem& newest(Player& player) { return *pieces(player)->rbegin(); }

EquipChibangBuildResultMessage sewWings(const EquipChibangBuildRequestMessage& asked, Player& player) {
  auto& tables = player.world.tables;
  const auto& card = hero(player, asked.carduid());
  const auto price = tables.row("equipChibangBuild", asked.chibangid());
  if (!price || tables.row("cardInfo", card.cardid()).num("beishiID") != asked.chibangid())
    throw Refused{"这不是这位英雄的背饰"};
  for (auto& piece : *pieces(player))
    if (piece.onwhichcard() == asked.carduid() && piece.pos() == kWingsSlot) throw Refused{"这位英雄已经有背饰了"};
  pay(player, {{price.num("needSuipianID"), price.num("needBuildNum")}, {coin::gold, price.num("needCoin")}});
  grant(player, asked.chibangid());
  auto& made = newest(player);
  made.set_onwhichcard(asked.carduid());
  made.set_pos(kWingsSlot);
  changed(player, made);
  EquipChibangBuildResultMessage result;
  result.set_chibangid(asked.chibangid());
  result.set_carduid(asked.carduid());
  return result;
}

EquipChibangColorUpResultMessage improveWings(const EquipChibangColorUpRequestMessage& asked, Player& player) {
  auto& piece = gearOf(player, asked.equipuid(), kWings);
  const auto next = nextColour(player, piece);
  if (!next) throw Refused{"该翅膀已经进阶到顶级！"};
  if (piece.level() < next.num("levelLimit")) throw Refused{fmt::format("需要{}级可以进阶!", next.num("levelLimit"))};
  pay(player, {{next.num("needSuipianID"), next.num("needNum")}, {coin::gold, next.num("needCoin")}});
  piece.set_color(piece.color() + 1);
  raise(player, piece, levelByExperience(player, piece));
  EquipChibangColorUpResultMessage result;
  result.set_ismax(!nextColour(player, piece));
  return result;
}

PetAdvancedResultMessage growPet(const PetAdvancedRequestMessage& asked, Player& player) {
  auto& piece = gearOf(player, asked.equipuid(), kPet);
  const int grade = int(qualityOf(player, piece)) + 1;
  const auto next = player.world.tables.row("petAdvancedConfig", grade);
  if (!next) throw Refused{"该宠物已经进阶到顶级！"};
  pay(player, {{next.num("itemId"), next.num("needNum")}, {coin::gold, next.num("cost")}});
  piece.set_equipid(next.num("displayId"));
  piece.set_color(grade);
  changed(player, piece);
  PetAdvancedResultMessage result;
  result.set_carduid(piece.onwhichcard());
  result.set_equipuid(piece.equipuid());
  return result;
}

// Crystals

EquipSparComposeResultMessage composeCrystal(const EquipSparComposeRequestMessage& asked, Player& player) {
  const auto material = player.world.tables.row("equipConfig", asked.id());
  const auto type = material.num("type"), quality = material.num("colorID");
  const bool isCrystal = type == kCrystal, isGear = type >= kWeapon && type <= kBoots && quality == 4;
  if ((!isCrystal && !isGear) || asked.type() != (isCrystal ? 2 : 1)) throw Refused{"不能用它合成晶石"};
  const auto price = player.world.tables.row("sparComposeConfig", isCrystal ? quality + 1 : 2);
  if (!price) throw Refused{"该晶石已是最高级"};

  auto copies = spare(player, asked.id());
  std::erase_if(copies, [](auto* piece) { return piece->stoneid() != 0; });
  if (int64_t(copies.size()) < price.num("needNum")) throw Refused{"材料不足，不可合成！"};
  pay(player, coin::diamond, price.num("cost"));
  std::vector<std::string> used;
  for (auto* piece : std::span(copies).first(size_t(price.num("needNum")))) used.push_back(piece->equipuid());
  for (auto& uid : used) remove(player, gear(player, uid));

  grant(player, price.num("displayId"));
  EquipSparComposeResultMessage result;
  result.set_equipid(newest(player).equipid());
  result.set_sparuid(newest(player).equipuid());
  return result;
}

// The crystal becomes another one of its colour; level and owner stay.
EquipSparResetResultMessage recastCrystal(const EquipSparResetRequestMessage& asked, Player& player) {
  auto& piece = gearOf(player, asked.equipuid(), kCrystal);
  const auto quality = qualityOf(player, piece);
  std::vector<int> others;
  for (const Row row : player.world.tables["equipConfig"])
    if (row.num("type") == kCrystal && row.num("colorID") == quality && row.num("equipID") != piece.equipid())
      others.push_back(row.num("equipID"));
  if (others.empty()) throw Refused{"没有别的同色晶石"};
  pay(player, coin::diamond, player.world.tables.row("sparComposeConfig", quality).num("rebuildCost"));
  piece.set_equipid(others[size_t(player.roll(int(others.size())))]);
  changed(player, piece);
  EquipSparResetResultMessage result;
  result.set_equipid(piece.equipid());
  result.set_sparuid(piece.equipuid());
  return result;
}

// Gems

StoneToEquipResultMessage inlay(const StoneToEquipRequestMessage& asked, Player& player) {
  auto& stone = gearOf(player, asked.stoneuid(), kGem);
  const auto& holder = gear(player, asked.equipuid());
  const EquipType type = typeOf(player, holder);
  if (type > kBoots || rowOf(player, stone).num("fillInType") != type || !stone.onwhichcard().empty())
    throw Refused{"这颗宝石镶不上去"};
  if (holder.stoneid()) throw Refused{"请先卸下原来的宝石"};
  StoneToEquipResultMessage result;
  result.set_stoneid(stone.equipid());
  result.set_stoneuid(stone.equipuid());
  remove(player, stone);
  auto& piece = gear(player, asked.equipuid());
  piece.set_stoneid(result.stoneid());
  piece.set_stoneuid(result.stoneuid());
  changed(player, piece);
  return result;
}

StoneRemoveResultMessage takeOut(const StoneRemoveRequestMessage& asked, Player& player) {
  const int stone = gear(player, asked.equipuid()).stoneid();
  if (!stone) throw Refused{"这里没有宝石"};
  pay(player, coin::diamond, player.world.tables.row("stoneComposeConfig", stone).num("changeCost"));
  grant(player, stone);
  auto& piece = gear(player, asked.equipuid());
  piece.clear_stoneid();
  piece.clear_stoneuid();
  changed(player, piece);
  return {};
}

int64_t& luckOf(Player& player, int id) { return player.number(fmt::format("gem luck {}", id)); }

StoneQueryResultMessage tellLuck(const StoneQueryRequestMessage&, Player& player) {
  StoneQueryResultMessage result;
  for (const Row row : player.world.tables["stoneComposeConfig"]) {
    result.add_stoneid(row.id());
    result.add_stonecomposeprop(int(luckOf(player, row.id())));
  }
  return result;
}

// The gem that the request names: four of a kind, each named once, or a heap of rough ones named four times.
int materialOf(Player& player, const StoneComposeRequestMessage& asked) {
  const auto& uids = asked.consumestoneuidlist();
  if (uids.size() != kGemsForOne) throw Refused{"合成材料不足!"};
  if (auto* heap = find(player.of<ItemBagQueryResultMessage>().mutable_items(), &ItemInfo::itemuid, uids[0])) {
    if (std::ranges::any_of(uids, [&](auto& uid) { return uid != uids[0]; }) || heap->itemnum() < kGemsForOne)
      throw Refused{"合成材料不足!"};
    return heap->itemid();
  }
  const int id = gearOf(player, uids[0], kGem).equipid();
  for (auto& uid : uids)
    if (gear(player, uid).equipid() != id || !gear(player, uid).onwhichcard().empty()) throw Refused{"合成材料不足!"};
  if (std::set(uids.begin(), uids.end()).size() != kGemsForOne) throw Refused{"合成材料不足!"};
  return id;
}

// A third of the tries succeed for gold, two thirds for diamonds, more with luck, all when it is full. A failure costs
// its price, never the gems.
StoneComposeResultMessage composeGem(const StoneComposeRequestMessage& asked, Player& player) {
  const int id = materialOf(player, asked);
  const auto row = player.world.tables.row("stoneComposeConfig", id);
  if (!row.num("toStone")) throw Refused{"该宝石已是最高级无法合成!"};
  const bool gold = asked.consumtype() == 1;
  pay(player, gold ? coin::gold : coin::diamond, row.num(gold ? "coinCost" : "diamondCost"));

  StoneComposeResultMessage result;
  result.set_equipid(id);
  auto& luck = luckOf(player, id);
  const int64_t full = std::max<int64_t>(1, row.num("fullLuck"));
  const int64_t chance = gold ? 33 : 67;
  result.set_issuccess(player.roll(100) < chance + (100 - chance) * luck / full);
  if (!result.issuccess()) {
    result.set_rat(player.roll(kOneInCritical) ? 1 : 2);
    luck = std::min(full, luck + kLuckForFailure * result.rat());
    result.set_prop(int(luck));
    return result;
  }
  luck = 0;
  result.set_prop(0);
  if (kindOf(id) == thing::item) pay(player, id, kGemsForOne);
  else
    for (auto& uid : asked.consumestoneuidlist()) remove(player, gear(player, uid));
  grant(player, row.num("toStone"));
  result.set_equipuid(newest(player).equipuid());
  return result;
}

// "server luck": the next gem of each kind succeeds.
const Command fullLuck("luck", [](Player& player, std::istream&) {
  for (const Row row : player.world.tables["stoneComposeConfig"]) luckOf(player, row.id()) = row.num("fullLuck");
});

const Answers registered{strengthen, strengthenFully, feedWings,     feedPet, feedFashion, sewWings, improveWings,
                         growPet,    composeCrystal,  recastCrystal, inlay,   takeOut,     tellLuck, composeGem};

}  // namespace
}  // namespace practice
