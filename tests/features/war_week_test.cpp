// A week of the country war as one captain sees it, who looks in at lunch and in the evening.
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "server/days.h"
#include "voyage.h"
#include <fmt/ranges.h>

namespace {

constexpr int kCities = 13, kMine = 1, kWild = 1111, kHome = 4, kLunch = 12, kEvening = 20;
constexpr int kGenerals[] = {10000010, 10000016, 10000003};

// play() lives a week by moving the world's clock; pass() cuts the time into steps and look()
// reads off the server's reports after each. lit_ and fought_ outlive a week, so what an earlier
// play() counted isn't counted again.
class WarWeekTest : public VoyageTest {
 protected:
  WarWeekTest() {
    if (GetParam() > 1) world.clockShift += 20 * 3600;  // the second one's weeks begin in the morning
  }

  struct Week {
    std::vector<int> most = std::vector<int>(6);  // cities of each country on its best evening
    std::vector<int> owners;                      // of the cities, at its end
    int mine = 0;                                 // cities of the player's country, on all evenings together
    int sieges = 0, byMine = 0, onMine = 0, won = 0, lost = 0;
  };

  void command(const std::string& name, const std::string& words) {
    std::istringstream rest(words);
    practice::Command::all()[name](me, rest);
  }
  // Stops one minute after the hour. An hour already gone means tomorrow's: from 20:01 to 12 is
  // -28800 seconds, plus 86400 makes 16 hours.
  void passUntil(int hour) {
    const auto now = practice::localTime(me.now());
    const int seconds = hour * 3600 + 60 - now.tm_hour * 3600 - now.tm_min * 60 - now.tm_sec;
    pass(seconds > 0 ? seconds : seconds + 86400);
  }
  // Goes in steps of twenty minutes at most, so that the cities are read at least that often: 3000
  // seconds become 1200, 1200 and 600.
  void pass(int seconds) {
    for (int step = 0; seconds > 0; seconds -= step) {
      step = std::min(seconds, 1200);
      world.clockShift += step;
      ask(GuozhanQueryRequestMessage());
      for (int id = 1; id <= kCities; ++id) look(id);
    }
  }
  // What was fought there since the last time.
  void look(int id) {
    const int64_t siege = me.number(fmt::format("war sieges {}", id));
    const auto& city = me.of<CityQueryResultMessage>(std::to_string(id));
    // Number 0 means no siege so far. emplace() tells whether the pair is new, so a siege seen in
    // many steps counts once.
    if (siege && lit_.emplace(id, siege).second) {
      ++week.sieges;
      week.byMine += city.attackcountryid() == kMine;
      week.onMine += city.defensecountryid() == kMine;
    }
    const int rounds = me.of<ZhanbaoQueryResultMessage>(std::to_string(id)).roundzhanbao_size();
    for (int n = 1; n <= rounds; ++n) {
      auto& round = me.of<ZhanbaoDetailQueryResultMessage>(fmt::format("{} {}", id, n));
      // City, siege and duel index mark a duel, so one read again at the next look adds nothing.
      for (auto& duel : round.rounds())
        if (fought_.emplace(id, siege, duel.index()).second) {
          // The result is told from the attacker's side; for a defender a won attack is a loss.
          if (isOwn(round.attack(), duel.attackfid())) ++(duel.isattackwin() ? week.won : week.lost);
          if (isOwn(round.defense(), duel.defensefid())) ++(duel.isattackwin() ? week.lost : week.won);
        }
    }
  }
  // A matching troop id isn't enough, the troop must belong to this player too.
  bool isOwn(auto& troops, const std::string& fID) {
    return std::ranges::any_of(troops,
                               [&](auto& one) { return one.fid() == fID && one.playeruid() == me.role().playeruid(); });
  }
  // New troops for those that fell, and all that are at home against whichever city lets itself be lit.
  void attack() {
    auto& home = me.of<ProduceQueryResultMessage>();
    for (int general : kGenerals)
      if (std::ranges::none_of(home.zhenrongs(), [&](auto& one) { return one.cardid() == general; }))
        command("troop", std::to_string(general));
    // Written straight into the server's record of him, not asked for: the soldiers get the stage
    // of his technology.
    for (auto& one : *home.mutable_soliders()) one.set_stage(learnt_);
    IgnitionRequestMessage ignition;
    for (auto& one : home.zhenrongs())
      if (one.state() == kHome) ignition.add_formations(one.fid());
    // From city 13 down to 7; 1 to 6 are not tried. The first fire the server accepts ends it, and
    // without a troop at home nothing is asked.
    for (int id = kCities; id > 6 && ignition.formations_size(); --id) {
      ignition.set_cityid(id);
      if (ask(ignition)) return;
    }
  }

