// What is given for coming: the month's calendar, four gifts for time in the game, and the first seven days.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "deeds.h"
#include "dots.h"
#include "goods.h"
#include "huodong.pb.h"
#include "world.h"

namespace practice {
namespace {

// The calendar

int daysIn(const std::tm& month) {
  // mktime turns day 0 of the following month into the last day of this one: for February 2024 it
  // gets March 0 and gives 29. December works too, as month 12 rolls over into January of the next
  // year.
  std::tm last{};
  last.tm_year = month.tm_year;
  last.tm_mon = month.tm_mon + 1;
  // Noon keeps an hour's shift for summer time from moving the result to another day.
  last.tm_hour = 12;  // day 0 of the next one
  std::mktime(&last);
  return last.tm_mday;
}

// One bit for each day of its month.
int64_t& signedDays(Player& player, const std::tm& date) {
  // Months are numbered through, so December 2024 is 1499 and January 2025 is 1500. Each month has
  // its own number and starts without signed days, with nothing to reset.
  return player.number(fmt::format("signed {}", date.tm_year * 12 + date.tm_mon));
}
// Bit 5 stands for the 5th; bit 0 stays unused.
bool isSigned(int64_t days, int day) { return days >> day & 1; }

// These values go to the client as the state of a day, so their order is fixed.
enum { waits, today, taken };

DailySignInQueryResultMessage calendar(const DailySignInQueryRequestMessage&, Player& player) {
  const auto date = localTime(player.now());
  const int64_t done = signedDays(player, date);
  DailySignInQueryResultMessage result;
  result.set_month(date.tm_mon + 1);
  for (int day = 1; day <= daysIn(date); ++day) {
    const Row row = player.world.tables.row("signIn", day);
    auto& one = *result.add_dailysignin();
    for (auto& award : awardsOf(row.rows("awards"))) show(award, &one);
    one.set_day(day);
    one.set_doublevip(row.num("doubleVip"));
    // `taken` is tested first, so today's square changes once it is signed. A day that was missed
    // shows `waits`, just like one still to come.
    one.set_state(isSigned(done, day) ? taken : day == date.tm_mday ? today : waits);
  }
  return result;
}

DailySignInDrawResultMessage signIn(const DailySignInDrawRequestMessage& asked, Player& player) {
  const auto date = localTime(player.now());
  auto& done = signedDays(player, date);
  // Missed days can't be made up. The check also keeps the shift below within 1 to 31, whatever
  // day the request names.
  if (asked.day() != date.tm_mday) throw Refused{"只能领取今天的签到奖励"};
  if (isSigned(done, asked.day())) throw Refused{"今天已经签到过了"};
  // The 64-bit one matters for the 31st, whose bit doesn't fit in a signed int. `done` refers to
  // the player's record, so this line already saves the signature.
  done |= int64_t(1) << asked.day();
  const Row row = player.world.tables.row("signIn", asked.day());
  auto awards = awardsOf(row.rows("awards"));
  // Zero means that the day has no doubling. With doubleVip 3, an award of 50 is 100 from VIP 3
  // upwards and 50 below.
  const int64_t vip = row.num("doubleVip");
  if (vip && player.role().vip() >= vip)
    for (auto& award : awards) award.count *= 2;
  grant(player, awards);
  DailySignInDrawResultMessage result;
  result.set_day(asked.day());
  return result;
}

const Dot notSignedYet{guide_pb::qiandao, [](Player& player) {
                         const auto date = localTime(player.now());
                         return !isSigned(signedDays(player, date), date.tm_mday);
                       }};

// Gifts for time in the game. Taking one starts the clock of the next.

constexpr int kTiers = 4;
// Sent to the client as numbers, so the order matters here as well.
enum { locked, ready, running, received };

int64_t& tiersTaken(Player& player) { return player.daily("online gifts"); }
// The reading of onlineToday, in seconds, when the last gift was taken; the next gift's time is
// measured from it.
int64_t& tierBegan(Player& player) { return player.daily("online gift began"); }
bool isReady(Player& player, int tier) {
  const Row row = player.world.tables.row("onlineAwardConfig", tier);
  // A tier without a row isn't ready, which also covers an index beyond the table. If the last
  // gift was taken at 400 seconds and the next needs 10 minutes, it is ready at 1000.
  return row && onlineToday(player) - tierBegan(player) >= row.num("minute") * 60;
}

OnlineAwardQueryResultMessage gifts(const OnlineAwardQueryRequestMessage&, Player& player) {
  OnlineAwardQueryResultMessage result;
  const int64_t had = tiersTaken(player);
  for (int tier = 1; tier <= kTiers; ++tier) {
    auto& one = *result.add_list();
    one.set_index(tier);
    // With one gift taken, tier 1 is `received`, tier 2 is `ready` or `running`, and tiers 3 and 4
    // are `locked`.
    one.set_state(tier <= had ? received : tier > had + 1 ? locked : isReady(player, tier) ? ready : running);
  }
  // Despite its name, this is the time since the last gift was taken, not the whole day's.
  result.set_totaltime(onlineToday(player) - tierBegan(player));
  return result;
}

OnlineAwardDrawResultMessage takeGift(const OnlineAwardDrawRequestMessage& asked, Player& player) {
  // Only the tier right after the last one taken passes, so gifts can be neither skipped nor taken
  // twice.
  if (asked.index() != tiersTaken(player) + 1 || !isReady(player, asked.index())) throw Refused{"现在还不能领取"};
  ++tiersTaken(player);
  // Starts from now, not from when the gift became ready, so time spent waiting beyond it doesn't
  // count for the next tier.
  tierBegan(player) = onlineToday(player);
  const Row row = player.world.tables.row("onlineAwardConfig", asked.index());
  grant(player, row.num("itemID"), row.num("itemNum"));
  return {};
}

// The first seven days, and three more to take what they brought.

constexpr int kDays = 7, kDaysToTake = 10, kTenthsOfYuan = 10;
// Unlike the types in kOfItsDay, these read the running totals of their deeds.
enum { comingIn = 1, charging = 2 };  // tasks that count beyond their day

// The first call fixes day 1, since zero means not set yet. If that was day 100, day 106 gives 7
// and day 110 gives 11, when it is all over. A first day that lies ahead of today counts as day 1.
int sevenDay(Player& player) {
  auto& first = player.number("first of seven days");
  if (!first) first = player.today();
  return std::max(1, player.today() - int(first) + 1);
}

int64_t& takenOf(Player& player, int day, int64_t type) {
  // Keyed by day and type, because the same type may be a task on several days.
  return player.number(fmt::format("seven days {} {}", day, type));
}

// What counts only on its own day can be taken on those that follow.
constexpr std::pair<int, Deed> kOfItsDay[] = {
    {3, deed::strengthened}, {4, deed::wonStage}, {5, deed::wonArena}, {6, deed::fedHero}, {7, deed::drew}};
int64_t& doneOn(Player& player, int day, int64_t type) {
  return player.number(fmt::format("done on seven days {} {}", day, type));
}
const OnDeed onItsDay([](Player& player, Deed deed, int, int64_t count) {
  const auto its = std::ranges::find(kOfItsDay, deed, &std::pair<int, Deed>::second);
  if (its == std::end(kOfItsDay)) return;
  // The deed goes to the day that is running now, whether or not that day has such a task: a stage
  // won on day 2 adds to "done on seven days 2 4". After day 7 nothing more is added.
  if (const int day = sevenDay(player); day <= kDays) doneOn(player, day, its->first) += count;
});

int64_t progress(Player& player, int day, int64_t type) {
  // Tasks of later days show no progress, so they can't be taken ahead of time.
  if (day > sevenDay(player)) return 0;
  if (type == comingIn) return counted(player, deed::cameIn);
  // Charges are counted in diamonds, so the rate turns them back into money: 6 yuan at 10 diamonds
  // each are 60, and 60 * 10 / 10 gives 60 tenths. Multiplying first keeps the fractions.
  if (type == charging) return counted(player, deed::charged) * kTenthsOfYuan / player.world.prices.perYuan;
  const auto its = std::ranges::find(kOfItsDay, type, &std::pair<int, Deed>::first);
  if (its == std::end(kOfItsDay)) return 0;
  const int64_t today = day == sevenDay(player) ? countedToday(player, its->second) : 0;  // all that older records have
  // Both count the same deeds, so the larger one is taken; a sum would count them twice.
  return std::max(today, doneOn(player, day, type));
}

SevenDayTaskSturct stateOf(Player& player, int day, const Row& task) {
  const int64_t type = task.num("taskType"), total = task.num("total"),
                done = std::min(total, progress(player, day, type));
  SevenDayTaskSturct one;
  one.set_type(int(type));
  one.set_done(int(done));
  one.set_total(int(total));
  // 2 is taken, 1 can be taken, 0 is unfinished. A task with a total of zero can't become ready,
  // though `done` equals it.
  one.set_state(takenOf(player, day, type) ? 2 : total && done >= total ? 1 : 0);
  return one;
}

SevenDayQueryResultMessage sevenDays(const SevenDayQueryRequestMessage&, Player& player) {
  SevenDayQueryResultMessage result;
  // Worked back from the index, so it follows the lower limit in sevenDay. With today 106 and
  // index 7, first is 100, the tasks run until day 107 and the taking until day 110.
  const int index = sevenDay(player), first = player.today() - index + 1;
  result.set_index(index);
  result.set_overtime(int(secondsUntil(player, first + kDays)));
  result.set_drawovertime(int(secondsUntil(player, first + kDaysToTake)));
  for (int day = 1; day <= kDays; ++day) {
    auto& one = *result.add_days();
    one.set_day(day);
    for (const Row task : player.world.tables.row("sevenDayConfig", day).rows("tasks"))
      *one.add_tasks() = stateOf(player, day, task);
  }
  return result;
}

// On the last day the player chooses one of the heroes on offer.
Awards chosen(const Awards& offer, int hero) {
  // Only an id from the offer is accepted, and the award comes from the table, not from the
  // request.
  for (auto& award : offer)
    if (award.id == hero) return {award};
  throw Refused{"请选择一位英雄"};
}

// The choice for a player who made none: the first hero he doesn't own, or the first on offer if
// he has them all. The offer mustn't be empty.
Award firstNew(Player& player, const Awards& offer) {
  const auto unknown = std::ranges::find_if(offer, [&](auto& award) { return !owned(player, award.id); });
  return unknown == offer.end() ? offer[0] : *unknown;
}

const Dot reached{guide_pb::sevenday, [](Player& player) {
                    if (sevenDay(player) > kDaysToTake) return false;
                    const auto result = sevenDays({}, player);
                    return std::ranges::any_of(result.days(), [](auto& day) {
                      return std::ranges::any_of(day.tasks(), [](auto& task) { return task.state() == 1; });
                    });
                  }};

SevenDayDrawResultMessage takeTask(const SevenDayDrawRequestMessage& asked, Player& player) {
  if (sevenDay(player) > kDaysToTake) throw Refused{"活动已经结束"};
  for (const Row task : player.world.tables.row("sevenDayConfig", asked.day()).rows("tasks")) {
    if (task.num("taskType") != asked.type()) continue;
    // This one test refuses unfinished tasks, those already taken and those of days to come.
    if (stateOf(player, asked.day(), task).state() != 1) throw Refused{"现在还不能领取"};
    auto awards = awardsOf(task.rows("awards"));
    // Must come before the task is marked: chosen throws on a wrong hero, and the player can then
    // ask again.
    if (asked.day() == kDays) awards = chosen(awards, asked.itemid());
    takenOf(player, asked.day(), asked.type()) = 1;
    grant(player, awards);
    SevenDayDrawResultMessage result;
    show(awards, result.mutable_awards());
    return result;
  }
  throw Refused{"没有这个任务"};
}

// When the days are over, what he hasn't taken comes all the same.
const Unclaimed left{Unclaimed::daily, [](Player& player, Awards& forgotten) {
                       // Works only while the flag is still set. Once `offered` below has cleared
                       // it, forgotten tasks are no longer collected, so this has to run first.
                       if (!player.role().isshowsevenday() || sevenDay(player) <= kDaysToTake) return;
                       for (int day = 1; day <= kDays; ++day)
                         for (const Row task : player.world.tables.row("sevenDayConfig", day).rows("tasks")) {
                           if (stateOf(player, day, task).state() != 1) continue;
                           // Marked at once, so that a second run finds state 2 and doesn't hand
                           // the awards out again.
                           takenOf(player, day, task.num("taskType")) = 1;
                           auto awards = awardsOf(task.rows("awards"));
                           if (day == kDays && !awards.empty()) awards = {firstNew(player, awards)};
                           std::ranges::copy(awards, std::back_inserter(forgotten));
                         }
                     }};
const OnDate offered{[](Player& player) { player.role().set_isshowsevenday(sevenDay(player) <= kDaysToTake); }};
// He came on board while a clock was far ahead.
const OnNewDay clockIsRight{[](Player& player) {
  auto& first = player.number("first of seven days");
  // With a first day of 400 and today 100, sevenDay would stay at 1 for 300 days. Setting 99 makes
  // today the second day, and the count moves on from there.
  if (first > player.today() && daysInARow(player) > 1) first = player.today() - 1;
}};
const Answers registered{calendar, signIn, gifts, takeGift, sevenDays, takeTask};

}  // namespace
}  // namespace practice
