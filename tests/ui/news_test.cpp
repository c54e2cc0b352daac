// What comes by itself, what is asked again, and what goes with the player.
#include "account.pb.h"
#include "arena.pb.h"
#include "fixture.h"
#include "rooms.h"
#include "ui_keys.h"

namespace {

using testing::ElementsAre;
using News = GameUI::News;

struct NewsTest : GameTest {
  std::vector<std::string> came;
  // Records the name when the news is let through, not when it is handed over, so came shows the
  // order of opening.
  void comes(News news, const std::string& what) {
    gameUI().comes(news, [this, what] { came.push_back(what); });
  }
};

// Stands for the result screen of a fight. With it open, feasts may come although the fight still
// counts as going on, but offers may not.
struct Result : BasePanel {
  using BasePanel::BasePanel;
  bool isResult() const override { return true; }
};

// A screen that waits is put back after the fight that closed it, and while it is open no offer
// comes.
struct Feast : BasePanel {
  using BasePanel::BasePanel;
  InFights inFights() const override { return InFights::waits; }
};

TEST_F(NewsTest, NeverOpenOverAFight) {
  screen<Result>(kCCB_PvpItem, "<layout/>");
  comes(News::feast, "feast before");
  fighting = true;
  comes(News::feast, "feast");
  comes(News::offer, "offer");
  // However long the fight lasts, time alone brings nothing.
  pass(5);
  EXPECT_THAT(came, ElementsAre("feast before"));
  gameUI().add(kCCB_PvpItem);
  // Lets the waiting feast through above the result; the offer handed over after it stays behind.
  gameUI().openNews();
  EXPECT_THAT(came, ElementsAre("feast before", "feast"));
  comes(News::feast, "feast above the result");
  pass(1);
  fighting = false;  // what a sweep has brought is read in peace, too
  pass(0.2);
  EXPECT_THAT(came, ElementsAre("feast before", "feast", "feast above the result"));
  // The end of the fight was not enough for the offer: it comes once the result is gone as well.
  gameUI().removeNow(kCCB_PvpItem);
  pass(0.2);
  EXPECT_THAT(came, ElementsAre("feast before", "feast", "feast above the result", "offer"));
}

TEST_F(NewsTest, OffersComeOneAfterTheOther) {
  screen<Feast>(kCCB_LevelUpPanel, "<layout/>");
  screen<Feast>(kCCB_PvpItem, "<layout/>");
  gameUI().add(kCCB_LevelUpPanel);
  // This offer opens a screen itself, which has to hold back the offer behind it until it is
  // closed.
  gameUI().comes(News::offer, [] { gameUI().add(kCCB_PvpItem); });
  comes(News::offer, "offer");
  pass(1);
  EXPECT_FALSE(gameUI().get(kCCB_PvpItem)) << "the feast is open";
  gameUI().remove(kCCB_LevelUpPanel);
  pass(1);
  EXPECT_TRUE(gameUI().get(kCCB_PvpItem));
  EXPECT_THAT(came, ElementsAre());
  gameUI().remove(kCCB_PvpItem);
  pass(1);
  EXPECT_THAT(came, ElementsAre("offer"));
}

TEST_F(NewsTest, AFeastThatAFightHasCutShortComesBack) {
  screen<Feast>(kCCB_LevelUpPanel, R"(<layout><label text="升级"/></layout>)");
  gameUI().add(kCCB_LevelUpPanel);
  // Closes the panel as the start of a fight does. It is remembered and shown again soon after
  // fighting turns false.
  gameUI().clear();  // its record has come
  fighting = true;
  pass(1);
  EXPECT_FALSE(shown("升级"));
  fighting = false;
  pass(0.2);
  EXPECT_TRUE(shown("升级"));
  gameUI().clear();
  // What was remembered belongs to the player: after he has left, the same clear() is not followed
  // by a return.
  dataCenter().playerLeft();
  pass(0.2);
  EXPECT_FALSE(gameUI().get(kCCB_LevelUpPanel));
}

// A question survives clear() in the same way as a feast, without a screen of its own being
// registered here.
TEST_F(NewsTest, AQuestionWaitsForTheEndOfAFight) {
  ::confirm("遇到隐藏敌人，前往？", [] {});
  gameUI().clear();  // its record has come
  fighting = true;
  pass(1);
  EXPECT_FALSE(shown("遇到隐藏敌人，前往？"));
  fighting = false;
  pass(0.2);
  EXPECT_TRUE(shown("遇到隐藏敌人，前往？"));
}

TEST_F(NewsTest, QuestionsGoWithThePlayer) {
  ::confirm("花费10钻石？", [this] { came.push_back("paid"); });
  dataCenter().playerLeft();
  // No time passes in between: the question has to be gone as soon as playerLeft() returns.
  EXPECT_FALSE(shown("花费10钻石？"));
}

// Opened by the answer to its query, and asks for something more itself.
struct Page : BasePanel {
  explicit Page(Layout& l) : BasePanel(l) {
    // Asked in the constructor, so opening the page sends this second query, and its answer fills
    // in the name.
    ask(LoadPlayerRequestMessage(), [this](const LoadPlayerResultMessage& player) {
      ui.get<Label>("nameTTF").setText(player.rolebaseinfo().playername());
    });
  }
};

TEST_F(NewsTest, AnOpenScreenAsksAgainWhereItIs) {
  ASSERT_TRUE(connect());
  screen<Page>(kCCB_PvpItem, R"(<layout><label name="nameTTF"/></layout>)");
  screen<Feast>(kCCB_MailPanel, "<layout/>");
  struct Room : Listening {
  } room;
  // The page opens from the answer to a query that was sent outside it. This is the chain that
  // askAnew() has to go through again.
  room.on<PlayerSimpleInfoQueryResultMessage>([] { gameUI().openOrGet(kCCB_PvpItem); });
  const auto named = [](const char* name) {
    LoadPlayerResultMessage player;
    player.mutable_rolebaseinfo()->set_playername(name);
    return player;
  };
  client.send(PlayerSimpleInfoQueryRequestMessage());
  ASSERT_TRUE(sent<PlayerSimpleInfoQueryRequestMessage>());
  answer(PlayerSimpleInfoQueryResultMessage());
  ASSERT_TRUE(sent<LoadPlayerRequestMessage>());
  answer(named("海风"));
  EXPECT_EQ(text("nameTTF"), "海风");

  const auto& above = gameUI().add(kCCB_MailPanel);
  // Sends the query that once led to the page, not the page's own. Its answer reaches the room
  // again, the page asks for the player anew, and it keeps its place below the mail panel instead
  // of coming to the front.
  gameUI().askAnew();
  ASSERT_TRUE(sent<PlayerSimpleInfoQueryRequestMessage>());
  answer(PlayerSimpleInfoQueryResultMessage());
  EXPECT_GT(above.node().placeAmongSiblings(), gameUI().get(kCCB_PvpItem)->node().placeAmongSiblings());
  ASSERT_TRUE(sent<LoadPlayerRequestMessage>());
  answer(named("浪花"));
  EXPECT_EQ(text("nameTTF"), "浪花");
}

// Opened first, and asked for afterwards by whoever opened it.
struct Ranks : BasePanel {
  // Listens without asking, so it can be refreshed only if the query of whoever opened it is
  // repeated.
  explicit Ranks(Layout& l) : BasePanel(l) {
    on<ArenaQueryResultMessage>([this](auto& arena) { ui.get<Label>("rankTTF").setText(arena.challengeremain()); });
  }
};

// Runs twice: first the connection breaks with a mere query unanswered, then with a purchase. The
// first leaves both screens open. The second closes the mail panel, which has no query to repeat,
// and reports one lost step.
TEST_F(NewsTest, AfterALostStepWhatCannotAskClosesAndNothingIsDoneTwice) {
  screen<Ranks>(kCCB_PvpItem, R"(<layout><label name="rankTTF"/></layout>)");
  screen<BasePanel>(kCCB_MailPanel, "<layout/>");  // shows what it was once given
  int lost = 0;
  const auto told = gameUI().stepLost.connect([&] { ++lost; });
  // The order matters, since lost is not reset: it has to be 0 after the first round and 1 after
  // the second.
  for (const bool step : {false, true}) {
    ASSERT_TRUE(connect());
    gameUI().add(kCCB_PvpItem);
    gameUI().add(kCCB_MailPanel);
    client.send(ArenaQueryRequestMessage());
    answer(ArenaQueryResultMessage());
    if (step) client.send(ArenaBuyChallengeRequestMessage());
    else client.send(ArenaQueryRequestMessage());
    next();
    client.closeSocket();
    peer.hangUp();

    ASSERT_TRUE(connect());
    gameUI().askAnew();
    EXPECT_EQ(next().id, messageId<ArenaQueryRequestMessage>());
    // The ping marks the end of what askAnew() sent. As it follows directly on the one arena
    // query, neither a second query nor the purchase was sent again.
    client.send(PingMessage());
    EXPECT_EQ(next().id, messageId<PingMessage>());
    pass(0.1);
    EXPECT_TRUE(gameUI().get(kCCB_PvpItem));
    EXPECT_EQ(gameUI().get(kCCB_MailPanel) == nullptr, step);
    EXPECT_EQ(lost, step);
    // Closes what is left, so that the second round opens both screens anew.
    gameUI().clear(true);
    client.closeSocket();
    peer.hangUp();
  }
}

}  // namespace
