/*
 * Checks the player data held by dataCenter(): bags, role, change signals, flags that outlive a
 * restart, and the record of heroes already seen. Tests feed it protobuf messages, then read it
 * back or listen to its signals. Calling restart() closes and rebuilds store, tables and model,
 * which separates what was saved from what was only remembered.
 */
#include "account.pb.h"
#include "build.h"
#include "fight.pb.h"
#include "guide.pb.h"
#include "hero_show.h"
#include "fixture.h"
#include "zhenrong.pb.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Model : public DataTest {
 protected:
  static Records<OneCardItem> cards(std::initializer_list<std::pair<int, int>> idsAndRaces) {
    Records<OneCardItem> all;
    for (const auto& [id, race] : idsAndRaces) {
      all.push_back(std::make_shared<OneCardItem>());
      all.back()->set_cardid(id);
      all.back()->set_raceid(race);
    }
    return all;
  }
  static std::vector<int> ids(const Records<OneCardItem>& cards) {
    std::vector<int> all;
    for (const auto& card : cards) all.push_back(card->cardid());
    return all;
  }
};

TEST_F(Model, Bags) {
  CardBagQueryResultMessage answer;
  // Unique ids "1" to "3" go with card ids 101 to 103; a text looks up the first kind, a number
  // the second.
  for (int i = 1; i <= 3; ++i) {
    answer.add_cards()->set_carduid(std::to_string(i));
    answer.mutable_cards(i - 1)->set_cardid(100 + i);
  }
  auto& bag = dataCenter().cardBagData();
  EXPECT_FALSE(bag.loaded);
  dataCenter().setCardBagData(answer.cards());
  EXPECT_TRUE(bag.loaded);
  EXPECT_EQ(bag.find("2"), bag.find(102));
  EXPECT_EQ(bag.find("7"), nullptr);

  dataCenter().setOldCardBagData(bag);
  // An empty bag does not replace the old one, which is why three cards are still found below.
  dataCenter().setOldCardBagData({});
  bag.find("1")->set_cardlevel(5);
  // The old bag has its own list but shares the cards: this removal does not reach it, the new
  // level does.
  bag.erase(bag.begin() + 1);
  EXPECT_THAT(ids(dataCenter().oldCardBagData()), ElementsAre(101, 102, 103));
  EXPECT_EQ(dataCenter().oldCardBagData()[0]->cardlevel(), 5);  // the same card
}

