/*
 * Checks that red dots follow the server's flags, the player's level and the state of single
 * heroes. The fixture writes one layout in which nodes name their modules, then builds it. Tests
 * put flags and a level into the shared data center, and the nodes show or hide themselves on the
 * change. Flags set without redChanged() are not yet announced, so says() ends with it.
 */
#include "red_dots.h"

#include "account.pb.h"
#include "fixture.h"

namespace {

struct RedDots : GameTest {
  RedDots() {
    table("sysOpen", R"({"10": {"minLevel": 10}, "11": {"minLevel": 3}})");
    write("layouts/Dots.xml", R"(<layout>
      <button name="mailMBn" frame="button_gold.png" size="200,60" red="mail"/>
      <sprite name="taskSpr" frame="news_flag.png" red="task"/>
      <sprite name="chatSpr" frame="news_flag.png" red="talk_personal talk_gonghui"/>
      <sprite name="heroesSpr" frame="news_flag.png" red="card_suipian"/>
      <sprite name="newsJinhuaSpr" frame="news_flag.png"/><sprite name="newsTianfuSpr" frame="news_flag.png"/>
    </layout>)");
    // Built here and not as a plain member, because the layout file has to be written first.
    ui.emplace("Dots");
  }
  void level(int level) {
    RoleBaseInfo role;
    role.set_level(level);
    dataCenter().setRoleBaseInfo(role);
  }
  // Sets the flags one by one and announces them together, so the dots are judged on the complete
  // set.
  void says(std::map<int, int> flags) {
    for (auto [module, flag] : flags) dataCenter().setRedModule(module, flag);
    dataCenter().redChanged();
  }
  bool on(const char* name) { return ui->get<Node>(name).visible(); }
  std::optional<Layout> ui;
};
constexpr int task = 1, mail = 9, personal = 13, guild = 19;

TEST_F(RedDots, FollowTheServer) {
  Node& dot = *ui->get<Button>("mailMBn").children().at(0);
  // The button is 200 by 60, so the dot sits 8 points in from the right and the top edge.
  EXPECT_EQ(dot.position(), (Point{192, 52}));
  says({{mail, 1}});
  EXPECT_FALSE(dot.visible());  // no player yet
  // The flag that came before the player was kept: his level alone brings the dot out.
  level(4);
  EXPECT_TRUE(dot.visible());
  EXPECT_TRUE(Layout("Dots").get<Button>("mailMBn").children().at(0)->visible());  // a page opened later
  // A flag of 2 means off here, as 1 means on.
  says({{mail, 2}});
  EXPECT_FALSE(dot.visible());
}

TEST_F(RedDots, WaitUntilTheLevelThatOpensTheSystemIsPassed) {
  level(10);
  says({{task, 1}});
  EXPECT_FALSE(on("taskSpr"));
  // Row 10 asks for level 10, yet the dot needs more than that: 10 hides it and 11 shows it.
  level(11);
  EXPECT_TRUE(on("taskSpr"));
}

TEST_F(RedDots, OfSeveralModulesShowAnyOfThem) {
  level(1);
  says({{personal, 1}, {guild, 2}});
  EXPECT_TRUE(on("chatSpr"));
  // The guild's flag is still 2 from before, so with this one no module is left to keep the dot
  // on.
  says({{personal, 2}});
  EXPECT_FALSE(on("chatSpr"));
}

TEST_F(RedDots, OfHeroes) {
  level(1);
  EXPECT_FALSE(on("heroesSpr"));
  dataCenter().setCardRedData({{"a", 1}, {"b", 2}, {"c", 3}, {"d", 0}});
  dataCenter().redChanged();
  EXPECT_TRUE(on("heroesSpr"));
  // The number works as two bits: 1 lights the first sprite, 2 the second, 3 both and 0 neither. A
  // card that was never reported counts as 0.
  const std::tuple<const char*, bool, bool> cases[] = {
      {"a", true, false}, {"c", true, true}, {"b", false, true}, {"d", false, false}, {"unknown", false, false}};
  for (auto [card, evolution, talent] : cases) {
    updateRedCard(*ui, card);
    EXPECT_EQ(on("newsJinhuaSpr"), evolution) << card;
    EXPECT_EQ(on("newsTianfuSpr"), talent) << card;
  }
}

}  // namespace
