#include "fixture.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

struct GuildTest : PracticeTest {
  GuildTest() {
    useWorld();
    line = play();
    command({"level 45", "grant 10410001 5000", "crew 10000010 10000016 10000003 10000038 10000020 10000050", "train"});
  }
  void command(std::initializer_list<const char*> lines) {
    for (auto* one : lines) server->command(one);
  }
  void found(const std::string& name = "瘸腿海鸥") {
    GHCreateRequestMessage create;
    create.set_ghname(name);
    create.set_logo("10110021");
    line->ask<GHCreateResultMessage>(create);
  }
  GHQueryResultMessage guild() { return line->ask<GHQueryResultMessage>(GHQueryRequestMessage()); }
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  GHManagerMemRequestMessage order(const std::string& uid, int state) {
    GHManagerMemRequestMessage manage;
    manage.set_memuid(uid);
    manage.set_state(state);
    return manage;
  }
  std::unique_ptr<Line> line;
};

TEST_F(GuildTest, AFoundedGuildIsLedAndKept) {
  EXPECT_GE(guild().ghitems_size(), 6);
  found(" 瘸腿海鸥\n");
  auto now = guild();
  EXPECT_EQ(now.selfghitem().name(), "瘸腿海鸥");
  EXPECT_EQ(now.selfghitem().total(), now.members_size());
  ASSERT_GE(now.members_size(), 4) << "nobody comes home to an empty house";

  const auto applied = line->ask<GHQueryApplyResultMessage>(GHQueryApplyRequestMessage());
  ASSERT_EQ(applied.apply_size(), 3);
  for (int state : {0, 1}) {
    GHHandleApplyRequestMessage answer;
    answer.set_applyuid(applied.apply(state).playeruid());
    answer.set_state(state);
    line->ask<GHHandleApplyResultMessage>(answer);
    EXPECT_FALSE(refused(answer).empty()) << "answered twice";
  }
  EXPECT_EQ(guild().members_size(), now.members_size() + 1);

  std::vector<std::string> mates;
  for (auto& one : now.members())
    if (one.playeruid() != now.creatoruid()) mates.push_back(one.playeruid());
  line->ask<GHManagerMemResultMessage>(order(mates[0], 1));
  line->ask<GHManagerMemResultMessage>(order(mates[1], 1));
  EXPECT_FALSE(refused(order(mates[2], 1)).empty()) << "two officers at most";
  line->ask<GHManagerMemResultMessage>(order(mates[0], 3));
  now = guild();
  EXPECT_EQ(now.managerauid(), "") << "his post went with him";

  line.reset();
  restart();
  line = play();
  EXPECT_EQ(guild().members_size(), now.members_size());
  line->ask<GHManagerMemResultMessage>(order(mates[1], 0));
  EXPECT_FALSE(refused(order(mates[2], 3)).empty()) << "no longer in command";
}

TEST_F(GuildTest, AnApplicationIsAnsweredAfterAWhile) {
  GHJoinRequestMessage join;
  join.set_ghid(3);
  line->ask<GHJoinResultMessage>(join);
  EXPECT_EQ(guild().selfghitem().ghid(), 0);
  command({"clock +60"});
  const auto now = guild();
  EXPECT_EQ(now.selfghitem().ghid(), 3);
  EXPECT_FALSE(refused(GHDismissRequestMessage()).empty());
  line->ask<GHQuitResultMessage>(GHQuitRequestMessage());
  EXPECT_EQ(guild().selfghitem().ghid(), 0);
  EXPECT_FALSE(refused(join).empty()) << "for a day nobody takes him";
  command({"clock +86400"});
  line->ask<GHJoinResultMessage>(join);
}

TEST_F(GuildTest, TheDungeonStaysAsOneLeavesIt) {
  found();
  GHFbMapInfoRequestMessage look;
  look.set_mapid(10950001);
  auto map = line->ask<GHFbMapInfoResultMessage>(look);
  EXPECT_GT(map.fbprogress(), 0) << "the others have begun";
  GHFbStartFightRequestMessage fight;
  fight.set_mapid(look.mapid());
  fight.set_fbid(map.fbid() + 1);
  EXPECT_FALSE(refused(fight).empty()) << "one stage after the other";
  int tries = 0;
  for (; map.remaincount() > 0 && tries < 9; ++tries) {
    const auto before = map;
    fight.set_fbid(map.fbid());
    EXPECT_GT(line->ask<GHFbStartFightResultMessage>(fight).hurt(), 0);
    map = line->ask<GHFbMapInfoResultMessage>(look);
    EXPECT_TRUE(map.fbid() > before.fbid() || map.fbprogress() > before.fbprogress());
  }
  EXPECT_EQ(tries, 2);
  EXPECT_FALSE(refused(fight).empty());
  GHFbMapRankRequestMessage ranking;
  ranking.set_mapid(look.mapid());
  EXPECT_GT(line->ask<GHFbMapRankResultMessage>(ranking).rankitems_size(), 1);
}

