// Pages that are swiped sideways, as a hero's page is.
#include "neighbours.h"

#include "fixture.h"
#include "rooms.h"

namespace {

struct NumberPage : Piece {
  static constexpr auto layout = "NumberPage";
  using Piece::Piece;
  // The reference is bound by name while the page is constructed, so the name has to match a label
  // in the layout that Swipes writes.
  Label& numberTTF = outlet("numberTTF");
  // Static, so that the count does not depend on which page took the tap; the cases set it back to
  // 0 themselves.
  static inline int taps = 0;
  void show(int number) { numberTTF.setText(number); }
  Button& pressMBn = button("pressMBn", [] { ++taps; });
};

struct Panel : BasePanel {
  // Runs after the members are initialised, so pages is ready. The start index counts from zero: 1
  // shows the record 2.
  explicit Panel(Layout& l) : BasePanel(l) { pages.show(std::vector{1, 2, 3, 4}, 1); }
  // Declared before pages, whose callbacks write into it, so it is constructed earlier and
  // destroyed later.
  std::vector<std::string> heard;
  Neighbours<NumberPage> pages{*this,
                               "pagesNod",
                               {.started = [this](int at) { heard.push_back(fmt::format("to {}", at)); },
                                .ended = [this](int at) { heard.push_back(fmt::format("at {}", at)); }}};
};

struct Swipes : GameTest {
  Panel* panel = nullptr;
  Swipes() {
    NumberPage::taps = 0;
    write("layouts/NumberPage.xml",
          R"(<layout size="640,800"><label name="numberTTF" x="50%" y="50%"/>
             <button name="pressMBn" frame="button_gold.png" size="300,80" x="320" y="200"/>
             <list name="listNod" x="0" y="600" size="640,200"/></layout>)");
    screen<Panel>(kCCB_MailPanel, R"(<layout><node name="pagesNod" anchor="bottomLeft" size="640,800"/></layout>)");
    panel = &dynamic_cast<Panel&>(gameUI().add(kCCB_MailPanel));
  }
  // Moves the finger in eight equal steps, e.g. 20 points each for a swipe of 160, then gives the
  // turn time to come to rest.
  void swipe(Point from, Point by) {
    director.touches.began(from);
    for (int i = 1; i <= 8; ++i) director.touches.moved(from + by * (float(i) / 8));
    director.touches.ended(from + by);
    pass(0.4);
  }
};

TEST_F(Swipes, TurnPagesFromAnywhereAndPressNothing) {
  // The cases build on each other, beginning at "2". A swipe of 160 turns the page, one of 159
  // does not. It may begin on the button (y 200) or on the list (y 700), and a turn presses
  // nothing, while a movement of 10 is still a tap.
  const struct {
    Point from, by;
    const char* shows;
    int taps;
  } cases[] = {
      {{400, 400}, {-160, 0}, "3", 0}, {{400, 400}, {159, 0}, "3", 0},   {{320, 200}, {-160, 20}, "4", 0},
      {{600, 400}, {-300, 0}, "4", 0},  // the last
      {{320, 700}, {200, 0}, "3", 0},  {{320, 700}, {100, 200}, "3", 0}, {{320, 200}, {10, 0}, "3", 1},
  };
  for (auto& [from, by, shows, taps] : cases) {
    NumberPage::taps = 0;
    swipe(from, by);
    EXPECT_EQ(text("numberTTF"), shows) << from.y << " by " << by.x;
    EXPECT_EQ(NumberPage::taps, taps) << from.y << " by " << by.x;
  }
  // Three of the seven swipes turned a page. The short ones, the tap and the pull beyond the last
  // page report neither a start nor an end, and neither does the first show().
  EXPECT_EQ(panel->heard, (std::vector<std::string>{"to 2", "at 2", "to 3", "at 3", "to 2", "at 2"}));
  EXPECT_TRUE(panel->node().find("pagesNod"));
}

TEST_F(Swipes, RecordsMayChangeWhileAPageTurns) {
  auto& pages = panel->pages;
  pages.turn(1);
  pages.turn(1);  // one after the other
  pass(0.1);
  // Replaces the records 0.1 seconds into the first turn, with the second still waiting. Neither
  // may carry on into the new records, so "30" has to stand in the middle afterwards.
  pages.show(std::vector{30, 40}, 0);
  pass(0.4);
  EXPECT_EQ(text("numberTTF"), "30");
  EXPECT_NEAR(shown("numberTTF")->screenBox().x, 320, 30);
  EXPECT_TRUE(pages.isFirst());
  pages.turn(1);
  pass(0.4);
  EXPECT_EQ(text("numberTTF"), "40");
  EXPECT_TRUE(pages.isLast());
  // With no records there is no page, even though the index lies outside the list.
  pages.show(std::vector<int>{}, 3);
  EXPECT_FALSE(pages.page());
}

TEST_F(Swipes, MayCountWhileTheFingerIsDown) {
  std::vector<int> steps;
  auto& node = gameUI().container().add<Node>(Size{640, 960});
  node.setPosition(320, 480);
  // While held, exactly 160 points (400 to 240) do not count yet, but 161 do. The finger then
  // travels 400 in all and still counts one step. The last swipe begins at y 400, under the limit
  // of 456, and is ignored.
  onSwipe(node, [&](int step) { steps.push_back(step); }, {.held = true, .above = 456});
  director.touches.began({400, 500});
  director.touches.moved({240, 500});
  EXPECT_TRUE(steps.empty());
  director.touches.moved({239, 500});
  director.touches.ended({0, 500});
  swipe({400, 400}, {-300, 0});
  EXPECT_EQ(steps, std::vector{1});
}

}  // namespace
