// Three weeks of a captain who never pays and comes for ten minutes a day. He tries whatever there is to do; the server
// refuses what isn't possible yet. Each ladder must carry him, what it asks for must come in, and nothing may pile up. What
// he fights for must be worth a fight, and equals must be equal.
//   DAYS=60 ./check -V -R EachLadder     lets him play on, and prints his weeks
#include "arena.pb.h"
#include "equip2.pb.h"
#include "explore.pb.h"
#include "gonghui.pb.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "mail.pb.h"
#include "protect.pb.h"
#include "server/days.h"
#include "server/deeds.h"
#include "server/strength.h"
#include "shop.pb.h"
#include "task.pb.h"
#include "tower.pb.h"
#include "voyage.h"

namespace {

constexpr int kTicket = 10300001, kFeather = 10300101, kCookie = 10300102, kRoughGem = 10399001;
constexpr int kGreen = 2, kPurple = 4;
constexpr int kSoldiers = 10, kReady = 4;  // how many one may drill at a time; a troop that may set out
constexpr int kCaptain = 10000211, kCaptainFragment = 10500211;
// Compared with the type column of equipConfig. The order counts: a type up to boots is taken for
// ordinary gear in growWings() and in the closing checks.
enum Gear { weapon = 1, boots = 4, wings = 5, crystal = 6, pet = 10, gem = 20 };
const std::map<int, const char*> kShops{{2, "shopProtect"}, {3, "shopArena"}, {5, "shopGonghui"},
                                        {6, "shopGuozhan"}, {8, "shopTower"}, {9, "shopPray"}};
constexpr std::array kPlaces{1, 2, 3, 4, 6, 8, 10};  // of what is put on
constexpr std::array kCoins{coin::gold,  coin::diamond, coin::arena, coin::princess, coin::guild,
                            coin::tower, coin::pray,    coin::war,   coin::food};

// ask() tells whether the server granted a request and answer() reads its reply. Many methods here
// just ask and go on after a refusal; live() strings them into a day, and the tests then look at
// the player's stored state.
class WeeksTest : public VoyageTest {
 protected:
  int tried = 0, failed = 0;  // where he is no master yet
  int arenaWon = 0, arenaLost = 0;
  // Hands its argument back, so it can count a fight in the middle of a condition.
  bool atTheEdge(bool won) {
    ++tried;
    failed += !won;
    return won;
  }

  Row rowOf(const EquipItem& piece) { return world.tables.row("equipConfig", piece.equipid()); }
  auto gear() { return me.of<EquipBagQueryResultMessage>().equips(); }  // a copy: the bag changes under the loops

  // At five past twelve, when lunch is served.
  void nextDay() {
    const auto now = practice::localTime(me.now());
    // A day less the minutes since 12:05: at 13:05 that is 23 hours, at 10:05 it is 26, so the
    // date moves on by one.
    world.clockShift += 86400 - (now.tm_hour * 60 + now.tm_min - (12 * 60 + 5)) * 60;
    ask(FBQueryAllMapRequestMessage());
  }

  void takeGifts() {
    DailySignInDrawRequestMessage sign;
    sign.set_day(practice::localTime(me.now()).tm_mday);
    ask(sign);
    MailDrawRequestMessage letter;
    const auto letters = me.of<MailResultMessage>().mailitems();
    for (auto& one : letters) {
      letter.set_id(std::to_string(one.timestamp()));
      if (one.mailaward_size()) ask(letter);
    }
    SevenDayDrawRequestMessage day;
    for (const Row row : world.tables["sevenDayConfig"])
      for (const Row task : row.rows("tasks")) {
        day.set_day(row.id());
        day.set_type(int(task.num("taskType")));
        day.set_itemid(10000016);  // whom he takes along on the last one
        ask(day);
      }
    for (auto* table : {"dailyTask", "weekTask"}) {
      TaskDrawRequestMessage task;
      task.set_type(table[0] == 'd' ? 1 : 2);
      for (const Row row : world.tables[table]) {
        task.set_id(row.id());
        ask(task);
      }
    }
  }

  void takePrizes() {
    ChengjiuDrawRequestMessage reached;
    for (const Row row : world.tables["chengjiu"]) {
      reached.set_type(row.id() < 200 ? 1 : 2);
      reached.set_id(row.key());
      ask(reached);
    }
    RechargeAcitvityDrawRequestMessage event;
    for (const Row row : world.tables["rechargeActivityConfig"])
      for (const Row task : row.rows("child")[1].rows("items")) {
        // The id is the activity's row and the task's limit joined by an underscore. Activities
        // marked as bought are left out, since he never pays.
        event.set_id(fmt::format("{}_{}", row.id(), task.num("limit")));
        if (!row.num("bought")) ask(event);
      }
  }

