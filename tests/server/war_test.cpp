/*
 * Plays the war of the countries: a guild joins a country for a season, sends troops against
 * cities and gains or loses by it. Seasons, marches and rounds of a siege follow the server's
 * clock, so tests move it and then ask for the war, the city or the barracks again. A troop's
 * state tells where it is, and a beaten one leaves only a fallen general. The fixture gives the
 * player a guild in country 1 and two troops of his own.
 */
#include "fixture.h"
#include "account.pb.h"
#include "fight.pb.h"
#include "gonghui.pb.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"

using namespace testing;

namespace {

struct WarTest : PracticeTest {
  WarTest() {
    useWorld();
    line = play();
    for (auto* one :
         std::initializer_list<const char*>{"level 40", "guild 海鸥夜班", "country 1", "crew 10000010 10000016",
                                            "train", "troop 10000010", "troop 10000016"})
      server->command(one);
  }
  GuozhanQueryResultMessage war() { return line->ask<GuozhanQueryResultMessage>(GuozhanQueryRequestMessage()); }
  CityQueryResultMessage city(int id) {
    CityQueryRequestMessage asked;
    asked.set_cityid(id);
    return line->ask<CityQueryResultMessage>(asked);
  }
  ZhanbaoQueryResultMessage reports(int id) {
    ZhanbaoQueryRequestMessage asked;
    asked.set_cityid(id);
    return line->ask<ZhanbaoQueryResultMessage>(asked);
  }
  // On a line of its own: what was pushed before lies in the other's way.
  ProduceQueryResultMessage barracks() {
    line = play();
    return line->ask<ProduceQueryResultMessage>(ProduceQueryRequestMessage());
  }
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  std::unique_ptr<Line> line;
};

TEST_F(WarTest, AGuildChoosesItsCountryOnceASeason) {
  const auto told = war();
  // Type 3 is the answer to a guild that has a country in the running season; any other means that
  // it has yet to choose.
  EXPECT_EQ(told.type(), 3);
  EXPECT_EQ(told.mycountryinfo().countryid(), 1);
  EXPECT_EQ(told.mycountryinfo().havecitys(), 2);
  EXPECT_EQ(told.allcitys_size(), 13);
  JoinGuozhanRequestMessage other;
  other.set_countryid(2);
  EXPECT_FALSE(refused(other).empty());
  // No month is longer than 31 days, so this lands in another one on whatever day the test runs.
  server->command("day +31");
  EXPECT_NE(war().type(), 3) << "a new season";
}

TEST_F(WarTest, ASeasonGoesOnAfterAMomentOfTheNext) {
  server->command("siege 8 1");
  // The city is asked before each step and the loop ends once state 4 shows that the siege is
  // over. The limit of 20 keeps a siege that won't end from hanging the test.
  for (int i = 0; i < 20 && city(8).state() != 4; ++i) server->command("clock +61");
  const int cities = war().mycountryinfo().havecitys();
  // A short look into the next season and back must not wipe the running one, so the number of
  // cities has to be what it was.
  server->command("day +30");
  EXPECT_NE(war().type(), 3);
  server->command("day -30");
  EXPECT_EQ(war().type(), 3);
  EXPECT_EQ(war().mycountryinfo().havecitys(), cities);
  server->command("day +30");
  EXPECT_NE(war().type(), 3) << "now it is over";
}

// Nobody has merits on the first day of a season, and everybody some by its middle.
TEST_F(WarTest, MeritsBeginAnewForAll) {
  // Adds the guild's own list and the ranking of persons. A player may be counted in both, which
  // does no harm, as only zero or more than zero matters.
  const auto kills = [this] {
    const auto guild = line->ask<GHQueryResultMessage>(GHQueryRequestMessage());
    int sum = 0;
    for (auto& one : guild.members()) sum += one.killnum();
    const auto all = line->ask<GuozhanRankQueryResultMessage>(GuozhanRankQueryRequestMessage());
    for (auto& one : all.personrank()) sum += one.killnum();
    return sum;
  };
  war();
  EXPECT_GT(kills(), 0);
  const std::time_t now = line->ask<PingResultMessage>(PingMessage{}).systime();
  std::tm next = *std::localtime(&now);
  // One o'clock on the first of next month. In December the month becomes 12, which mktime turns
  // into January of the next year, and -1 lets it find out about summer time by itself. The old
  // values are read before next is overwritten.
  next = {.tm_hour = 1, .tm_mday = 1, .tm_mon = next.tm_mon + 1, .tm_year = next.tm_year, .tm_isdst = -1};
  server->command(fmt::format("clock +{}", std::mktime(&next) - now));
  war();
  EXPECT_EQ(kills(), 0);
}

TEST_F(WarTest, ANewNameReachesTheTroops) {
  const auto troops = line->ask<QueryMyFormationResultMessage>(QueryMyFormationRequestMessage()).formations();
  FormationToHallRequestMessage toHall;
  // One troop goes to the hall and one stays, so the new name is checked in both places where a
  // troop is listed.
  toHall.add_formations(troops[0].fid());
  line->ask<FormationToHallResultMessage>(toHall);
  server->command("set diamond 1000");
  ChangePlayerNameRequestMessage rename;
  rename.set_newname("铁锚老王");
  line->ask<ChangePlayerNameResultMessage>(rename);
  const auto hall = line->ask<HallQueryResultMessage>(HallQueryRequestMessage()).zhenrongs();
  EXPECT_TRUE(
      std::ranges::any_of(hall, [&](auto& one) { return one.fid() == troops[0].fid() && one.name() == "铁锚老王"; }));
  const auto now = line->ask<QueryMyFormationResultMessage>(QueryMyFormationRequestMessage()).formations();
  for (auto& one : now) EXPECT_EQ(one.name(), "铁锚老王");
}

TEST_F(WarTest, InTheHallWaitTheGuildsOwnTroops) {
  std::set<std::string> members;
  const auto guild = line->ask<GHQueryResultMessage>(GHQueryRequestMessage());
  for (auto& one : guild.members()) members.insert(one.playeruid());
  const auto troops = line->ask<HallQueryResultMessage>(HallQueryRequestMessage()).zhenrongs();
  // Only the guild's own four may be listed, though the country has other guilds with halls of
  // their own, as the capital shows below.
  EXPECT_EQ(troops.size(), 4);
  for (auto& troop : troops) EXPECT_TRUE(members.contains(troop.playeruid())) << troop.name();

  const auto capital = line->ask<QueryMyCountryResultMessage>(QueryMyCountryRequestMessage());
  int people = 0;
  for (auto& one : capital.itens()) people += one.membernum();
  // The first and the last guild of the list are taken together: 4 + 4.
  EXPECT_EQ(capital.itens().rbegin()->zhenrongs() + capital.itens(0).zhenrongs(), 8) << "four in each guild's hall";
  EXPECT_EQ(capital.mycountry().players(), people);
}

TEST_F(WarTest, WhoeverCommandsTheGuildChooses) {
  GHManagerMemRequestMessage handOver;
  handOver.set_state(0);
  const auto guild = line->ask<GHQueryResultMessage>(GHQueryRequestMessage());
  // No break, so command goes to the last member who isn't the player himself.
  for (auto& one : guild.members())
    if (one.playername() != "安娜") handOver.set_memuid(one.playeruid());
  line->ask<GHManagerMemResultMessage>(handOver);
  server->command("day +31");
  // When the player led the guild, a new season left it without a country. Now somebody else leads
  // and has chosen before the player asks.
  EXPECT_EQ(war().type(), 3) << "the new commander did";
  EXPECT_NE(war().mycountryinfo().currresourceindex(), 1) << "not the strongest";
}

TEST_F(WarTest, ASiegeIsFoughtInRoundsThatCanBeWatched) {
  const auto mine = barracks().zhenrongs(0).fid();
  IgnitionRequestMessage ignition;
  // The troop is fit to march, so it is the city that is refused. The same request passes once it
  // names city 8.
  ignition.set_cityid(10);
  ignition.add_formations(mine);
  EXPECT_FALSE(refused(ignition).empty()) << "no neighbour";
  ignition.set_cityid(8);
  line->ask<IgnitionResultMessage>(ignition);
  EXPECT_FALSE(refused(ignition).empty()) << "it burns already, and the troop is on its way";
  EXPECT_EQ(barracks().zhenrongs(0).state(), 2);
  const auto lit = city(8);
  EXPECT_EQ(lit.state(), 2);
  EXPECT_GT(lit.fightresttime(), 0);

  server->command("clock +61");
  const auto now = reports(8);
  ASSERT_GE(now.roundzhanbao_size(), 2);
  EXPECT_EQ(now.roundzhanbao(0).type(), 0);
  // The last report is of a round still to be fought, so it carries the time left until then.
  EXPECT_GT(now.roundzhanbao().rbegin()->fighttime(), 0);
  ZhanbaoDetailQueryRequestMessage asked;
  asked.set_cityid(8);
  asked.set_round(1);
  const auto round = line->ask<ZhanbaoDetailQueryResultMessage>(asked);
  ASSERT_GT(round.rounds_size(), 0);
  int won = 0, lost = 0;
  for (auto& duel : round.rounds()) {  // each can be seen again, and ends as it was told
    (duel.isattackwin() ? won : lost) += duel.attackfid() == mine;
    FightHistoryQueryRequest report;
    // The key is made of the city and the number of the duel, so the report can be asked for
    // without the server having sent it.
    report.set_historykey(fmt::format("CountryWar_8_{}", duel.index()));
    EXPECT_EQ(line->ask<FightRecordResult>(report).winpos() > 0, duel.isattackwin());
  }
  EXPECT_GT(won, 0);
  // Each duel pays, 100 for a victory and 50 for a defeat: two won and one lost make 250. This
  // needs a purse that was empty before the siege.
  EXPECT_EQ(line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().guozhancoin(),
            100 * won + 50 * lost);
  for (int i = 0; i < 20 && city(8).state() != 4; ++i) server->command("clock +41");
  EXPECT_EQ(city(8).state(), 4);
  EXPECT_GT(city(8).protecttime(), 0);
}

TEST_F(WarTest, WhoeverIsBeatenLosesHisSoldiersAndRests) {
  IgnitionRequestMessage ignition;
  ignition.set_cityid(8);
  const auto before = barracks();
  // Both troops are sent, so each of them ends either among the troops or among the fallen.
  for (auto& one : before.zhenrongs()) ignition.add_formations(one.fid());
  line->ask<IgnitionResultMessage>(ignition);
  for (int i = 0; i < 20 && city(8).state() != 4; ++i) server->command("clock +61");
  const auto now = barracks();
  // No general may be lost or counted twice: a beaten troop is dissolved and its general rests
  // among the fallen.
  EXPECT_EQ(now.zhenrongs_size() + now.deadcards_size(), 2);
  // A troop that is left keeps its five soldiers, and those of a beaten one are gone, not set
  // free.
  EXPECT_EQ(now.soliders_size(), 5 * now.zhenrongs_size());
  for (auto& dead : now.deadcards()) EXPECT_GT(dead.resttime(), 0);
  // State 5 goes with a city that now belongs to country 1. If the siege failed, whoever is left
  // is back at home with state 4.
  for (auto& one : now.zhenrongs())
    EXPECT_EQ(one.state(), city(8).countryid() == 1 ? 5 : 4) << "holds the city, or is at home";
}

TEST_F(WarTest, OnlyAGuildOfTheSameCountryTakesHisTroopsAlong) {
  // Grain, which is watched along with the troops: it must stay with a guild of the same country
  // and be lost with one of another.
  server->command("grant 10410009 300");
  FormationToHallRequestMessage away;
  away.add_formations(barracks().zhenrongs(0).fid());
  line->ask<FormationToHallResultMessage>(away);
  line->ask<GHDismissResultMessage>(GHDismissRequestMessage());
  EXPECT_EQ(barracks().zhenrongs(0).state(), 4) << "the hall is gone";
  // A minute passes after the request, so the membership is in force when the next question comes.
  const auto join = [this](int guild) {
    GHJoinRequestMessage asked;
    asked.set_ghid(guild);
    line->ask<GHJoinResultMessage>(asked);
    server->command("clock +60");
  };
  join(1);
  EXPECT_EQ(barracks().zhenrongs_size(), 2);
  EXPECT_EQ(war().food(), 300);
  line->ask<GHQuitResultMessage>(GHQuitRequestMessage());
  // A whole day lies between leaving one guild and asking to join the next.
  server->command("clock +86400");
  join(2);
  const auto now = barracks();
  // Soldiers are counted too, so the troops aren't merely dissolved into free ones.
  EXPECT_EQ(now.zhenrongs_size() + now.soliders_size(), 0);
  EXPECT_EQ(war().food(), 0);

  // A new troop, as the last guild cost him the others. Founding a guild must treat it differently
  // from joining one.
  server->command("troop 10000010");
  line->ask<GHQuitResultMessage>(GHQuitRequestMessage());
  server->command("guild 夜航");
  EXPECT_EQ(barracks().zhenrongs_size(), 1) << "his new guild hasn't chosen yet";
  JoinGuozhanRequestMessage choice;
  // Index 2 is country 3. If it is the strongest he takes country 4 instead, so the choice isn't
  // one that would be refused for strength.
  choice.set_countryid(war().allcountrys(2).currresourceindex() == 1 ? 4 : 3);
  line->ask<JoinGuozhanResultMessage>(choice);
  EXPECT_EQ(barracks().zhenrongs_size(), 1) << "who founds a guild is not told that he would lose them";
}

TEST_F(WarTest, GrainIsToldWhenItChanges) {
  CountrySignInRequestMessage signIn;
  signIn.set_type(1);
  line->ask<CountrySignInResultMessage>(signIn);
  // He begins without grain, so the 500 are those of this one sign-in, and war() must show them at
  // once.
  EXPECT_EQ(war().food(), 500);
  EXPECT_FALSE(refused(signIn).empty()) << "once a day";
}

}  // namespace
