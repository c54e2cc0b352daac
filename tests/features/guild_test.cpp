// The guild's screens against a server in the test's hands.
#include "arena/PvpPreFightPanel.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "guild/GuildClr.h"
#include "guild/keys.h"
#include "guild/posts.h"
#include "guild_dungeon/keys.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

TEST(GuildPosts, WhoMayOrderWhat) {
  enum { handOver = 1, appoint = 2, dismiss = 4, expel = 8, appointActing = 16, dismissActing = 32 };
  const struct {
    Post member;
    int commander, others;
  } kRights[] = {
      {Post::member, handOver | appoint | expel | appointActing, expel | appointActing},
      {Post::staff, handOver | dismiss | expel | appointActing, expel | appointActing},
      {Post::acting, dismissActing, expel | dismissActing},
      {Post::actingStaff, dismissActing, expel | dismissActing},
      {Post::commander, 0, 0},
  };
  for (auto& row : kRights) {
    for (Post viewer : {Post::commander, Post::staff, Post::actingStaff, Post::member}) {
      int may = 0;
      for (auto [order, bit] : {std::pair(MemberOrder::handOver, handOver),
                                {MemberOrder::appointStaff, appoint},
                                {MemberOrder::dismissStaff, dismiss},
                                {MemberOrder::expel, expel},
                                {MemberOrder::appointActing, appointActing},
                                {MemberOrder::dismissActing, dismissActing}})
        if (mayOrder(viewer, row.member, order)) may |= bit;
      EXPECT_EQ(may, viewer == Post::commander ? row.commander : row.others)
          << int(viewer) << " over " << int(row.member);
    }
  }
}

struct GuildRoom : RoomTest {
  GHQueryResultMessage state;

  GuildRoom() {
    connect();
    auto& about = *state.mutable_selfghitem();
    about.set_ghid(7);
    about.set_name("瘸腿海鸥");
    about.set_total(3);
    about.set_showmsg("八点打副本");
    for (int n = 1; n <= 3; ++n) {
      auto& member = *state.add_members();
      member.set_playeruid(std::to_string(1000000 + n));
      member.set_playername(fmt::format("船长{}", n));
      member.set_playerlevel(10 * n);
    }
    state.set_creatoruid("1000001");
    state.set_remainqiecuo(2);
  }
  bool isOpen(::Key key) { return gameUI().get(key) && gameUI().get(key)->node().visible(); }
};

TEST_F(GuildRoom, AHeroKeepsHisPostWhenTheOtherGoesHome) {
  const auto lent = [](std::initializer_list<const char*> heroes) {
    GHQueryGuyongjunResultMessage posts;
    for (auto* hero : heroes) posts.add_selfguyongjun()->set_carduid(hero);
    return posts;
  };
  gameUI().add(kCCB_GhMercenariesPanel);
  hear(lent({"first", "second"}));
  tap("guidui1MBn");
  EXPECT_EQ(sent<GHDelGuyongjunRequestMessage>()->carduid(), "first");
  answer(GHDelGuyongjunResultMessage());
  EXPECT_TRUE(sent<GHQueryGuyongjunRequestMessage>());
  answer(lent({"second"}));
  EXPECT_FALSE(shown("guidui1MBn"));
  tap("guidui2MBn");
  EXPECT_EQ(sent<GHDelGuyongjunRequestMessage>()->carduid(), "second");
}

TEST_F(GuildRoom, TheHallFollowsThePlayersPost) {
  hear(state);
  ASSERT_TRUE(isOpen(kCCB_HaveGonghuiItem));
  tap("guanliMBn");
  EXPECT_TRUE(shown("dismissMBn"));
  state.set_actingcommander("1000002");  // an order that leaves the player's post as it is
  hear(state);
  EXPECT_TRUE(shown("dismissMBn"));
  EXPECT_TRUE(shown("代理指挥官"));
  state.set_creatoruid("1000003");
  hear(state);
  EXPECT_FALSE(shown("dismissMBn"));
  EXPECT_FALSE(shown("军团管理"));
  tap("remarkNod");
  EXPECT_FALSE(isOpen(kCCB_GhChangeRemarkDialog));
}