  // Onward where the road is new, else where it is longest.
  void sail() {
    // Stages lost in this outing. They aren't tried again until the next call, which starts with
    // an empty set.
    std::set<int> closed;
    for (int runs = 0; runs < 15; ++runs) {
      FBItem next;
      for (auto& map : me.of<FBQueryAllMapResultMessage>().mapinfo())
        for (auto& one : map.fbitem()) {
          const auto row = world.tables.row("fbInfo", one.fbid());
          const bool open =
              one.done() > 0 && row.num("levelLimit") <= me.role().level() && !closed.contains(one.fbid());
          // A stage without stars takes the place of whatever was chosen before, one with stars
          // only that of another with stars. So the last new stage wins, and without a new one the
          // last he can afford.
          if (open && row.num("costTili") <= me.role().tili() && (!next.fbid() || !one.star() || next.star()))
            next = one;
        }
      if (!next.fbid()) break;
      FBSweepRequestMessage sweep;
      sweep.set_fbid(next.fbid());
      // With three stars all remaining runs are asked for at once. If that is refused, the stage
      // is fought once instead.
      sweep.set_sweepcount(next.done());
      if (next.star() == 3 && ask(sweep)) continue;
      const bool won = fight(next.fbid());
      if (!won) closed.insert(next.fbid());
      if (next.star() < 3) atTheEdge(won);
      openChests(world.tables.row("fbInfo", next.fbid()).num("mapID"));
    }
  }

  // The crew

