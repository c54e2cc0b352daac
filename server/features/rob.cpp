// Boxes under repair, three at a time, and those who would like to have them. Towards its end a repair can be heard all
// over the harbour: a box that no shield guards is raided then. Whoever took one can be raided for it in turn.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "fight.h"
#include "goods.h"
#include "lineups.h"
#include "lists.h"
#include "rob.pb.h"
#include "strength.h"
#include "world.h"

namespace practice {
namespace {

using namespace netmessage::rob_pb;
using Boxes = RobQueryResultMessage;

enum Guard { shielded = 1, unguarded = 2 };
enum Repair { mended, waiting };
constexpr int kKinds[] = {11100001, 11100002, 11100003, 11100004};  // of boxes
constexpr int kPlaces = 3;                                          // where boxes are repaired
constexpr int kShield = 10300020;
constexpr int kRobotPlace = 5;                         // where a hero stands who helps to defend
constexpr int kRaids = 5, kRaidBack = 3600;            // that the player can have left; seconds until he has one more
constexpr int kStamina = 2;                            // for a raid, and for a successful defence
constexpr int kPrey = 5, kRobbers = 5, kReports = 20;  // as many are listed
constexpr int kMinute = 60;

void finish(Player& player, int uid);
void raid(Player& player, int uid);
void raidBack(Player& player, int);
const Deadline repair{"box repair", finish}, danger{"box danger", raid}, regained{"raid regained", raidBack};

Boxes& boxesOf(Player& player) { return player.of<Boxes>(); }
Boxes& robbersOf(Player& player) { return player.of<Boxes>("robbers"); }  // those with a box of the player's
Row rowOf(Player& player, int kind) { return player.world.tables.row("repairBox", kind); }
int anyKind(Player& player) { return kKinds[player.roll(player.roll(2) ? 2 : 4)]; }  // the better ones are rarer

// As good as the captain's own heroes, one of whom makes room for him.
Stranger robot(Player& player) {
  Stranger one{player.world.tables["boxGuard"].num("cardID"), kRobotPlace, std::max(1, player.role().level()), 4};
  const auto& cards = player.of<CardBagQueryResultMessage>().cards();
  const auto crew = std::ranges::count_if(cards, [](auto& card) { return slotIn(card, kCardPos_FB_GJ) > 0; });
  const int64_t theirs = powerOf(player) / std::max<int64_t>(1, crew),
                his = power(strengthOf(player.world.tables, one));
  const int more = int(std::max<int64_t>(0, 100 * theirs / std::max<int64_t>(1, his) - 100));
  one.training = {more, more, more};
  return one;
}

// Boxes

void beginRepairs(Player& player) {
  auto& boxes = boxesOf(player);
  while (boxes.repairboxstates_size() < kPlaces) {
    auto* next = find(boxes.mutable_repairboxitems(), &RobRepairBoxItem::type, int(waiting));
    if (!next) return;
    auto& box = *boxes.add_repairboxstates();
    box.set_repairboxuid(next->repairboxuid());
    box.set_repairboxid(next->repairboxid());
    box.set_protecttype(unguarded);
    erase(boxes.mutable_repairboxitems(), *next);
    const auto row = rowOf(player, box.repairboxid());
    const int uid = std::stoi(box.repairboxuid());
    const int64_t time = row.num("repairTime") * kMinute;
    repair.start(player, time, uid);
    danger.start(player, time - row.num("robTime") * kMinute / 2, uid);
  }
}

void store(Player& player, int kind, Repair state, const std::string& uid) {
  auto& box = *boxesOf(player).add_repairboxitems();
  box.set_repairboxuid(uid);
  box.set_repairboxid(kind);
  box.set_type(state);
  box.set_protecttype(unguarded);
}
void gain(Player& player, int kind) {
  store(player, kind, waiting, player.newUid());
  beginRepairs(player);
}

const Dot canBeOpened{guide_pb::rob_cangku, [](Player& player) {
                        return find(boxesOf(player).mutable_repairboxitems(), &RobRepairBoxItem::type, int(mended)) !=
                               nullptr;
                      }};

RobRepairBoxState* underRepair(Player& player, const std::string& uid) {
  return find(boxesOf(player).mutable_repairboxstates(), &RobRepairBoxState::repairboxuid, uid);
}

void finish(Player& player, int uid) {
  if (auto* box = underRepair(player, std::to_string(uid))) {
    store(player, box->repairboxid(), mended, box->repairboxuid());
    erase(boxesOf(player).mutable_repairboxstates(), *box);
  }
  beginRepairs(player);
}

RobOpenBoxResultMessage open(const RobOpenBoxRequestMessage& asked, Player& player) {
  auto& items = *boxesOf(player).mutable_repairboxitems();
  auto* box = find(&items, &RobRepairBoxItem::repairboxuid, asked.repairboxuid());
  if (!box || box->type() != mended) throw Refused{"箱子还没有修好"};
  const auto holds = awardsOf(rowOf(player, box->repairboxid()).rows("holds"));
  erase(&items, *box);
  RobOpenBoxResultMessage result;
  if (!holds.empty()) {
    google::protobuf::RepeatedPtrField<RobAwardItem> got;
    show(grant(player, {holds[size_t(player.roll(int(holds.size())))]}), &got);
    if (!got.empty()) *result.mutable_award() = got[0];
  }
  *result.mutable_repairboxitems() = items;
  return result;
}

TakeBoxInProtectedResultMessage protect(const TakeBoxInProtectedRequestMessage& asked, Player& player) {
  auto* box = underRepair(player, asked.repairboxuid());
  if (!box || box->protecttype() == shielded) throw Refused{"这个箱子不需要守护盾"};
  if (asked.type() == 1) {
    pay(player, kShield);
  } else {
    auto& bought = player.daily("shields bought");
    const auto price = player.world.tables.row("robprotectprice", bought + 1);
    if (!price) throw Refused{"今日购买守护盾次数已用完!"};
    pay(player, coin::diamond, price.num("protectPrice"));
    ++bought;
  }
  box->set_protecttype(shielded);
  return {};
}

// Others

void addEnemy(Boxes& list, const Captain& captain, int kind) {
  auto& enemy = *list.add_enemy();
  enemy.set_playeruid(captain.uid);
  enemy.set_repairboxid(kind);
  enemy.set_canrob(true);
}

// As strong as he is today.
void describe(Player& player, RobEnemyStruct& enemy) {
  const Captain& captain = practice::captain(player, enemy.playeruid());
  enemy.set_playername(captain.name);
  enemy.set_playerlevel(captain.level);
  enemy.set_headid(captain.headCardID);
  enemy.set_gonghuiname(captain.guild);
  enemy.set_totalzhanli(captain.power);
  enemy.clear_cards();
  for (auto& one : captain.crew) {
    auto& card = *enemy.add_cards();
    const auto strength = strengthOf(player.world.tables, one);
    card.set_cardid(one.cardID);
    card.set_cardlevel(one.level);
    card.set_cardcolor(one.quality);
    card.set_cardpos(one.slot);
    card.set_stage(one.stage);
    card.set_zhanli(power(strength));
    card.set_hp(strength.hp);
    card.set_hplimit(strength.hp);
  }
}

void forget(Boxes& list, const std::string& captain) {
  while (auto* enemy = find(list.mutable_enemy(), &RobEnemyStruct::playeruid, captain))
    erase(list.mutable_enemy(), *enemy);
}

// Each robber is listed once, with the last box that he took: a request to raid him names only the captain.
void addRobber(Player& player, const Captain& robber, int kind) {
  auto& robbers = robbersOf(player);
  forget(boxesOf(player), robber.uid);
  forget(robbers, robber.uid);
  addEnemy(robbers, robber, kind);
  keepLast(robbers.mutable_enemy(), kRobbers);
}

// Captains about as strong as the player, the strongest first. They stay until all have been robbed, or until the next
// day.
void findPrey(Player& player) {
  auto& boxes = boxesOf(player);
  boxes.clear_enemy();
  auto all = equalsOf(player, player.role().zhanli() * 19 / 20, 3 * kPrey + kRobbers);
  std::erase_if(
      all, [&](auto* one) { return find(robbersOf(player).mutable_enemy(), &RobEnemyStruct::playeruid, one->uid); });
  for (size_t i = size_t(player.roll(3)); boxes.enemy_size() < kPrey; i += 3) addEnemy(boxes, *all[i], anyKind(player));
}

void report(Player& player, const Captain& raider, int kind, const FightRecordResult& fight) {
  auto& log = *player.of<RobZhanbaoResultMessage>().mutable_zhanbao();
  auto& entry = *log.Add();
  const auto key = fmt::format("rob {}", player.number("raids on boxes")++ % kReports);
  const int64_t last = log.size() > 1 ? log[log.size() - 2].timestamp() : 0;
  entry.set_timestamp(std::max(player.moment() * 1000, last + 1));  // it names the report
  entry.set_otherplayername(raider.name);
  entry.set_otherplayerlevel(raider.level);
  entry.set_otherplayerheadid(raider.headCardID);
  entry.set_success(!won(fight));
  entry.set_repairboxid(kind);
  entry.set_historykey(key);
  entry.set_candraw(won(fight));  // a successful defence brings stamina
  if (log.size() > kReports && log[0].candraw()) grant(player, coin::stamina, kStamina);  // nobody has taken it
  keepLast(&log, kReports);
  player.of<FightRecordResult>(key) = fight;
  setRedDot(player, guide_pb::rob_rizhi, false);  // said anew of each raid: an open page asks what is left
  setRedDot(player, guide_pb::rob_rizhi, true);
}

// Raiders are about as strong as the captain's defence. Power doesn't tell all, so the next ones are weaker after a lost
// box and stronger after a defence: with a sensible line-up about every third box is lost. Beginners, whose heroes the
// robot outshines, are left alone with that.
int64_t& weaker(Player& player) { return player.number("weaker raiders"); }  // by so many percent
void settle(Player& player, bool held) {
  constexpr int kMost = 20;
  if (!robot(player).training.hp) return;
  weaker(player) = std::clamp<int64_t>(weaker(player) + (held ? -2 : 4), -kMost, kMost);
}

int raidersPower(Player& player) {
  int64_t defence = power(strengthOf(player.world.tables, robot(player)));
  for (auto& card : player.of<CardBagQueryResultMessage>().cards())
    if (const int slot = slotIn(card, kCardPos_Rob_FS); slot && slot != kRobotPlace) defence += card.zhandouli();
  return int(std::min<int64_t>(player.role().zhanli(), defence) * (95 - weaker(player)) / 100);
}

void raidBy(const Captain& raider, Player& player, int uid) {
  auto* box = underRepair(player, std::to_string(uid));
  if (!box || box->protecttype() == shielded) return;
  const int kind = box->repairboxid();
  const auto last = player.of<FightRecordResult>();  // the player's own last fight stays the last
  const auto fight = makeFight(player, kCardPos_Rob_FS, raider.crew, {.defends = true, .allies = {robot(player)}});
  player.of<FightRecordResult>() = last;
  report(player, raider, kind, fight);
  settle(player, won(fight));
  if (won(fight)) return;
  erase(boxesOf(player).mutable_repairboxstates(), *box);
  repair.stop(player, uid);
  addRobber(player, raider, kind);
  beginRepairs(player);
}

void raid(Player& player, int uid) { raidBy(equalOf(player, raidersPower(player)), player, uid); }

void setRaids(Player& player, int left) {
  boxesOf(player).set_todayremainrob(left);
  player.daily("raids on boxes") = kRaids - left;
}

void raidBack(Player& player, int) {
  setRaids(player, regain(player, regained, kRaidBack, boxesOf(player).todayremainrob(), kRaids));
}

RobFightResultMessage rob(const RobFightRequestMessage& asked, Player& player) {
  auto &boxes = boxesOf(player), &robbers = robbersOf(player);
  auto* robber = find(robbers.mutable_enemy(), &RobEnemyStruct::playeruid, asked.playeruid());
  auto* enemy = robber ? robber : find(boxes.mutable_enemy(), &RobEnemyStruct::playeruid, asked.playeruid());
  if (!enemy || !enemy->canrob()) throw Refused{"他的箱子已经不在了"};
  if (boxes.todayremainrob() <= 0) throw Refused{"抢夺次数已经用完！"};
  pay(player, coin::stamina, kStamina);
  setRaids(player, boxes.todayremainrob() - 1);
  if (!regained.left(player)) regained.start(player, kRaidBack);
  did(player, deed::robbed);
  auto result = outcomeOf<RobFightResultMessage>(
      makeFight(player, kCardPos_FB_GJ, captain(player, asked.playeruid()).crew), player);
  if (!result.success()) return result;
  const int kind = enemy->repairboxid();
  if (robber) erase(robbers.mutable_enemy(), *robber);
  else enemy->set_canrob(false);
  store(player, kind, mended, player.newUid());  // a robbed box needs no repair
  result.set_repairboxid(kind);
  const Award purse = player.roll(4) ? Award{coin::gold, 200 * player.role().level()} : Award{coin::diamond, 5};
  grant(player, {purse});
  show(purse, result.mutable_award());
  return result;
}

// Questions

void begin(Player& player) {
  auto& boxes = boxesOf(player);
  if (boxes.todaytotalrob()) return;
  boxes.set_todaytotalrob(kRaids);
  boxes.set_todayremainrob(kRaids);
  for (int kind : {kKinds[0], kKinds[2], kKinds[1]}) gain(player, kind);
}

Boxes query(const RobQueryRequestMessage&, Player& player) {
  begin(player);
  auto& boxes = boxesOf(player);
  if (std::ranges::none_of(boxes.enemy(), &RobEnemyStruct::canrob)) findPrey(player);
  Boxes result = robbersOf(player);
  result.MergeFrom(boxes);
  for (auto& enemy : *result.mutable_enemy()) describe(player, enemy);
  for (auto& box : *result.mutable_repairboxstates())
    box.set_remaintime(repair.left(player, std::stoi(box.repairboxuid())));
  result.set_resumecountremaintime(boxes.todayremainrob() < kRaids ? regained.left(player) : -1);
  result.set_todayprotectcount(int(player.daily("shields bought")) + 1);
  result.set_showrobotnotice(!std::exchange(player.number("robot presented"), 1));
  const auto guard = robot(player);
  auto& card = *result.mutable_robotcard();
  card.set_cardid(guard.cardID);
  card.set_cardlevel(guard.level);
  card.set_cardcolor(guard.quality);
  card.set_cardpos(guard.slot);
  card.set_zhanli(power(strengthOf(player.world.tables, guard)));
  return result;
}

RobZhanbaoResultMessage reports(const RobZhanbaoRequestMessage&, Player& player) {
  setRedDot(player, guide_pb::rob_rizhi, false);
  return player.of<RobZhanbaoResultMessage>();
}

RobZhanbaoDrawResultMessage draw(const RobZhanbaoDrawRequestMessage& asked, Player& player) {
  for (auto& entry : *player.of<RobZhanbaoResultMessage>().mutable_zhanbao()) {
    if (std::to_string(entry.timestamp()) != asked.timestamp() || !entry.candraw()) continue;
    entry.set_candraw(false);
    grant(player, coin::stamina, kStamina);
    return {};
  }
  throw Refused{"这份奖励已经领过了"};
}

const OnDate today([](Player& player) {
  auto& boxes = boxesOf(player);
  if (!boxes.todaytotalrob()) return;
  boxes.set_todayremainrob(kRaids - int(player.daily("raids on boxes")));
  if (boxes.todayremainrob() == kRaids) regained.stop(player);
  else if (!regained.left(player)) regained.start(player, kRaidBack);
});

// Every morning there are boxes to repair.
const OnNewDay morning([](Player& player) {
  auto& boxes = boxesOf(player);
  if (!boxes.todaytotalrob()) return;
  findPrey(player);
  for (int n = boxes.repairboxstates_size(); n < kPlaces; ++n) gain(player, anyKind(player));
});

const GoodsKind boxes(thing::box, [](Player& player, const Award& award) {
  for (int64_t n = std::min<int64_t>(award.count, 100); n > 0; --n) gain(player, award.id);
});

// "raid": somebody comes for the first box that no shield guards; "raid 180": the captain of this rank.
const Command raided("raid", [](Player& player, std::istream& words) {
  begin(player);
  auto* box = find(boxesOf(player).mutable_repairboxstates(), &RobRepairBoxState::protecttype, int(unguarded));
  if (!box) return;
  const int uid = std::stoi(box->repairboxuid());
  const auto& all = captainsOf(player);
  if (size_t rank = 0; words >> rank) raidBy(all.at(rank - 1), player, uid);
  else raid(player, uid);
});

const Answers registered{query, open, protect, rob, reports, draw};

}  // namespace
}  // namespace practice
