// The game's own client against the practice server: what the player notices of each fault.
#include "../net/net_test.h"
#include "player.h"

using namespace testing;

namespace {

struct ClientAtPractice : NetTest {
  std::atomic<int> questions = 0;  // for the role, as the server has heard them
  PracticeServer server{{.log = [this](auto& line) { questions += line == "game: LoadPlayerRequestMessage"; }}};
  struct Ear : Listening {
  } ear;
  int answers = 0, level = 0;

  ClientAtPractice() {
    ear.on<LoadPlayerResultMessage>([this](auto& m) {
      ++answers;
      level = m.rolebaseinfo().level();
    });
  }
  // Into the game, the first time with a new role.
  void enter() {
    post(server.httpPort(), "/game/Register.php", {{"account", "anna12"}, {"password", "secret1"}});
    const auto request = signIn(server, "anna12", "secret1");
    Ear door;
    int result = -1, chosen = -1;
    door.on<LoginResultMessage>([&](auto& m) { result = m.result(); });
    door.on<ChoosePlayerResultMessage>([&](auto& m) { chosen = m.state(); });
    ASSERT_TRUE(client.connect("localhost", server.gamePort(), [&] { client.send(request); }));
    ASSERT_TRUE(until([&] { return result >= 0; }));
    if (result == 0) return;
    ChoosePlayerRequestMessage choice;
    choice.set_cardid(10000001);
    choice.set_playername("安娜");
    client.send(choice);
    ASSERT_TRUE(until([&] { return chosen == 0; }));
  }
  void ask() { client.send(LoadPlayerRequestMessage{}); }
};

TEST_F(ClientAtPractice, AnswersAndPushesArrive) {
  ASSERT_NO_FATAL_FAILURE(enter());
  answers = 0;
  double best = 1000;  // milliseconds
  for (int i = 1; i <= 20; ++i) {
    const auto start = std::chrono::steady_clock::now();
    ask();
    while (answers < i && std::chrono::steady_clock::now() < start + std::chrono::minutes(1)) director.step(0);
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  EXPECT_EQ(answers, 20);
  EXPECT_LT(best, 16);  // within the next frame
  EXPECT_FALSE(masked);
  server.command("level 60");
  EXPECT_TRUE(until([&] { return level == 60; }));
}

TEST_F(ClientAtPractice, EveryFaultEndsAsThePlayerCanBear) {
  enum End { lost, dropped, broken, late };
  const std::pair<const char*, End> faults[] = {{"truncate", lost}, {"close", lost},     {"oversize", lost},
                                                {"stall", dropped}, {"garbage", broken}, {"slow", late}};
  for (auto [fault, end] : faults) {
    SCOPED_TRACE(fault);
    server.fault("none");
    ASSERT_NO_FATAL_FAILURE(enter());
    answers = questions = 0;
    told.clear();
    server.fault(fault);
    ask();
    if (end == lost) {
      EXPECT_TRUE(until([&] { return !told.empty(); }));
      EXPECT_THAT(told, ElementsAre("leave fight", HasSubstr("网络连接已断开")));
      EXPECT_FALSE(masked) << "over the dialog";
      continue;
    }
    if (end == late) {
      EXPECT_TRUE(until([&] { return answers == 1; }));
      continue;
    }
    if (end == dropped) EXPECT_TRUE(until([&] { return questions == 1; }));  // else it would be answered later
    if (end == broken) EXPECT_TRUE(until([&] { return !masked; }));
    pass(9);
    EXPECT_EQ(masked, end == dropped);
    pass(3);
    EXPECT_FALSE(masked);
    server.fault("none");
    ask();
    EXPECT_TRUE(until([&] { return answers > 0; })) << "the connection stays";
    EXPECT_THAT(told, Each(StrEq("unanswered")));  // the question was asked twice
  }
}

}  // namespace
