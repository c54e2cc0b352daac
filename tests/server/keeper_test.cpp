#include "server/keeper.h"
#include <fstream>
#include <gmock/gmock.h>

#include "account.pb.h"
#include "fixtures.h"

using namespace testing;
using practice::State;

namespace {

struct KeeperTest : Test {
  const std::filesystem::path folder = freshFolder(), file = folder / "record";
  std::vector<std::string> warned;
  const practice::Keeper keeper{file, [this](const std::string& fault) { warned.push_back(fault); }};
  KeeperTest() { std::filesystem::create_directories(folder); }
  ~KeeperTest() override { std::filesystem::remove_all(folder); }

  static State captain(int level) {
    State state;
    (*state.mutable_accounts())["anna"].set_uid("100001");
    auto& role = (*state.mutable_roles())["anna@1"];
    (*role.mutable_numbers())["level"] = level;
    (*role.mutable_numbers())["gold"] = 4321;
    return state;
  }
  static int64_t number(const State& state, const std::string& name) {
    const auto role = state.roles().find("anna@1");
    return role != state.roles().end() && role->second.numbers().contains(name) ? role->second.numbers().at(name) : 0;
  }
  void put(const std::string& text) { std::ofstream(file) << text; }
  std::string text() const {
    std::ifstream in(file);
    return {std::istreambuf_iterator<char>(in), {}};
  }
};

TEST_F(KeeperTest, ASpoiltRecordFallsBackOnTheOneBefore) {
  EXPECT_TRUE(keeper.load().accounts().empty());
  ASSERT_TRUE(keeper.save(captain(1)) && keeper.save(captain(2)));
  const auto whole = text();
  EXPECT_EQ(number(keeper.load(), "level"), 2);
  for (auto& spoilt :
       {std::string(), whole.substr(0, whole.size() / 2), std::string(whole.size(), '\0'), std::string("{}")}) {
    ASSERT_TRUE(keeper.save(captain(1)) && keeper.save(captain(2)));
    put(spoilt);
    for (int start = 0; start < 2; ++start) EXPECT_EQ(number(keeper.load(), "level"), 1) << spoilt;
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".broken"));
  }
}

TEST_F(KeeperTest, AnEntryThatNobodyUnderstandsCostsNoOther) {
  ASSERT_TRUE(keeper.save(captain(3)));
  const auto whole = text();
  const std::string level = "\"level\":\"3\"";
  for (std::string odd : {R"("level":"1000000000000000000000000")", R"("level":"x")"}) {
    put(std::string(whole).replace(whole.find(level), level.size(), odd));
    warned.clear();
    const auto state = keeper.load();
    EXPECT_EQ(number(state, "gold"), 4321) << odd;
    EXPECT_EQ(number(state, "level"), 0) << odd;
    EXPECT_THAT(warned, ElementsAre(HasSubstr("numbers level"))) << odd;
  }
  const std::string numbers = "\"numbers\":";
  put(std::string(whole).replace(
      whole.find(numbers), numbers.size(),
      R"("messages":{"New":{"@type":"type.googleapis.com/netmessage.New","x":1}},"numbers":)"));
  EXPECT_EQ(number(keeper.load(), "level"), 3);
}

TEST_F(KeeperTest, ASpoiltCaptainIsTakenFromTheRecordBefore) {
  for (std::string spoilt : {"\"level\":\"2\"", "\"uid\":\"100001\""}) {
    ASSERT_TRUE(keeper.save(captain(1)) && keeper.save(captain(2)));
    const auto whole = text();
    put(std::string(whole).replace(whole.find(spoilt), spoilt.size(), spoilt.substr(0, spoilt.find(':')) + ":[{}]"));
    const auto state = keeper.load();
    EXPECT_EQ(number(state, "level"), spoilt.find("level") == 1 ? 1 : 2);
    EXPECT_EQ(number(state, "gold"), 4321);
    EXPECT_EQ(state.accounts().at("anna").uid(), "100001");
    EXPECT_TRUE(std::filesystem::remove(file.string() + ".broken"));
  }
}

// His level, say, would be the lowest, and nobody would hear of it.
TEST_F(KeeperTest, ADamagedNameIsNoOtherField) {
  const auto captain = [](int level) {
    State state = KeeperTest::captain(level);
    RoleBaseInfo role;
    role.set_level(level);
    (*(*state.mutable_roles())["anna@1"].mutable_messages())["RoleBaseInfo"].PackFrom(role);
    return state;
  };
  ASSERT_TRUE(keeper.save(captain(59)) && keeper.save(captain(60)));
  auto damaged = text();
  const auto at = damaged.find("\"level\":60");
  ASSERT_NE(at, damaged.npos);
  damaged[at + 5] = 'm';
  put(damaged);
  RoleBaseInfo role;
  ASSERT_TRUE(keeper.load().roles().at("anna@1").messages().at("RoleBaseInfo").UnpackTo(&role));
  EXPECT_EQ(role.level(), 59);
  EXPECT_THAT(warned, ElementsAre(HasSubstr("as the record before has it")));
}

TEST_F(KeeperTest, WhatCantBeReadOrWrittenIsSaid) {
  std::filesystem::create_directories(file / "in the way");
  EXPECT_THROW(keeper.load(), std::runtime_error);
  EXPECT_FALSE(keeper.save(captain(1)));
  std::filesystem::remove_all(file);
  ASSERT_TRUE(keeper.save(captain(1)));
  std::filesystem::create_directories(file.string() + ".part/in the way");
  EXPECT_FALSE(keeper.save(captain(2)));
  EXPECT_EQ(number(keeper.load(), "level"), 1);
}

}  // namespace
