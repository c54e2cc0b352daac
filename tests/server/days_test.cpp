#include "server/days.h"
#include "account.pb.h"
#include "fixture.h"
#include "server/answers.h"

using namespace testing;
using practice::Player;

namespace {

bool failing = false;
int mornings = 0;
const practice::OnNewDay fails([](Player&) {
  if (failing) throw practice::Refused("nobody knows him");
});
const practice::OnNewDay follows([](Player&) { ++mornings; });

const practice::Deadline rest("rest of a test");
constexpr int64_t kSpent = 5'000'000'000;
int left = 0;
int64_t spent = 0;
const practice::Command begin("rest", [](Player& player, std::istream&) {
  rest.start(player, 600);
  player.number("spent in a test") = kSpent;
});
const practice::Command look("rests", [](Player& player, std::istream&) {
  left = rest.left(player);
  spent = player.number("spent in a test");
});

struct Days : PracticeTest {
  std::unique_ptr<Line> line = play();
  void pass(const std::string& time) {
    server->command(time);
    line->ask<PingResultMessage>(PingMessage{});
  }
};

TEST_F(Days, ARoomThatFailsIsNamedAndCostsTheOthersNothing) {
  failing = true;
  mornings = 0;
  pass("day +1");
  failing = false;
  EXPECT_EQ(mornings, 1);
  EXPECT_THAT(warned, ContainsRegex("days_test.cpp:[0-9]+: nobody knows him"));
}

TEST_F(Days, WhatBeganOnAWrongDateEndsInTimeOnceTheClockIsRight) {
  pass("day +365");
  server->command("rest");
  pass("day -365");
  server->command("rests");
  EXPECT_THAT(left, AllOf(Gt(500), Le(600)));
  EXPECT_EQ(spent, kSpent) << "no moment, however large";
  pass("clock +601");
  server->command("rests");
  EXPECT_EQ(left, 0);
}

TEST_F(Days, ADateComesOnceHoweverTheClockIsSet) {
  mornings = 0;
  const std::pair<const char*, int> moves[] = {{"day +1", 1},   {"day -1", 1}, {"day +1", 1},  {"day +400", 2},
                                               {"day -400", 2}, {"day +1", 3}, {"day +399", 3}};
  for (auto& [move, all] : moves) {
    pass(move);
    EXPECT_EQ(mornings, all) << move;
  }
}

}  // namespace
