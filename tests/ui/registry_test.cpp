// What lies open, in which order it comes and goes, and what a closed screen leaves behind.
#include "fixture.h"
#include "rooms.h"
#include "ui_keys.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by the screens, which cannot reach the fixture; its constructor empties the list for each
// test.
std::vector<std::string> said;
// Hands over the lines and leaves the list empty, so each expectation sees just what came since
// the last one.
std::vector<std::string> takeSaid() { return std::exchange(said, {}); }

struct Panel : BasePanel {
  explicit Panel(Layout& l) : BasePanel(l) {
    // Ticks once a second for as long as the screen lives, which gives away a timer that outlives
    // it.
    every(1, [] { said.push_back("tick"); });
  }
  void didFinishLaunching() override { said.push_back(fmt::format("{} starts", key())); }
  void closed() override { said.push_back(fmt::format("{} ends", key())); }
};
struct Light : Screen {
  using Screen::Screen;
  bool closesAtOnce() const override { return true; }
  void didFinishLaunching() override { said.push_back("light starts"); }
};
struct Hub : Panel {
  using Panel::Panel;
  // A fight leaves this screen registered but invisible, and adding it again shows the same
  // object.
  InFights inFights() const override { return InFights::hides; }
};
struct Clouds : Light {
  using Light::Light;
  InFights inFights() const override { return InFights::stays; }
};

constexpr auto kEmpty = "<layout/>";

class Registry : public GameTest {
 protected:
  Registry() {
    said.clear();
    // The first two screens find their music through these rows; the mail panel has none and
    // leaves the music as it is.
    table("sysOpen", R"({"1":{"bgMusic":"arena"},"2":{"bgMusic":"castle"}})");
    for (Key key : {kCCB_PvpItem, kCCB_ProtectPrincessPanel, kCCB_MailPanel, kCCB_NotificationPanel})
      screen<Panel>(key, kEmpty);
    screen<Hub>(kCCB_MainPanel, kEmpty);
    screen<Light>(kCCB_ServerPanel, kEmpty);
    screen<Clouds>(kCCB_LoadingYunPanel, kEmpty);
  }
  std::vector<Key> open() const {
    std::vector<Key> keys;
    for (auto& [key, s] : gameUI().getAllUI()) keys.push_back(key);
    return keys;
  }
  std::string music() const { return pack.sound->music; }
};

TEST_F(Registry, MusicFollowsTheLastScreenAndThenTheMainOne) {
  gameUI().add(kCCB_PvpItem);
  EXPECT_EQ(music(), "ui_sound/arena.mp3");
  gameUI().add(kCCB_MailPanel);  // none of its own
  EXPECT_EQ(music(), "ui_sound/arena.mp3");
  gameUI().add(kCCB_ProtectPrincessPanel);
  EXPECT_EQ(music(), "ui_sound/castle.mp3");
  // Closing does not go back to the arena's music, although that screen is still open: the main
  // track takes over.
  gameUI().removeNow(kCCB_ProtectPrincessPanel);
  EXPECT_EQ(music(), "ui_sound/stage_select_bgm.mp3");
  // Puts a marker in place of the track's name. Starting the main track a second time would
  // overwrite it.
  pack.sound->music = "goes on";  // whoever comes to the harbour hears no new beginning
  gameUI().add(kCCB_MainPanel);
  EXPECT_EQ(music(), "goes on");
}

TEST_F(Registry, AClosedScreenIsGoneToThePlayerAtOnceAndToCodeALittleLater) {
  auto& screen = gameUI().add(kCCB_MailPanel);
  screen.close();
  EXPECT_FALSE(screen.node().visible());
  // A closed screen can still be reached for a moment, so code that holds the reference may finish
  // its work.
  EXPECT_EQ(gameUI().get(kCCB_MailPanel), &screen);
  pass(0.1);
  EXPECT_EQ(gameUI().get(kCCB_MailPanel), nullptr);
  // Two seconds are time enough for two ticks, had the timer survived.
  pass(2);
  EXPECT_THAT(takeSaid(), ElementsAre("MailPanel starts", "MailPanel ends"));  // its timer died with it
}

