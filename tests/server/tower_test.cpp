/*
 * Climbs the tower layer by layer and checks stars, chests, blessings, resets, sweeps and the
 * elite bosses. Stars earned in fights are spent on a blessing after every three layers, and
 * blessings then count in later fights. Tests read the tower's state again after each step, since
 * the server keeps the layer, the stars and the counts. The commands "tower" and "day" jump to a
 * height or a date, and a restart checks what is stored.
 */
#include "fixture.h"
#include "fight.pb.h"
#include "tower.pb.h"
#include "zhenrong.pb.h"

using namespace testing;

namespace {

struct TowerTest : PracticeTest {
  TowerTest() {
    useWorld();
    line = play();
    command({"level 60", "crew 10000010 10000016 10000003 10000038 10000020 10000050", "train"});
  }
  void command(std::initializer_list<const char*> lines) {
    for (auto* one : lines) server->command(one);
  }
  TowerQueryResultMessage tower() { return line->ask<TowerQueryResultMessage>(TowerQueryRequestMessage()); }
  // Asks for the current layer first, so the fight is always for the layer that is due. The stars,
  // 1 to 3, choose how hard it is and how much a victory earns.
  TowerFightResultMessage climb(int stars) {
    TowerFightRequestMessage fight;
    fight.set_layer(tower().currentlayer());
    fight.set_star(stars);
    return line->ask<TowerFightResultMessage>(fight);
  }
  template <class M> std::string refused(const M& asked) { return line->ask<ErrorMessage>(asked).msg(); }
  std::unique_ptr<Line> line;
};

TEST_F(TowerTest, ThreeLayersPayTheirChestsAndSellABlessing) {
  std::string paid;
  // The sum goes 1, 3, 5. It reaches a multiple of three only with the second fight, so only that
  // one brings a chest.
  for (int stars : {1, 2, 2}) {
    const auto won = climb(stars);
    EXPECT_TRUE(won.success());
    EXPECT_GT(won.gold(), 0);
    paid += won.awards_size() ? "chest " : "- ";
  }
  EXPECT_EQ(paid, "- chest - ") << "one for each three stars";
  auto now = tower();
  EXPECT_EQ(now.currentstar(), 5);
  ASSERT_TRUE(now.isneedaddattribute());

  AddAttributeRequestMessage wish;
  // The offer at index n costs 3 * (n + 1) stars, so the second costs 6 and he has 5.
  wish.set_needstar(6);
  wish.set_attributeid(now.attributeidarray(1));
  EXPECT_EQ(refused(wish), "星数不足");
  wish.set_needstar(3);
  EXPECT_FALSE(refused(wish).empty()) << "the second offer at the first one's price";
  // The first offer at its own price of 3 is taken, which leaves 5 - 3 = 2 stars.
  wish.set_attributeid(now.attributeidarray(0));
  line->ask<AddAttributeResultMessage>(wish);
  EXPECT_FALSE(refused(wish).empty()) << "one for three layers";
  const auto sums = line->ask<AttributeQueryResultMessage>(AttributeQueryRequestMessage());
  ASSERT_EQ(sums.attrarray_size(), 1);
  EXPECT_EQ(sums.attrarray(0).attributevalue(), 3);
  EXPECT_EQ(tower().currentstar(), 2);
}

TEST_F(TowerTest, ABlessingCountsInTheFight) {
  // The fight record arrives beside the answer to the climb, and the health limit of his first
  // card is read from it.
  auto health = [this] {
    climb(1);
    return line->await<FightRecordResult>().selfcardinfo(0).hplimit();
  };
  const int plain = health();
  // Offers differ from one visit to the next, so the tower is begun again until one of the three
  // is health, known by an id that ends in 1.
  for (int n = 0; n < 30; ++n) {  // until health is on sale
    command({"tower 0"});
    // Three layers at three stars earn 9, enough for the dearest offer, wherever health turns up.
    for (int layer = 0; layer < 3; ++layer) climb(3);
    const auto now = tower();
    for (int offer = 0; offer < 3; ++offer) {
      if (now.attributeidarray(offer) % 10 != 1) continue;
      AddAttributeRequestMessage wish;
      wish.set_needstar(3 * (offer + 1));
      wish.set_attributeid(now.attributeidarray(offer));
      line->ask<AddAttributeResultMessage>(wish);
      // The blessing adds as many percent as it costs stars. With 1000 health and the third offer
      // that is 1000 + 1000 * 9 / 100 = 1090, in whole numbers.
      EXPECT_EQ(health(), plain + plain * 3 * (offer + 1) / 100);
      return;
    }
  }
  ADD_FAILURE() << "health was never on sale";
}

TEST_F(TowerTest, WhoLosesClimbsAnewAndTheDaysBringResets) {
  climb(1);
  // Made weak on purpose: layer 1 is won already, so the defeat comes on layer 2 and must close it
  // even for one star.
  command({"level 1", "train", "crew 10000032"});
  EXPECT_FALSE(climb(3).success());
  EXPECT_TRUE(tower().islosed());
  TowerFightRequestMessage again;
  again.set_layer(2);
  again.set_star(1);
  EXPECT_EQ(refused(again), "挑战失败，请重置后再次挑战");
  line->ask<TowerResetResultMessage>(TowerResetRequestMessage());
  EXPECT_EQ(tower().currentlayer(), 1);
  EXPECT_EQ(tower().historystar(), 1) << "the record stays";
  // Back to strength, as he has to win again after the reset. The free reset of the day is used by
  // now, so the next one is refused.
  command({"level 60", "crew 10000010 10000016 10000003", "train"});
  climb(1);
  EXPECT_EQ(refused(TowerResetRequestMessage()), "免费重置次数用尽");
  EXPECT_EQ(refused(BuyResetCountRequestMessage()), "今日已经没有购买次数,明天再来吧!");
  // Enough for one purchase and not for a second, so the refusal that follows speaks of diamonds
  // and no longer of the count.
  command({"set vip 4", "set diamond 150"});
  EXPECT_EQ(line->ask<BuyResetCountResultMessage>(BuyResetCountRequestMessage()).surplusfreeresetcount(), 1);
  EXPECT_EQ(refused(BuyResetCountRequestMessage()), "钻石不足");
  // The old line belonged to the server that stopped, so a new one is needed. Layer and purchase
  // must come back from storage.
  restart();
  line = play();
  EXPECT_EQ(tower().currentlayer(), 2);
  EXPECT_EQ(tower().alreaybuycount(), 1);
  // Two days, to show that a paid reset lasts while unused free ones don't pile up: it stays at 1
  // + 1 = 2 and doesn't grow to 3.
  for (int day = 0; day < 2; ++day) {
    command({"day +1"});
    EXPECT_EQ(tower().alreaybuycount(), 0);
    EXPECT_EQ(tower().surplusfreeresetcount(), 2) << "today's, and the one that he has paid for";
  }
  for (int left : {1, 0}) {
    line->ask<TowerResetResultMessage>(TowerResetRequestMessage());
    EXPECT_EQ(tower().surplusfreeresetcount(), left);
    climb(1);
  }
  // The paid one is spent, so the new day brings only its free one.
  command({"day +1"});
  EXPECT_EQ(tower().surplusfreeresetcount(), 1);
}

TEST_F(TowerTest, ASweepGoesAsFarAsThreeStarsEverWent) {
  EXPECT_FALSE(refused(TowerSweepRequestMessage()).empty());
  command({"tower 7"});
  const auto swept = line->ask<TowerSweepResultMessage>(TowerSweepRequestMessage());
  // Layers are swept in blocks of three, and the seventh stands alone in an unfinished one.
  EXPECT_THAT(swept.startlayer(), ElementsAre(1, 4, 7));
  EXPECT_THAT(swept.endlayer(), ElementsAre(3, 6, 7));
  EXPECT_EQ(swept.items(0).items(1).itemnum(), 9 + 18 + 27) << "the coins of three chests";
  // A full block earns 9 stars, all spent on a blessing of 9 percent. The third block has one
  // layer only and so gets none.
  EXPECT_EQ(swept.attrs(0).attributevalue(), 9);
  EXPECT_TRUE(swept.attrs(2).attributekey().empty());
  EXPECT_EQ(tower().currentlayer(), 8);
  // Seven layers give 21 stars, and two blessings at 9 each leave 3.
  EXPECT_EQ(tower().currentstar(), 3);
}

TEST_F(TowerTest, EliteBossesFallOneAfterTheOther) {
  command({"tower 6"});
  BossFightRequestMessage fight;
  fight.set_bossid(2);
  EXPECT_FALSE(refused(fight).empty());
  fight.set_bossid(1);
  // The two are initialised from left to right, so the first victory over the boss is the one in
  // first.
  const auto first = line->ask<BossFightResultMessage>(fight), second = line->ask<BossFightResultMessage>(fight);
  EXPECT_TRUE(first.success());
  EXPECT_NE(first.awards(0).itemid(), second.awards(0).itemid()) << "the first time pays more";
  EXPECT_FALSE(refused(BuyBossResetCountRequestMessage()).empty()) << "one fight is left";
  // The third and last fight of the day; the next is refused.
  line->ask<BossFightResultMessage>(fight);
  EXPECT_FALSE(refused(fight).empty());
  const auto now = line->ask<BossQueryResultMessage>(BossQueryRequestMessage());
  EXPECT_EQ(now.maxkilledbossid(), 1);
  EXPECT_EQ(now.maxcanchallengeid(), 2);
  EXPECT_EQ(now.surpluscount(), 0);

  command({"set vip 3", "set diamond 80"});
  EXPECT_EQ(line->ask<BuyBossResetCountResultMessage>(BuyBossResetCountRequestMessage()).surpluscount(), 3);
  for (int day = 0; day < 2; ++day) {
    command({"day +1"});
    line = play();
    // The three that were bought stay and the day's three are renewed, so the second day shows 6
    // again and not 9.
    EXPECT_EQ(line->ask<BossQueryResultMessage>(BossQueryRequestMessage()).surpluscount(), 3 + 3);
  }
}

}  // namespace