TEST_F(GuildTest, ALentHeroBringsHomeWhatHeEarned) {
  found();
  const auto uid = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage()).cards(0).carduid();
  GHAddGuyongjunRequestMessage lend;
  lend.set_carduid(uid);
  line->ask<GHAddGuyongjunResultMessage>(lend);
  EXPECT_FALSE(refused(lend).empty());
  command({"clock +7200"});
  const auto posts = line->ask<GHQueryGuyongjunResultMessage>(GHQueryGuyongjunRequestMessage());
  ASSERT_EQ(posts.selfguyongjun_size(), 1);
  EXPECT_GT(posts.selfguyongjun(0).totalgain(), 0);
  command({"clock +165600"});
  const auto later = line->ask<GHQueryGuyongjunResultMessage>(GHQueryGuyongjunRequestMessage());
  EXPECT_NEAR(later.selfguyongjun(0).totalgain(), 24 * posts.selfguyongjun(0).totalgain(), 100)
      << "as long as he is away";
  GHDelGuyongjunRequestMessage home;
  home.set_carduid(uid);
  const auto gold = [this] {
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().coin();
  };
  const auto before = gold();
  line->ask<GHDelGuyongjunResultMessage>(home);
  EXPECT_NEAR(gold(), before + later.selfguyongjun(0).totalgain(), 5);
  EXPECT_FALSE(refused(home).empty()) << "paid once";
}

TEST_F(GuildTest, ALentHeroEarnsByTheQualityThatHeHas) {
  found();
  command({"grant 10000031 1 1"});
  const auto bag = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage()).cards();
  GHAddGuyongjunRequestMessage lend;
  lend.set_carduid(std::ranges::find(bag, 10000031, [](auto& card) { return card.cardid(); })->carduid());
  line->ask<GHAddGuyongjunResultMessage>(lend);
  const auto post = [this] {
    return line->ask<GHQueryGuyongjunResultMessage>(GHQueryGuyongjunRequestMessage()).selfguyongjun(0);
  };
  command({"day +30"});
  const auto plain = post().totalgain();
  EXPECT_GT(plain, 0);
  command({"grant 10000031 1 4"});
  EXPECT_NEAR(post().totalgain(), plain, 10);
  EXPECT_NEAR(post().totaltime(), 30 * 86400000LL, 10000);
  command({"day +1"});
  EXPECT_GT(post().totalgain(), plain + 2 * plain / 30) << "a better one earns more from now on";
}

TEST_F(GuildTest, ThePrincessIsProtectedByThoseWhomTheGuildLends) {
  const auto forHire = [this] {
    std::map<int, int> prices;
    const auto all = line->ask<ProtectGyjQueryResultMessage>(ProtectGyjQueryRequestMessage());
    for (auto& one : all.card()) prices[one.cardid()] = one.price();
    return prices;
  };
  EXPECT_FALSE(forHire().empty()) << "without a guild";
  found();
  std::map<int, int> lent;
  const auto posts = line->ask<GHQueryGuyongjunResultMessage>(GHQueryGuyongjunRequestMessage());
  for (auto& one : posts.otherguyongjun()) lent[one.cardid()] = one.price();
  EXPECT_FALSE(lent.empty());
  EXPECT_EQ(forHire(), lent);
}

TEST_F(GuildTest, TheYardHearsWhatASignatureBrings) {
  found();
  const int before = guild().act();
  GHCheckInRequestMessage sign;
  sign.set_type(1);
  line->ask<GHCheckInResultMessage>(sign);
  EXPECT_EQ(line->await<GHQueryResultMessage>().act(), before + 10);
}

TEST_F(GuildTest, EachLentHeroIsPaidForHisOwnHours) {
  found();
  command({"grant 10000031", "grant 10000032", "grant 10000033", "grant 10000034", "grant 10000035"});
  std::string one, other;  // his number begins like the first one's
  const auto bag = line->ask<CardBagQueryResultMessage>(CardBagQueryRequestMessage());
  for (auto& card : bag.cards()) {
    if (one.empty()) one = card.carduid();
    else if (card.carduid().starts_with(one)) other = card.carduid();
  }
  ASSERT_FALSE(other.empty());
  const auto gold = [this] {
    return line->ask<LoadPlayerResultMessage>(LoadPlayerRequestMessage()).rolebaseinfo().coin();
  };
  const auto before = gold();
  for (auto& uid : {one, other}) {
    GHAddGuyongjunRequestMessage lend;
    lend.set_carduid(uid);
    line->ask<GHAddGuyongjunResultMessage>(lend);
  }
  for (auto& uid : {one, other}) {
    GHDelGuyongjunRequestMessage home;
    home.set_carduid(uid);
    line->ask<GHDelGuyongjunResultMessage>(home);
  }
  EXPECT_LT(gold() - before, 100) << "they were away for a moment";
}

}  // namespace