  // The second week of a new season.
  Week play(bool fights, int level = 40) {
    week = {};
    // Day 40 counted from the start of this month is the 9th to the 12th of the next, depending on
    // the month's length.
    world.clockShift += 86400 * (40 - practice::localTime(me.now()).tm_mday);
    command("level", std::to_string(level));
    // play() is called several times on the same captain, who needs a guild only the first time.
    if (!me.role().gonghuiid()) command("guild", "海鸥夜班");
    command("country", std::to_string(kMine));
    command("crew", fmt::format("{}", fmt::join(kGenerals, " ")));
    command("train", "");
    // Level 40 gives 1 and 60 gives 5; the clamp keeps lower and higher levels within 0 to 5.
    learnt_ = std::clamp((level - 35) / 5, 0, 5);
    auto& techs = *me.of<TechQueryResultMessage>().mutable_techs();
    techs.Clear();
    for (int id = 1; id <= 6; ++id) {
      auto& one = *techs.Add();
      one.set_id(id);
      one.set_level(learnt_);
    }
    for (int day = 1; day <= 7; ++day) {
      const Week before = week;
      const auto coins = owned(me, coin::war), food = owned(me, coin::food);
      for (int visit : {kLunch, kEvening}) {
        passUntil(visit);
        if (fights) attack();
      }
      passUntil(23);
      ask(GuozhanQueryRequestMessage());
      std::string cities;
      for (auto& one : answer<GuozhanQueryResultMessage>().allcountrys()) {
        // Country ids must be 1 to 6, as most has six places.
        auto& most = week.most[size_t(one.countryid() - 1)];
        most = std::max(most, one.havecitys());
        if (one.countryid() == kMine) week.mine += one.havecitys();
        cities += std::to_string(one.havecitys());
      }
      log += fmt::format(
          "day {}: cities {}, sieges {} (by mine {}, on mine {}), duels won {} lost {}, coins {:+}, grain {:+}\n", day,
          cities, week.sieges - before.sieges, week.byMine - before.byMine, week.onMine - before.onMine,
          week.won - before.won, week.lost - before.lost, owned(me, coin::war) - coins, owned(me, coin::food) - food);
    }
    for (int id = 1; id <= kCities; ++id)
      week.owners.push_back(me.of<CityQueryResultMessage>(std::to_string(id)).countryid());
    return week;
  }
  std::vector<int> atFirst() {
    std::vector<int> owners;
    for (const Row city : world.tables["cityConfig"]) owners.push_back(city.has("home") ? city.num("home") : kWild);
    return owners;
  }

 private:
  Week week;
  int learnt_ = 0;
  std::set<std::pair<int, int64_t>> lit_;
  std::set<std::tuple<int, int64_t, int>> fought_;
};

TEST_P(WarWeekTest, EverybodyStaysAndHisTroopsCount) {
  int idle = 0, fighting = 0, won = 0, lost = 0;
  for (bool fights : {false, true, false, true}) {
    const Week now = play(fights);
    (fights ? fighting : idle) += now.mine;
    won += now.won;
    lost += now.lost;
    EXPECT_GT(now.byMine, 0) << "his country sits still";
    EXPECT_GT(now.onMine, 0);
    // At best two to seven cities: 13 / 2 + 2 is 8 in whole numbers, and the bounds are exclusive.
    EXPECT_THAT(now.most, testing::Each(testing::AllOf(testing::Gt(1), testing::Lt(kCities / 2 + 2))));
    EXPECT_NE(now.owners, atFirst()) << "a week that changed nothing";
  }
  EXPECT_GT(fighting, idle) << "evenings times cities\n" << log;
  // Whole percent over both kinds of weeks, since attacks on him count too. At least one duel is
  // needed as the divisor.
  EXPECT_THAT(100 * won / (won + lost), testing::AllOf(testing::Ge(35), testing::Le(80)));
}
INSTANTIATE_TEST_SUITE_P(Starters, WarWeekTest, testing::Values(1, 2));

}  // namespace
