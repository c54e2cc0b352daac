// Tasks of the day and of the week, and achievements, counted from what the player does.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "dots.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "goods.h"
#include "task.pb.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum State { closed = -1, running, ready, taken };
enum List { daily = 1, weekly = 2, general = 1, collection = 2 };
enum { monthCard = 1, sweepTickets = 2, lunch = 3, supper = 4, midnightSnack = 5 };  // the tasks that ask for nothing
constexpr int kBoss = 3, kSuit = 4;

// The hour from which a meal is served, for two hours.
int servedAt(int meal) { return meal == lunch ? 12 : meal == supper ? 18 : 21; }
bool isServed(Player& player, int meal) {
  const int hour = localTime(player.now()).tm_hour;
  return hour >= servedAt(meal) && hour < servedAt(meal) + 2;
}

struct Counted {
  std::vector<Deed> deeds;
  int which = 0;
};
const std::map<int, Counted> kDaily{
    {6, {{deed::strengthened}}},       {7, {{deed::fedHero}}},         {8, {{deed::wonStage, deed::sweptStage}}},
    {9, {{deed::beatBoss}}},           {10, {{deed::robbed}}},         {11, {{deed::robbed}}},
    {12, {{deed::protectedPrincess}}}, {13, {{deed::foughtArena}}},    {14, {{deed::signedIntoGuild}}},
    {15, {{deed::boughtGold}}},        {16, {{deed::foughtInGuild}}},  {17, {{deed::explored}, 1001}},
    {18, {{deed::explored}, 1002}},    {19, {{deed::explored}, 1003}}, {20, {{deed::explored}, 1004}},
    {21, {{deed::foughtInWar}}},       {22, {{deed::climbedTower}}},
};
const std::map<int, Counted> kWeekly{
    {1, {{deed::cameIn}}}, {2, {{deed::wonStage, deed::sweptStage}}}, {3, {{deed::wonArena}}}};

int64_t lamps(Player& player) {
  int64_t lit = 0;
  for (auto& map : player.of<FBQueryAllMapResultMessage>().mapinfo())
    lit += std::ranges::any_of(map.fbitem(), [&](auto& stage) {
      return stage.star() > 0 && player.world.tables.row("fbInfo", stage.fbid()).num("fbType") == kBoss;
    });
  return lit;
}
int64_t suits(Player& player) {
  std::map<int64_t, std::set<int>> owned;
  for (auto& piece : player.of<EquipBagQueryResultMessage>().equips())
    if (const auto suit = player.world.tables.row("equipConfig", piece.equipid()).num("taozhuangID"))
      owned[suit].insert(piece.equipid());
  return std::ranges::count_if(owned, [](auto& suit) { return suit.second.size() >= kSuit; });
}
// Each counts for ten achievements: 101, 102 and so on want more and more of what 10 counts.
const std::map<int, int64_t (*)(Player&)> kAchievements{
    {10, [](Player& player) -> int64_t { return player.role().level(); }},
    {11, lamps},
    {12, [](Player& player) { return counted(player, deed::wonFight); }},
    {20, [](Player& player) -> int64_t { return player.of<CardBagQueryResultMessage>().cards_size(); }},
    {21, suits},
};

int64_t& takenOf(Player& player, int list, int id) {
  return list == daily ? player.daily(fmt::format("task {}", id)) : player.weekly(fmt::format("task {}", id));
}
int64_t& achieved(Player& player, const std::string& id) { return player.number("achievement " + id); }

template <class Item> void fill(Item& item, int64_t done, int64_t limit, bool claimed) {
  item.set_done(int(std::min(done, limit)));
  item.set_state(claimed ? taken : done >= limit ? ready : running);
}

const char* tableOf(int list) { return list == daily ? "dailyTask" : "weekTask"; }

TaskStruct taskOf(Player& player, int list, int id) {
  TaskStruct task;
  task.set_id(id);
  const bool claimed = takenOf(player, list, id);
  if (list == daily && id <= midnightSnack) {
    if (id == monthCard) {
      task.set_done(int(player.number(saved::monthCardDays)));
      task.set_state(taken);  // the card has paid by itself
    } else {
      task.set_done(0);
      task.set_state(claimed ? taken : id == sweepTickets || isServed(player, id) ? ready : closed);
    }
    return task;
  }
  const auto& known = list == daily ? kDaily : kWeekly;
  const auto found = known.find(id);
  int64_t done = 0;
  if (found != known.end())
    for (auto deed : found->second.deeds)
      done += (list == daily ? countedToday : countedThisWeek)(player, deed, found->second.which);
  fill(task, done, player.world.tables.row(tableOf(list), id).num("limit"), claimed);
  return task;
}