  void grow() {
    CaptainAwakenBuildRequestMessage captain;
    captain.set_cardid(kCaptain);
    // The captain's awakening is asked for only above level 28 and until it is done. As long as it
    // is refused he saves, and the diamond draw below is left out.
    const bool saves = me.role().level() > 28 && !me.role().captainawakenid() && !ask(captain);
    draw();
    ask(UseAllTreasureRequestMessage());
    if (!saves) ask(ChoukaDiamondChooseRequestMessage());
    hire();
    // Those who lack only levels for a rise get their soup before feed() hands out the rest.
    feedWhoCanRise();
    feed();
    rise();
    bool waits = false;  // with all but the gold
    for (auto& card : crew()) {
      CardStageUpRequestMessage up;
      up.set_carduid(card.carduid());
      // |= doesn't short-circuit, so each card is asked. The error is read only after a refusal;
      // one about gold makes him skip strengthen() below and keep the gold for that rise.
      waits |= !ask(up) && answer<ErrorMessage>().msg() == "金币不足";
    }
    EquipSuipianComposeRequestMessage whole;
    const auto fragments = me.of<EquipSuipianBagQueryResultMessage>().suipians();
    for (auto& heap : fragments) {
      whole.set_equipsuipian(heap.equipsuipianid());
      ask(whole);
    }
    wearBetter();
    growWings();
    growPets();
    growStones();
    if (!waits) strengthen();
    lineUp();
  }
  void feedWhoCanRise() {
    for (auto& card : crew()) {
      const auto step = world.tables.row("cardStageUpConfig", card.stage());
      const int fragments = world.tables.row("cardInfo", card.cardid()).num("suipianID");
      // Soup goes only where the level is the last thing missing: purple at least, below the
      // step's level limit, and with enough fragments.
      if (card.colorid() < kPurple || card.cardlevel() >= step.num("levelLimit")) continue;
      if (owned(me, fragments) < step.num("needCardSuipianNum")) continue;
      CardProRequestMessage soup;
      soup.set_carduid(card.carduid());
      soup.set_zhongjingyandannum(int(owned(me, 10300005)));
      ask(soup);
    }
  }
  void wearBetter() {
    // The strongest choose first. Pieces are tried in any place, as the server refuses what
    // doesn't fit.
    for (auto* card : strongest())
      for (int place : kPlaces) {
        int worn = 0;
        for (auto& piece : gear())
          if (piece.onwhichcard() == card->carduid() && piece.pos() == place) worn = rowOf(piece).num("colorID");
        EquipPutOnRequestMessage on;
        on.set_carduid(card->carduid());
        on.set_topos(place);
        for (auto& piece : gear()) {
          if (!piece.onwhichcard().empty() || rowOf(piece).num("colorID") <= worn) continue;
          on.set_equipuid(piece.equipuid());
          // Raised after each success, so only a better colour follows: with 2 worn and 3, 3, 4 in
          // the bag he puts on the first 3, skips the second and ends with the 4.
          if (ask(on)) worn = rowOf(piece).num("colorID");
        }
      }
  }
  void growWings() {
    for (auto* card : strongest()) {
      EquipChibangBuildRequestMessage sew;
      sew.set_carduid(card->carduid());
      sew.set_chibangid(world.tables.row("cardInfo", card->cardid()).num("beishiID"));
      ask(sew);
    }
    for (auto& piece : gear()) {
      if (rowOf(piece).num("type") != wings) continue;
      EquipChibangColorUpRequestMessage up;
      up.set_equipuid(piece.equipuid());
      ask(up);
      EquipBeishiLevelUpRequestMessage meal;
      meal.set_equipuid(piece.equipuid());
      // Up to four spare green pieces without a gem. The bag is read anew for each pair of wings,
      // so what the last meal used up isn't offered again.
      for (auto& food : gear())
        if (food.onwhichcard().empty() && !food.stoneid() && rowOf(food).num("type") <= boots &&
            rowOf(food).num("colorID") == kGreen && meal.consumeequipuidlist_size() < 4)
          meal.add_consumeequipuidlist(food.equipuid());
      ask(meal);
    }
  }
  void growPets() {
    for (auto& piece : gear()) {
      if (rowOf(piece).num("type") != pet || piece.onwhichcard().empty()) continue;
      PetAdvancedRequestMessage up;
      up.set_equipuid(piece.equipuid());
      ask(up);
    }
    EquipSellRequestMessage rest;
    // Read after the advances, and sold in one request: what nobody wears and is below purple.
    for (auto& piece : gear())
      if (rowOf(piece).num("type") == pet && rowOf(piece).num("colorID") < kPurple && piece.onwhichcard().empty())
        rest.add_equips(piece.equipuid());
    ask(rest);
  }
  void growStones() {
    StoneComposeRequestMessage make;
    make.set_consumtype(1);
    // Each heap of rough gems is named four times, for four gems out of it. The request is then
    // repeated unchanged until the server refuses; with no rough gems it is never sent.
    for (auto& heap : me.of<ItemBagQueryResultMessage>().items())
      for (int i = 0; i < 4 && heap.itemid() == kRoughGem; ++i) make.add_consumestoneuidlist(heap.itemuid());
    while (make.consumestoneuidlist_size() && ask(make)) {
    }
    for (auto& stone : gear()) {
      if (rowOf(stone).num("type") != gem) continue;
      StoneToEquipRequestMessage in;
      in.set_stoneuid(stone.equipuid());
      // Each gem goes into the first worn piece that takes it. Rereading the bag for each gem
      // keeps pieces filled a moment ago out of the choice.
      for (auto& piece : gear()) {
        in.set_equipuid(piece.equipuid());
        if (!piece.onwhichcard().empty() && !piece.stoneid() && ask(in)) break;
      }
    }
    EquipSparComposeRequestMessage cast;
    cast.set_type(1);
    for (auto& piece : gear()) {
      cast.set_id(piece.equipid());
      if (rowOf(piece).num("colorID") == kPurple && piece.onwhichcard().empty()) ask(cast);
    }
  }

  // Rooms