TEST_F(Model, ChangesAreAnnounced) {
  std::vector<std::string> heard;
  const Connection connections[] = {
      dataCenter().roleChanged.connect([&](auto& role) { heard.push_back("role " + role.playername()); }),
      dataCenter().guideChanged.connect([&](auto&) { heard.push_back("guide"); })};
  RoleBaseInfo role;
  role.set_playername("Ann");
  role.set_level(7);
  // More than 32 bits can hold, so gold() must be wider than that.
  role.set_coin(5'000'000'000);
  dataCenter().setRoleBaseInfo(role);
  dataCenter().setGuideData(std::make_shared<GuideStateResultMessage>());
  EXPECT_THAT(heard, ElementsAre("role Ann", "guide"));
  EXPECT_EQ(dataCenter().level(), 7);
  EXPECT_EQ(dataCenter().gold(), 5'000'000'000);
}

TEST_F(Model, AnotherAccountOrServerStartsAfresh) {
  auto& model = dataCenter();
  std::vector<std::string> came;
  const auto arrival = model.playerChanged.connect([&] { came.push_back(model.playerName()); });
  // Returns what was left right after loggedIn(), before new data comes in: an empty text means
  // the model was cleared.
  const auto login = [&](const std::string& account, int server) {
    model.account = account;
    model.id = server;
    model.loggedIn();
    const std::string kept = model.playerName() + model.billno;
    RoleBaseInfo role;
    role.set_playername(fmt::format("{}@{}", account, server));
    // The same role arriving twice announces the player once: four logins with two loads each give
    // three arrivals.
    for (int load = 0; load < 2; ++load) model.setRoleBaseInfo(role);
    model.setRedModule(3, 1);
    model.billno = " pays";
    return kept;
  };
  EXPECT_EQ(login("ann", 1), "");
  EXPECT_EQ(login("ann", 1), "ann@1 pays");  // a reconnection
  EXPECT_EQ(model.redModule(3), 1);
  EXPECT_EQ(login("ann", 2), "");
  EXPECT_EQ(login("jo", 2), "");
  EXPECT_EQ(model.account, "jo");
  EXPECT_THAT(came, ElementsAre("ann@1", "ann@2", "jo@2"));
}

TEST_F(Model, RedDotsOfUnknownModulesLightNoOther) {
  // These lie outside 0 to 22 and must not spill into a neighbour.
  for (const int module : {-1, 23, 1'000'000}) dataCenter().setRedModule(module, 1);
  for (int module = 0; module < 23; ++module) EXPECT_EQ(dataCenter().redModule(module), 0);
}

TEST_F(Model, RoleReport) {
  // Asking also records: the first call gives false and the same one after it true.
  const auto known = [](int level, const char* name) {
    return dataCenter().isSameRoleData("r1", name, level, "3", "Sea");
  };
  EXPECT_FALSE(known(1, "Ann"));
  EXPECT_TRUE(known(1, "Ann"));
  restart();
  EXPECT_TRUE(known(1, "Ann"));
  EXPECT_FALSE(known(2, "Ann"));
  EXPECT_TRUE(known(2, "Ann"));
  EXPECT_FALSE(known(2, "Jo"));
  EXPECT_TRUE(known(2, "Jo"));
  restart();
  // The first report survived a restart; a change of name alone does not.
  EXPECT_FALSE(known(2, "Jo"));
}

TEST_F(Model, StoredFlags) {
  EXPECT_FALSE(dataCenter().autoLoginFlag());
  EXPECT_EQ(dataCenter().getEnterBackgroundTime(), 0);
  dataCenter().setEnterBackgroundTime(1'700'000'001);
  dataCenter().setAutoLoginFlag(true);
  restart();
  EXPECT_TRUE(dataCenter().autoLoginFlag());
  EXPECT_EQ(dataCenter().getEnterBackgroundTime(), 1'700'000'001);
  dataCenter().setAutoLoginFlag(false);
  EXPECT_FALSE(dataCenter().autoLoginFlag());
}

TEST_F(Model, HeroShow) {
  table("equipShizhuangConfig", R"({"1": {"cardId": 10010001, "relatedCardId": 10019001}})");
  dataCenter().uid = "u";
  dataCenter().serverId = 3;
  const auto stored = [] { return localStorage().getStringForKey("u3heroshow"); };
  // The -1 stands for no signal yet, which an empty list could not tell from a signal without
  // heroes.
  std::vector<int> announced = {-1};
  const auto connection = dataCenter().newHeroes.connect([&](auto& heroes) { announced = ids(heroes); });

  // The first check finds no record, so it stores the cards as seen and announces nothing. Card 5
  // of race 7 is left out, as the record has groups 1 to 6.
  EXPECT_THAT(checkHeroShow(cards({{10010001, 2}, {10010002, 1}, {5, 7}})), IsEmpty());
  EXPECT_EQ(stored(), R"({"1":{"10010002":{"cardID":"10010002"}},"2":{"10010001":{"cardID":"10010001"}},)"
                      R"("3":{},"4":{},"5":{},"6":{}})");
  EXPECT_THAT(announced, ElementsAre(-1));

  // A form of a seen card and the captain are not new.
  EXPECT_THAT(ids(checkHeroShow(cards({{10010004, 1}, {10019001, 2}, {10000200, 1}, {10010001, 2}, {10010003, 1}}))),
              ElementsAre(10010004, 10010003));
  EXPECT_THAT(announced, ElementsAre(10010004, 10010003));
  updateHeroShow(10010003, 1);
  const std::string after = stored();
  updateHeroShow(10010003, 1);
  EXPECT_EQ(stored(), after);
  EXPECT_THAT(ids(checkHeroShow(cards({{10010003, 1}}))), IsEmpty());
  // Unlike the first check, a later one announces even an empty result.
  EXPECT_THAT(announced, IsEmpty());

  dataCenter().serverId = 4;  // a store of its own, where only the form was seen
  checkHeroShow(cards({{10019001, 2}}));
  EXPECT_THAT(checkHeroShow(cards({{10010001, 2}})), IsEmpty());
  // An unreadable record counts as none: the cards are stored afresh and none is new.
  localStorage().setStringForKey("u4heroshow", "{broken");
  EXPECT_THAT(checkHeroShow(cards({{10010009, 1}})), IsEmpty());
  EXPECT_THAT(checkHeroShow(cards({{10010009, 1}})), IsEmpty());
}

TEST_F(Model, AggregatorLabel) {
  const Build before = build();
  build().quickChannelID = "52";
  EXPECT_EQ(quickChannel(), "ios_le8");
  build().quickChannelID = "7";
  EXPECT_EQ(quickChannel(), "ios_quick");
  build() = before;
}

}  // namespace