// Not before there is a way to do it.
bool isOffered(Player& player, const Row& task) {
  return player.role().level() >= player.world.tables.row("sysOpen", task.num("system")).num("minLevel");
}

TaskQueryResultMessage tasks(const TaskQueryRequestMessage&, Player& player) {
  TaskQueryResultMessage result;
  for (const Row row : player.world.tables["dailyTask"])
    if (isOffered(player, row) && (row.id() != monthCard || player.number(saved::monthCardDays)))
      *result.add_dailytasks() = taskOf(player, daily, row.id());
  for (const Row row : player.world.tables["weekTask"])
    if (isOffered(player, row)) *result.add_weektasks() = taskOf(player, weekly, row.id());
  return result;
}

ChengjiuQueryResultMessage achievements(const ChengjiuQueryRequestMessage&, Player& player) {
  ChengjiuQueryResultMessage result;
  std::map<int, int64_t> done;
  for (auto& [kind, count] : kAchievements) done[kind] = count(player);
  for (const Row row : player.world.tables["chengjiu"]) {
    const int number = row.id();
    const auto found = done.find(number / 10);
    if (found == done.end()) continue;
    auto& item = number < 200 ? *result.add_tongyongchengjiu() : *result.add_shoujichengjiu();
    item.set_id(row.key());
    fill(item, found->second, row.num("limit"), false);
    if (achieved(player, row.key())) item.set_state(closed);  // goes to the end of the list
  }
  return result;
}

bool waits(const auto& items) {
  return std::ranges::any_of(items, [](auto& item) { return item.state() == ready; });
}
const Dot today{guide_pb::task, [](Player& player) { return waits(tasks({}, player).dailytasks()); }};
const Dot thisWeek{guide_pb::task, [](Player& player) { return waits(tasks({}, player).weektasks()); }};
const Dot ever{guide_pb::chengjiu_tongyong,
               [](Player& player) { return waits(achievements({}, player).tongyongchengjiu()); }};
const Dot collected{guide_pb::chengjiu_shouji,
                    [](Player& player) { return waits(achievements({}, player).shoujichengjiu()); }};

TaskDrawResultMessage takeTask(const TaskDrawRequestMessage& asked, Player& player) {
  const int list = asked.type(), id = asked.id();
  const auto row = player.world.tables.row(tableOf(list), id);
  if ((list != daily && list != weekly) || !row) throw Refused{"没有这个任务"};
  if (taskOf(player, list, id).state() != ready) throw Refused{"现在还不能领取"};
  takenOf(player, list, id) = 1;
  auto awards = awardsOf(row.rows("awards"));
  for (auto& award : awards)
    if (list == daily && id == sweepTickets && award.id == kSweepTicket)
      award.count = player.world.tables.row("vipsweep", player.role().vip()).num("gainSweepCount");
  grant(player, awards);
  TaskDrawResultMessage result;
  result.set_type(list);
  result.set_id(id);
  return result;
}

// Those that ask for something.
void takeAll(Player& player, int list, Awards& forgotten) {
  for (const Row row : player.world.tables[tableOf(list)]) {
    if ((list == daily && row.id() <= midnightSnack) || !isOffered(player, row)) continue;
    if (taskOf(player, list, row.id()).state() != ready) continue;
    takenOf(player, list, row.id()) = 1;
    std::ranges::copy(awardsOf(row.rows("awards")), std::back_inserter(forgotten));
  }
}
const Unclaimed ofDay{Unclaimed::daily, [](Player& player, Awards& all) { takeAll(player, daily, all); }};
const Unclaimed ofWeek{Unclaimed::weekly, [](Player& player, Awards& all) { takeAll(player, weekly, all); }};

ChengjiuDrawResultMessage takeAchievement(const ChengjiuDrawRequestMessage& asked, Player& player) {
  const auto all = achievements({}, player);
  const auto& items = asked.type() == collection ? all.shoujichengjiu() : all.tongyongchengjiu();
  const auto item = std::ranges::find(items, asked.id(), [](auto& one) { return one.id(); });
  if (item == items.end()) throw Refused{"没有这个成就"};
  if (item->state() != ready) throw Refused{"现在还不能领取"};
  achieved(player, asked.id()) = 1;
  grant(player, awardsOf(player.world.tables.row("chengjiu", asked.id()).rows("awards")));
  ChengjiuDrawResultMessage result;
  result.set_type(asked.type());
  result.set_id(asked.id());
  return result;
}

const Answers registered{tasks, achievements, takeTask, takeAchievement};

}  // namespace
}  // namespace practice