  void visitRooms() {
    if (ask(ArenaQueryRequestMessage()) && answer<ArenaQueryResultMessage>().playersimpleinfo_size()) {
      const auto& ahead = answer<ArenaQueryResultMessage>().playersimpleinfo();
      ArenaStartFightRequestMessage rival;
      // The weakest of those offered. min_element needs at least one, which the condition above
      // makes sure of.
      rival.set_playeruid(std::ranges::min_element(ahead, {}, &PlayerSimpleInfo::zhanli)->playeruid());
      if (ask(rival)) (answer<ArenaFightOverResultMessage>().success() ? arenaWon : arenaLost)++;
    }
    ExploreStartFightRequestMessage trip;
    for (int map = 1; map <= 4; ++map) {
      trip.set_systemid(1000 + map);
      trip.set_fbid(10710001 + 100 * map);
      ask(trip);
    }
    climb();
    guard();
    PrayExchangeRequestMessage well;
    well.set_type(1);
    // A fragment's last five digits name its hero: 10500211 % 100000 is 211, which gives 10000211,
    // the captain. Only heroes below purple go into the well.
    for (auto& heap : me.of<CardSuipianBagQueryResultMessage>().cardsuipian())
      if (world.tables.row("cardInfo", 10000000 + heap.cardsuipianid() % 100000).num("colorID") < kPurple)
        well.add_consumeuid(std::to_string(heap.cardsuipianid()));
    if (me.role().level() >= 30) ask(well);
    GHJoinRequestMessage guild;
    guild.set_ghid(2);
    // ask() stands last, so the clock moves a minute only when he has just been let in.
    if (me.role().level() >= 16 && !me.role().gonghuiid() && ask(guild)) world.clockShift += 60;
    ask(GHQueryRequestMessage());
    GHCheckInRequestMessage roll;
    roll.set_type(1);
    ask(roll);
    ask(GuozhanQueryRequestMessage());
    TechLevelUpRequestMessage learn;
    for (int tech = 1; tech <= 6; ++tech) {
      learn.set_techid(tech);
      ask(learn);
    }
    wage();
  }
  // All grain for soldiers, five of them behind each hero, and a fire at whatever city they may attack.
  void wage() {
    const auto& home = me.of<ProduceQueryResultMessage>();
    ProduceRequestMessage drill;
    // Highest rank first; lower ranks get what grain is left. Whole numbers: 250 grain at a price
    // of 40 would drill 6, and never more than 10 are asked for.
    for (int rank = 5; rank >= 0; --rank) {
      drill.set_id(fmt::format("10000032_{}", rank));
      const auto price = world.tables.row("soldierTypeConfig", drill.id()).num("foodCost");
      drill.set_num(int(std::min<int64_t>(kSoldiers, owned(me, coin::food) / price)));
      ask(drill);
    }
    for (auto* card : strongest()) {
      MakeFormationRequestMessage troop;
      troop.add_carduid(card->carduid());
      troop.add_cardpos(5);
      // A soldier with a troop id already marches with an earlier hero. The size counts the hero
      // too, so more than five means five soldiers.
      for (auto& soldier : home.soliders()) {
        if (!soldier.fid().empty() || troop.carduid_size() > 5) continue;
        constexpr std::array kAround{0, 1, 2, 3, 4, 6};
        // Sizes 1 to 5 give places 1, 2, 3, 4 and 6, around the hero on 5; entry 0 is never
        // reached. The place has to be added before the id, which would raise the size.
        troop.add_cardpos(kAround[size_t(troop.carduid_size())]);
        troop.add_carduid(soldier.carduid());
      }
      ask(troop);
    }
    IgnitionRequestMessage fire;
    for (auto& troop : home.zhenrongs())
      if (troop.state() == kReady) fire.add_formations(troop.fid());
    for (const Row city : world.tables["cityConfig"]) {
      fire.set_cityid(city.id());
      if (ask(fire)) break;
    }
  }
  // The princess, as long as he can.
  void guard() {
    if (me.role().level() < 18) return;
    lineUp(3);
    ask(ProtectResetRequestMessage());
    // Ends at the first wave that is refused or lost. A wave counts as held when its award may be
    // drawn; a refused one isn't tallied.
    for (bool holds = true; holds && ask(ProtectQueryRequestMessage());) {
      ProtectStartFightRequestMessage wave;
      wave.set_gate(answer<ProtectQueryResultMessage>().curgate());
      holds = ask(wave) && atTheEdge(ask(ProtectDrawAwardRequestMessage()));
    }
  }
  void climb() {
    if (me.role().level() < 24) return;
    ask(TowerResetRequestMessage());
    ask(TowerSweepRequestMessage());
    for (bool up = true; up && ask(TowerQueryRequestMessage());) {
      const auto now = answer<TowerQueryResultMessage>();
      AddAttributeRequestMessage blessing;
      blessing.set_needstar(3);
      if (now.attributeidarray_size()) blessing.set_attributeid(now.attributeidarray(0));
      if (now.isneedaddattribute()) ask(blessing);
      TowerFightRequestMessage floor;
      floor.set_layer(now.currentlayer());
      floor.set_star(1);
      up = ask(floor) && atTheEdge(answer<TowerFightResultMessage>().success());
    }
  }
  // Whatever his coins can buy, the dearest first.
  void shop() {
    for (auto& [type, table] : kShops) {
      ShopQueryRequestMessage look;
      look.set_type(type);
      if (!ask(look)) continue;
      auto goods = answer<ShopQueryResultMessage>().shopitems();
      // Sorts a copy of the offer by price. Each item is ordered once, so cheaper ones get the
      // coins the dearer ones left.
      std::ranges::stable_sort(goods, std::greater(),
                               [&](auto& item) { return world.tables.row(table, item.id()).num("needItemNum"); });
      ShopBuyRequestMessage order;
      order.set_type(type);
      for (auto& item : goods) {
        order.set_id(item.id());
        ask(order);
      }
    }
  }

