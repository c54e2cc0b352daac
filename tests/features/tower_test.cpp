// The mine's screens against a server in the test's hands.
#include "fixture.h"
#include "tower.pb.h"
#include "tower/TowerClr.h"
#include "tower/keys.h"

using namespace testing;

namespace {

struct TowerRoom : RoomTest {
  TowerRoom() { connect(); }
  TowerQueryResultMessage tower(int layer, int stars = 7) {
    TowerQueryResultMessage now;
    now.set_currentlayer(layer);
    now.set_currentstar(stars);
    return now;
  }
  bool isOpen(::Key key) { return gameUI().get(key) && gameUI().get(key)->node().visible(); }
};

TEST_F(TowerRoom, ThePageKnowsWhenThereIsNothingToDo) {
  gameUI().add(kCCB_DragonMineItem);
  BuyResetCountResultMessage early;
  hear(early);  // before anything is known
  auto lost = tower(3);
  lost.set_islosed(true);
  answer(lost);
  tap("fightMBn");
  tap("确定");
  EXPECT_FALSE(isOpen(kCCB_DMSelectDifficultyPanel));
  hear(tower(1000));
  EXPECT_EQ(text("conditionTTF"), "恭喜您已通关!");
  EXPECT_FALSE(shown("fightMBn"));
}

TEST_F(TowerRoom, NobodyIsKeptAtTheBlessingsWhoCantAffordOne) {
  for (int stars : {2, 5}) {
    auto due = tower(4, stars);
    due.set_isneedaddattribute(true);  // without the offers: bad input
    hear(due);
    gameUI().openOrGet(kCCB_DMAddPDPanel);
    answer(AttributeQueryResultMessage());
    tap("goonMBn");
    director.step(0.1);
    EXPECT_EQ(isOpen(kCCB_DMAddPDPanel), stars >= 3) << stars;
  }
}

TEST_F(TowerRoom, ASecondAnswerKeepsTheOpenBlessings) {
  gameUI().add(kCCB_DragonMineItem);
  auto due = tower(4, 6);
  due.set_isneedaddattribute(true);
  for (int id : {30, 61, 92}) due.add_attributeidarray(id);
  answer(due);
  answer(AttributeQueryResultMessage());
  tap("add1MBn");
  tap("确定");
  const auto wish = sent<AddAttributeRequestMessage>();
  ASSERT_TRUE(wish);
  EXPECT_EQ(wish->needstar(), 3);
  EXPECT_EQ(wish->attributeid(), 30);
  answer(AddAttributeResultMessage());
  EXPECT_EQ(room<TowerClr>().tower()->currentstar(), 3);  // the chests' popup tells it, too
  answer(AttributeQueryResultMessage());
  hear(due);
  EXPECT_EQ(text("tongguanStarTTF"), "3");
  tap("goonMBn");
  director.step(0.1);
  EXPECT_FALSE(isOpen(kCCB_DMAddPDPanel));
}

TEST_F(TowerRoom, ASweepTellsWhatItsListsHold) {
  TowerSweepResultMessage swept;
  swept.add_items()->add_items()->set_itemid(10300001);
  swept.add_startlayer(4);
  swept.add_endlayer(6);
  swept.add_awardcoin(300);
  swept.add_awardcoin(9000);
  swept.add_awardtowercoin(7);
  swept.add_awardtowercoin(80);  // one more than rounds: what is left over
  auto& gained = *swept.add_attrs();
  gained.set_attributekey("GONGJILI");
  gained.set_attributevalue(9);
  hear(swept);
  pass(3);
  EXPECT_TRUE(shown("第4-6层"));
  EXPECT_EQ(text("attrTTF"), "攻击力 +9%");
  EXPECT_TRUE(shown("x9000"));
  EXPECT_TRUE(shown("x80"));
  hear(swept);
  pass(.3);
  hear(TowerSweepResultMessage());  // nothing at all, while the other one is still being told
  pass(1);
  EXPECT_TRUE(shown("sdwcMBn"));
}

TEST_F(TowerRoom, AChosenBossStaysWhenTheHourStrikes) {
  gameUI().add(kCCB_DMElitPanel);
  BossQueryResultMessage state;
  state.set_maxkilledbossid(3);
  state.set_maxcanchallengeid(3);
  answer(state);
  const auto last = text("contextBTF");
  tap("head1MBn");
  const auto first = text("contextBTF");
  EXPECT_NE(first, last);
  gameUI().askAnew();
  answer(state);
  EXPECT_EQ(text("contextBTF"), first);
}

// How many bosses there are, and the state: places shown, and the boss whose awards are told.
struct Case {
  int bosses, killed, unlocked;
  const char* page;
};
struct ElitePages : TowerRoom, testing::WithParamInterface<Case> {
  ElitePages() {
    std::string rows;
    for (int id = 1; id <= GetParam().bosses; ++id)
      rows += fmt::format(R"({}"{}":{{"showMonsterID":10001001,"reamark":"boss {}"}})", id > 1 ? "," : "", id, id);
    table("towerBossConfig", "{" + rows + "}");
  }
};
TEST_P(ElitePages, FitAnyNumber) {
  auto& screen = gameUI().add(kCCB_DMElitPanel);
  BossQueryResultMessage state;
  state.set_maxkilledbossid(GetParam().killed);
  state.set_maxcanchallengeid(GetParam().unlocked);
  answer(state);
  std::string page;
  for (int place = 1; place <= 4; ++place)
    if (screen.find(fmt::format("place{}Nod", place))->visible()) page += std::to_string(place);
  EXPECT_EQ(page + " " + screen.find<Label>("contextBTF")->text(), GetParam().page);
}
INSTANTIATE_TEST_SUITE_P(Tower, ElitePages,
                         testing::Values(Case{20, 0, 0, "1234 "}, Case{20, 0, 2, "1234 boss 1"},
                                         Case{20, 3, 3, "1234 boss 3"}, Case{20, 6, 7, "1234 boss 7"},
                                         Case{20, 19, 20, "1234 boss 20"}, Case{10, 10, 10, "1234 boss 10"},
                                         Case{2, 2, 2, "12 boss 2"}, Case{0, 9, 9, " "}));

}  // namespace