TEST_F(GuildRoom, ADissolvedGuildsHallGivesWayToTheNoticeBoard) {
  hear(state);
  GHQueryResultMessage none;
  none.mutable_selfghitem()->set_ghid(0);
  for (int id : {5, 2}) {
    auto& other = *none.add_ghitems();
    other.set_ghid(id);
    other.set_name(fmt::format("军团{}", id));  // without an emblem
  }
  hear(none);
  director.step(0.1);
  EXPECT_FALSE(isOpen(kCCB_HaveGonghuiItem));
  ASSERT_TRUE(isOpen(kCCB_NoHaveGonghuiItem));
  ASSERT_TRUE(shown("军团2") && shown("军团5"));
  EXPECT_GT(shown("军团2")->screenBox().y, shown("军团5")->screenBox().y) << "the oldest on top";
  EXPECT_FALSE(shown("logoNod")->children().empty()) << "a plain shield for whom has no emblem";
  tap("applyMBn");
  EXPECT_TRUE(shown("加入跟之前国战国家不同的军团，所有国战资源（部队，粮草，科技）会被清空！！！"));
  tap("确定");
  ASSERT_TRUE(sent<GHJoinRequestMessage>());
  answer(GHJoinResultMessage());
  EXPECT_TRUE(shown("已申请"));
}

TEST_F(GuildRoom, AnAdmissionLeadsFromTheNoticeBoardToTheHall) {
  hear(GHQueryResultMessage());
  ASSERT_TRUE(isOpen(kCCB_NoHaveGonghuiItem));
  role.set_gonghuiid(7);
  dataCenter().setRoleBaseInfo(role);
  ASSERT_TRUE(sent<GHQueryRequestMessage>());
  answer(state);
  EXPECT_TRUE(isOpen(kCCB_HaveGonghuiItem));
  EXPECT_FALSE(isOpen(kCCB_NoHaveGonghuiItem));
}

TEST_F(GuildRoom, MercenariesAreNothingToWhomHasLeftTheHall) {
  hear(GHQueryGuyongjunResultMessage());
  EXPECT_FALSE(isOpen(kCCB_GhMercenariesPanel));
  hear(state);
  hear(GHQueryGuyongjunResultMessage());
  EXPECT_TRUE(isOpen(kCCB_GhMercenariesPanel));
}

TEST_F(GuildRoom, MercenariesOnOfferShowWhatTheyCostAndNothingOfAFight) {
  hear(state);
  GHQueryGuyongjunResultMessage posts;
  auto& offered = *posts.add_otherguyongjun();
  offered.set_cardid(10000016);
  offered.set_price(3600);
  hear(posts);
  tap("tab2MBn");
  EXPECT_TRUE(shown("3600"));
  EXPECT_FALSE(shown("阵亡") || shown("chosenNod"));
}

TEST_F(GuildRoom, RankingsTakeASecondAnswer) {
  for (auto* name : {"左脚", "右脚"}) {
    GHFbRankQueryResultMessage record;
    record.set_fbname(name);
    hear(record);
    hear(GHFbMapRankResultMessage());
    EXPECT_TRUE(shown(name));
  }
  EXPECT_TRUE(shown("还没有军团通关"));
}

TEST_F(GuildRoom, AChapterThatTheTablesLackIsAnEmptyMap) {
  GHFbMapInfoResultMessage map;
  map.set_mapid(1);
  map.set_fbid(2);
  map.set_buycount(99);
  hear(map);
  hear(map);
  ASSERT_TRUE(isOpen(kCCB_GhFubenItem));
  tap("buyMBn");
  EXPECT_TRUE(shown("今日购买次数已用完!"));
}

}  // namespace