  // Gifts and growth come twice: before the fights to use what is waiting, afterwards for what the
  // day has earned. nextDay() has to be first, as the rest depends on the date.
  void live() {
    nextDay();
    takeGifts();
    grow();
    sail();
    visitRooms();
    shop();
    takeGifts();
    takePrizes();
    grow();
  }
  // What has changed since the last time.
  void tellWeek(int week) {
    const std::array sums{int64_t(tried),     int64_t(failed), int64_t(arenaWon),
                          int64_t(arenaLost), had(coin::gold), had(coin::diamond)};
    auto now = sums;
    // exchange() stores the new sum and returns the old: with 25 told before and 40 now, 15 is
    // printed and 40 remembered.
    for (size_t i = 0; i < now.size(); ++i) now[i] -= std::exchange(told_[i], sums[i]);
    const auto pets = std::ranges::count_if(
        gear(), [this](auto& one) { return rowOf(one).num("type") == pet && one.onwhichcard().empty(); });
    fmt::print(
        "week {:>2}: level {}, power {}, {} of {} hard fights lost, arena {}:{}, {} gold, {} diamonds, {} spare pets\n",
        week, me.role().level(), me.role().zhanli(), now[1], now[0], now[2], now[3], now[4], now[5], pets);
  }

  // What has come in altogether, spent or not, while owned() is what is left.
  int64_t had(int id) { return practice::counted(me, practice::deed::gained, id); }
  // The experience in so many bowls of each soup.
  int64_t soup(auto&& bowls) {
    int64_t sum = 0;
    for (int id : kSoups) sum += bowls(id) * world.tables.row("wupingConfig", id).num("number");
    return sum;
  }
  // The highest value among worn pieces, 0 if there are none. Callers return 0 for pieces they
  // don't mean.
  int best(auto&& of) {
    int most = 0;
    for (auto& one : gear())
      if (!one.onwhichcard().empty()) most = std::max(most, int(of(one)));
    return most;
  }