TEST_F(Registry, ReopeningAClosingScreenGivesANewOneThatStays) {
  // Static, so the lambdas can use it without a capture; with one, the plus sign could not turn
  // them into plain function pointers of one type.
  static constexpr Key key = kCCB_MailPanel;
  for (auto reopen : {+[] { return &gameUI().add(key); }, +[] { return &gameUI().openOrGet(key); },
                      +[] { return gameUI().removeAllUIAndOpen(key); }}) {
    auto& old = gameUI().add(kCCB_MailPanel);
    old.close();
    auto* fresh = reopen();
    EXPECT_NE(fresh, &old);
    // Time for the old screen's delayed end. It has to remove that very object and not whatever
    // now lies under the same key.
    pass(0.2);
    EXPECT_EQ(gameUI().get(kCCB_MailPanel), fresh);
    EXPECT_TRUE(fresh->node().shown());
    gameUI().removeNow(kCCB_MailPanel);
  }
}

TEST_F(Registry, AnOpenScreenIsGivenBack) {
  auto& screen = gameUI().add(kCCB_MailPanel);
  EXPECT_EQ(&gameUI().openOrGet(kCCB_MailPanel), &screen);
  EXPECT_THAT(logging::recent(), IsEmpty());
  // Both calls return the open screen, but add() expects there to be none and logs the key, while
  // openOrGet() stays silent.
  EXPECT_EQ(&gameUI().add(kCCB_MailPanel), &screen);
  EXPECT_THAT(logging::recent(), ElementsAre(testing::HasSubstr("MailPanel")));
}

TEST_F(Registry, NavigationClosesAllButTheHubAndTheNews) {
  bool home = false;
  gameUI().backToMain = [&] { home = true; };
  for (Key key : {kCCB_MainPanel, kCCB_NotificationPanel, kCCB_PvpItem, kCCB_MailPanel}) gameUI().add(key);
  // As the target is open, this call leaves the others alone as well, and all four remain.
  gameUI().removeAllUIAndOpen(kCCB_MailPanel);  // open already: nothing closes
  pass(0.1);
  EXPECT_EQ(open().size(), 4u);
  // This variant closes the others before it returns, so no time has to pass before looking. The
  // hub and the notifications stay.
  gameUI().removeNowAllUIAndOpen(kCCB_ProtectPrincessPanel);
  EXPECT_THAT(open(), ElementsAre(kCCB_MainPanel, kCCB_NotificationPanel, kCCB_ProtectPrincessPanel));
  EXPECT_FALSE(home);
  // Without a key the way leads home: backToMain is called at once, and the open panel goes a
  // little later.
  gameUI().removeAllUIAndOpen();
  EXPECT_TRUE(home);
  pass(0.1);
  EXPECT_THAT(open(), ElementsAre(kCCB_MainPanel, kCCB_NotificationPanel));
}

TEST_F(Registry, AFightHidesTheHubAndKeepsTheClouds) {
  for (Key key : {kCCB_MainPanel, kCCB_LoadingYunPanel, kCCB_MailPanel}) gameUI().add(key);
  gameUI().clear();
  // The order is that of getAllUI(), not of opening: the hub was opened first and is listed
  // second.
  EXPECT_THAT(open(), ElementsAre(kCCB_LoadingYunPanel, kCCB_MainPanel));
  EXPECT_TRUE(gameUI().get(kCCB_LoadingYunPanel)->node().visible());
  EXPECT_FALSE(gameUI().get(kCCB_MainPanel)->node().visible());
  gameUI().add(kCCB_MainPanel);  // the same one comes back
  EXPECT_TRUE(gameUI().get(kCCB_MainPanel)->node().visible());
  // With true, clear() spares neither the clouds nor the hub.
  gameUI().clear(true);
  EXPECT_THAT(open(), IsEmpty());
}

TEST_F(Registry, AFirstOpenTalkStartsTheScreenItself) {
  bool due = true;
  // A result of true means that the talk takes over the start, so the screen's own
  // didFinishLaunching() is not called. With false it follows directly after the talk.
  gameUI().playSystemOpenTalk = [&](Screen& screen) {
    said.push_back(fmt::format("talk of {}", screen.key()));
    EXPECT_EQ(gameUI().get(screen.key()), &screen);  // in place already
    return due;
  };
  gameUI().add(kCCB_MailPanel);
  EXPECT_THAT(takeSaid(), ElementsAre("talk of MailPanel"));
  due = false;
  gameUI().add(kCCB_PvpItem);
  EXPECT_THAT(takeSaid(), ElementsAre("talk of PvpItem", "PvpItem starts"));
  gameUI().add(kCCB_ServerPanel);
  // For this light screen no talk is asked about at all.
  EXPECT_THAT(takeSaid(), ElementsAre("light starts"));
}

