/*
 * Checks how awards are read, converted and laid out. The layout tests give showRewards() or
 * showRewardLine() a holder of a chosen size and then measure the positions, scales and texts of
 * its children. A second call on the same holder replaces what the first put there. The other
 * tests turn messages and table rows into views, and cover the change of experience into gold and
 * the choice of drops.
 */
#include "rewards.h"

#include "account.pb.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "list.h"

namespace {

struct Rewards : GameTest {
  const std::vector<AwardView> three{{10410001, 250}, {10410002, 1}, {10410003, 3}};
};

TEST_F(Rewards, StandAboutTheMiddle) {
  auto& holder = gameUI().container().add<Node>(Size{500, 150});
  showRewards(holder, {{10410001}});
  const auto entries = showRewards(holder, three, {.names = true});  // in place of the first
  ASSERT_EQ(holder.children().size(), 3u);
  // Entries stand 110 apart about the middle: in a width of 500 that is 140, 250 and 360.
  EXPECT_EQ(entries[0]->x(), 140);
  EXPECT_EQ(entries[2]->x(), 360);
  EXPECT_TRUE(shown("x250"));
  // A single piece goes without its number.
  EXPECT_FALSE(shown("x1"));
  EXPECT_TRUE(shown("钻石"));
}

TEST_F(Rewards, AtTheHighestLevelExperienceIsGold) {
  // At level 59 the list stays as it is. At 60 the 80 experience become 160 gold, two for one, and
  // join the 100 already there. The sum of 260 stands where the experience stood, and the separate
  // gold entry is gone.
  const std::vector<AwardView> promised{{10410003, 80}, {10410001, 5}, {10410002, 100}};
  for (const auto& [level, paid] :
       {std::pair{59, promised}, {60, std::vector<AwardView>{{10410002, 260}, {10410001, 5}}}}) {
    RoleBaseInfo role;
    role.set_level(level);
    dataCenter().setRoleBaseInfo(role);
    const auto now = asPaid(promised);
    EXPECT_TRUE(std::ranges::equal(now, paid, [](auto& a, auto& b) { return a.id == b.id && a.num == b.num; }))
        << level;
  }
}

TEST_F(Rewards, ScrollWhenTheyAreMany) {
  auto& scroll = gameUI().container().add<ScrollView>(Size{300, 150}, false);
  showRewards(scroll, std::vector<AwardView>(10, {10410001, 5}));
  // Ten entries of 110 take 1100, which is 800 more than the room; the first has its middle at
  // half a step, 55.
  EXPECT_EQ(scroll.maxOffset(), 800);
  EXPECT_EQ(scroll.content().children().front()->x(), 55);
  showRewards(scroll, three, {.step = 60});
  // Three entries at a step of 60 need 180 of 300, so nothing is left to scroll.
  EXPECT_EQ(scroll.maxOffset(), 0);
}

TEST_F(Rewards, TakeSeveralLinesOrShrink) {
  // Three entries fill 330 exactly. Five need a second line if the height allows it; at a height
  // of 110 they shrink instead, to 330 / 550 = 0.6. A width of 240 takes two to a line, so six
  // make three lines.
  const struct {
    Size room;
    size_t count;
    float scale;
    int lines;
  } cases[] = {{{330, 150}, 3, 1, 1}, {{330, 230}, 5, 1, 2}, {{330, 110}, 5, 0.6f, 1}, {{240, 350}, 6, 1, 3}};
  for (auto& [room, count, scale, lines] : cases) {
    auto& holder = gameUI().container().add<Node>(room);
    const auto entries = showRewards(holder, std::vector<AwardView>(count, {10410001, 5}));
    // Entries of one line share their y, so the number of different values is the number of lines.
    std::set<float> heights;
    for (auto& entry : entries) heights.insert(entry->y());
    EXPECT_NEAR(entries[0]->scale(), scale, 0.01) << room.width << " " << count;
    EXPECT_EQ(int(heights.size()), lines) << room.width << " " << count;
    // Half an entry's width, scaled: the first must not stick out on the left.
    EXPECT_GE(entries[0]->x(), 50 * scale);
  }
}

TEST_F(Rewards, InSmallNeverGrowTooSmallToRead) {
  const std::vector<AwardView> awards{{10410001, 20}, {10410002, 5000}, {10300005, 3}, {10110081, 1}};
  const auto seen = [&](Size room) {
    auto& holder = gameUI().container().add<Node>(room);
    showRewardLine(holder, awards);
    const Node& all = *holder.children().back();
    // The scale has a floor. Where the awards don't fit even so, the line is cut short and an
    // ellipsis is shown, as in the room of 200 by 30.
    EXPECT_GE(all.scale(), 0.79f);
    return all.children().size();
  };
  EXPECT_EQ(seen({400, 30}), 4u);
  EXPECT_EQ(seen({220, 70}), 4u);  // in two lines
  EXPECT_EQ(seen({200, 30}), 2u);
  EXPECT_TRUE(shown("…"));
}

TEST_F(Rewards, InSmallFitIntoARow) {
  auto& holder = gameUI().container().add<Node>(Size{400, 30});
  showRewardLine(holder, {{10410001, 20}});
  showRewardLine(holder, {{10410002, 5000}, {10300005, 3}, {10000002, 1}, {10110081, 1}});  // in place of the first
  EXPECT_FALSE(shown("x 20"));
  EXPECT_TRUE(shown("x 5000"));
  const auto hero = "x 1英雄:" + config().cardinfo()[10000002].text("cardName");
  EXPECT_LE(shown(hero)->screenBox().right(), holder.screenBox().right());
  // As a column the awards stand under each other, the first with the greater y.
  showRewardLine(holder, {{10300005, 3}, {10410002, 7}}, {.names = true, .column = true});
  const auto thing = config().wupingConfig()[10300005].text("itemName") + " x 3";
  EXPECT_GT(shown(thing)->screenBox().y, shown("x 7")->screenBox().y);
}

TEST_F(Rewards, OfMessagesAndTables) {
  google::protobuf::RepeatedPtrField<netmessage::ghfb_pb::AwardItem> items;
  auto& item = *items.Add();
  item.set_itemid(10300001);
  item.set_itemnum(7);
  item.set_itemcolor(4);
  table("dailyTask", R"({"1": {"awards": [{"itemID": 10410001, "itemNum": 20}]}})");
  const auto won = awardViews(items), due = awardViews(config().table("dailyTask")[1].rows("awards"));
  ASSERT_EQ(won.size() + due.size(), 2u);
  EXPECT_EQ(std::tuple(won[0].id, won[0].num, won[0].color), std::tuple(10300001, 7, 4));
  // The colour comes from the message; a table row without one gives 0.
  EXPECT_EQ(std::tuple(due[0].id, due[0].num, due[0].color), std::tuple(10410001, 20, 0));
}

TEST_F(Rewards, AreDrawnFromTableRows) {
  // A row that sells a hero brings its own colour, which goes before the one in the hero's table.
  // Views can be made from either kind of row, whichever field holds the id.
  table("shopNormal", R"({"1": {"cardID": 10000002, "cardColor": 4}, "2": {"equipID": 10110011}})");
  const auto sold = CardView::of(config().table("shopNormal")[1]), own = CardView::of(config().cardinfo()[10000002]);
  EXPECT_EQ(std::pair(sold.id, sold.color), std::pair(10000002, 4));
  EXPECT_EQ(std::pair(own.id, own.color), std::pair(10000002, config().cardinfo()[10000002].num("colorID")));
  EXPECT_EQ(EquipView::of(config().table("shopNormal")[2]).id, 10110011);
  EXPECT_EQ(EquipView::of(config().equipConfig()[10110011]).id, 10110011);
}

TEST_F(Rewards, DropsAreTheFirstFourWithoutPackages) {
  std::vector<int> ids;
  // The list is cut to four before the package 10800001 is taken out, so three remain and the
  // fifth drop does not move up.
  for (auto& drop : drops({{10410001}, {10800001}, {10300001}, {10110011}, {10300002}})) ids.push_back(drop.id);
  EXPECT_EQ(ids, (std::vector{10410001, 10300001, 10110011}));
}

}  // namespace