 private:
  std::array<int64_t, 6> told_{};
};

TEST_P(WeeksTest, EachLadderCarriesAndNothingPilesUp) {
  std::map<int, int64_t> before;
  const auto cooked = [this](int id) { return had(id); };
  int64_t soupBefore = 0;
  const char* asked = std::getenv("DAYS");
  for (int day = 1; day <= 21; ++day) {
    live();
    if (asked && day % 7 == 0) tellWeek(day / 7);
    log +=
        fmt::format("day {}: level {}, power {}, {}\n", day, me.role().level(), me.role().zhanli(), me.role().coin());
    // Totals after two weeks are kept, so the third alone can be measured below.
    if (day == 14) {
      EXPECT_GE(me.of<FBQueryAllMapResultMessage>().mapinfo_size(), 4) << "the fourth chapter within a fortnight\n"
                                                                       << log;
      for (int coin : kCoins) before[coin] = had(coin);
      soupBefore = soup(cooked);
    }
  }
  for (int coin : kCoins) {
    // Income of the last seven days. Holding more than two such weeks' worth counts as piling up:
    // with 500 earned, 1000 still passes and 1001 does not.
    const int64_t week = had(coin) - before[coin];
    const auto name = world.tables.row("jingqianItem", coin).text("itemName");
    EXPECT_GT(week, 0) << name << " comes from nowhere";
    EXPECT_LE(owned(me, coin), 2 * week) << name << " piles up";
  }
  EXPECT_LE(soup([this](int id) { return owned(me, id); }), soup(cooked) - soupBefore) << "soup piles up";
  for (int food : {kFeather, kCookie, kRoughGem, kTicket, 10300003, 10300004, 10300005, 10300006, kCaptainFragment})
    EXPECT_GT(had(food), 0) << food << " comes from nowhere";

  const auto* leader = strongest().front();
  EXPECT_GE(leader->colorid(), kPurple);
  EXPECT_GE(leader->cardlevel(), me.role().level() - 3);
  int64_t towardsRises = 0;  // fragments of those who can use them, and what was used
  // Ten for each stage plus the fragments in hand, so one purple hero at stage 1 passes, and so do
  // ten saved fragments.
  for (auto& one : crew())
    if (one.colorid() >= kPurple)
      towardsRises += 10 * one.stage() + owned(me, world.tables.row("cardInfo", one.cardid()).num("suipianID"));
  EXPECT_GE(towardsRises, 10);
  EXPECT_GE(best([&](auto& one) { return rowOf(one).num("type") <= boots ? one.level() : 0; }), me.role().level() - 3);
  EXPECT_GE(best([&](auto& one) { return rowOf(one).num("type") <= boots ? rowOf(one).num("colorID") : 0; }), kPurple);
  EXPECT_TRUE(std::ranges::any_of(crew(), [](auto& one) { return one.talenta() > 0; })) << "talents";
  EXPECT_EQ(me.role().captainawakenid(), kCaptain);
  EXPECT_TRUE(std::ranges::any_of(me.of<TechQueryResultMessage>().techs(), [](auto& one) { return one.level() > 0; }))
      << "technology";
  EXPECT_GE(best([&](auto& one) { return rowOf(one).num("type") == crystal ? 1 : 0; }), 1) << "crystals";
  EXPECT_GE(best([&](auto& one) { return one.stoneid() ? 1 : 0; }), 1) << "gems";
  EXPECT_GE(best([&](auto& one) { return rowOf(one).num("type") == wings ? one.level() : 0; }), 2) << "wings";
  EXPECT_GE(best([&](auto& one) { return rowOf(one).num("type") == pet ? one.color() : 0; }), 3) << "pets";
  EXPECT_GE(me.of<TowerQueryResultMessage>().historystar(), 6) << "the mine";
  // Of 200 hard fights at least 4 and at most 40 may be lost. Whole division makes the lower bound
  // 0 under 50 fights.
  EXPECT_GE(failed, tried / 50) << "of " << tried << " fights: nothing to grow for";
  EXPECT_LE(failed, tried / 5) << "of " << tried << " fights: too hard";

  // Runs only with DAYS set, which also keeps atoi() from a null pointer. The checks are already
  // done, so longer play doesn't change them.
  for (int day = 22; asked && day <= std::atoi(asked); ++day) {
    live();
    if (day % 7 == 0) tellWeek(day / 7);
  }
}

// Captains of the same strength meet, at each level and in both parts.
TEST_P(WeeksTest, EqualsFightForFifteenRoundsAtMostAndEachWinsHalf) {
  constexpr int kRivals = 6;
  int won = 0, all = 0;
  for (int level = 10; level <= 60; level += 10) {
    int late = 0, here = 0;
    for (auto& one : world.captains()) {
      if (std::abs(one.level - level) > 1) continue;
      for (auto* other : practice::equalsOf(me, one.power, kRivals)) {
        if (other == &one) continue;
        // Each pair meets twice with the sides changed, so a stronger partner helps attack and
        // defence alike.
        for (auto [attacker, defender] : {std::pair(&one, other), std::pair(other, &one)}) {
          // The running number makes a different seed for each fight of a level, yet the same ones
          // on each run.
          const auto fight = practice::duel(me, attacker->crew, defender->crew, uint32_t(++here * GetParam()));
          late += fight.hurtround_size() > 15;
          won += practice::won(fight);
        }
      }
    }
    EXPECT_LE(late, here / 5) << "of " << here << " fights at level " << level;
    all += here;
  }
  EXPECT_NEAR(double(won) / all, 0.5, 0.08) << "attackers";
}

TEST_P(WeeksTest, WhoIsStrongerThanEverybodyHasEqualsTheNextDay) {
  const int power = world.captains().front().power * 2;
  // Set straight into his record. The new day gives the server the chance to provide equals,
  // within a tenth of his power.
  me.role().set_zhanli(power);
  nextDay();
  for (auto* one : practice::equalsOf(me, power, 8)) {
    EXPECT_NEAR(one->power, power, power / 10);
    int shown = 0;
    for (auto& hero : one->crew) shown += practice::dressed(world.tables, hero).card.zhandouli();
    EXPECT_EQ(shown, one->power) << "what others see is what he fights with";
  }
}
INSTANTIATE_TEST_SUITE_P(Starters, WeeksTest, testing::Values(1));

}  // namespace