TEST_F(Registry, AShakeEndsWhereItBegan) {
  gameUI().shake(2);
  std::vector<std::pair<float, float>> way;
  for (int i = 0; i < 9; ++i) {
    director.step(0.03);
    auto at = gameUI().container().position();
    // Several steps can fall on one position, so only changes are kept: nine steps leave four
    // places, the last of them the origin.
    if (way.empty() || way.back() != std::pair(at.x, at.y)) way.emplace_back(at.x, at.y);
  }
  EXPECT_THAT(way, ElementsAre(std::pair(-10, -16), std::pair(8, 4), std::pair(-6, -8), std::pair(0, 0)));
  gameUI().add(kCCB_MailPanel);
  gameUI().shake();
  director.step(0.03);
  // Cut short in the middle, the container must not keep the offset it had at that moment.
  gameUI().removeNow(kCCB_MailPanel);  // a panel's end ends it
  director.step(0.03);
  EXPECT_EQ(gameUI().container().position(), Point{});
}

TEST_F(Registry, APanelTakesWhatItsControlsDont) {
  struct Feeling : BasePanel {
    explicit Feeling(Layout& l) : BasePanel(l) {
      button("oneMBn", [] { said.push_back("one"); });
      button("twoMBn", [] { said.push_back("two"); });
    }
    // Reached by touches that no enabled button has taken, which the test uses to tell who got
    // them.
    void touchBegan(Point) override { said.push_back("began"); }
    void touchEnd(Point) override { said.push_back("end"); }
  };
  screen<Feeling>(kCCB_ChatPanel, R"(<layout><button name="oneMBn" frame="plus.png" x="100" y="100"/>
                                     <button name="twoMBn" frame="plus.png" x="200" y="100"/></layout>)");
  auto& panel = dynamic_cast<BasePanel&>(gameUI().add(kCCB_ChatPanel));
  EXPECT_TRUE(blocked());
  EXPECT_THAT(takeSaid(), ElementsAre("began", "end"));
  director.touches.began({20, 20});
  // A cancelled touch ends for the panel like any other, so each beginning has its end.
  director.touches.cancelled();
  EXPECT_THAT(takeSaid(), ElementsAre("began", "end"));

  // Switches off the buttons except the one given. A tap on the disabled one falls through to the
  // panel, which hears it begin and end.
  panel.setAllButtonEnabled(false, panel.find<Button>("oneMBn"));
  tap("oneMBn");
  tap("twoMBn");
  EXPECT_THAT(takeSaid(), ElementsAre("one", "began", "end"));
  // One sound for two taps: the disabled button made none.
  EXPECT_THAT(pack.sound->played, ElementsAre("ui_sound/ui_bt_normal.mp3"));
  panel.setAllButtonEnabled(true);
  tap("twoMBn");
  EXPECT_THAT(takeSaid(), ElementsAre("two"));
  // This layer is what keeps touches from the things below; hidden, it lets them through.
  panel.layerTouch()->setVisible(false);
  EXPECT_FALSE(blocked());
}

TEST_F(Registry, ScreensLeaveNothingBehind) {
  auto round = [&] {
    gameUI().add(kCCB_MailPanel).close();
    pass(0.1);
  };
  // One round goes first, so that whatever is set up once and kept is already counted. After that,
  // anything left by a round would show up fifty times.
  round();
  const auto before = director.counts();
  for (int i = 0; i < 50; ++i) round();
  EXPECT_EQ(director.counts(), before);
}

struct TwinPanel : Panel {
  static constexpr Key key = "TwinPanel";
  using Panel::Panel;
};
struct TwinCell : Piece {
  static constexpr auto layout = "TwinCell";
  using Piece::Piece;
};

// What is called like another would take its place without a word.
template <class Entry> void expectOneOfAName(auto& registry) {
  // The registry belongs to the whole program, so it is copied here and put back at the end, or
  // the twins would remain for later tests.
  const auto before = registry;
  Entry();
  // The statement runs in a child process, which dies. The test's own process keeps the first
  // entry and goes on.
  EXPECT_DEATH(Entry(), "registered twice: Twin");
  registry = before;
}
TEST(RegistryDeathTest, ANameIsTakenOnce) {
  expectOneOfAName<RegisterScreen<TwinPanel>>(screenClasses());
  expectOneOfAName<RegisterPiece<TwinCell>>(pieceClasses());
}

}  // namespace
