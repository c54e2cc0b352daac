// Lists of pieces, as screens use them.
#include "fixture.h"
#include "rooms.h"
#include "rows.h"

namespace {

using testing::ElementsAre;

struct NumberCell : Piece {
  static constexpr auto layout = "NumberCell";
  using Piece::Piece;
  Label& numberTTF = outlet("numberTTF");
  void show(int number) {
    numberTTF.setText(number);
    every(1, [this] { numberTTF.setText(numberTTF.text() + "!"); });
  }
};

// Asks before it acts, and its number is a picture to tap.
struct AskingCell : Piece {
  static constexpr auto layout = "NumberCell";
  using Piece::Piece;
  void show(int number) {
    ui.get<Label>("numberTTF").setText(number);
    onTap(node(), [this, number] { confirm(std::to_string(number) + "?", [this, number] { bought(number); }); });
  }
  std::function<void(int)> bought;
};

struct HeadingRow : Piece {
  static constexpr auto layout = "HeadingRow";
  using Piece::Piece;
  static float heightOf(const std::string& text) { return text.size() > 1 ? 60 : 30; }
  void show(const std::string& text) { ui.get<Label>("headingTTF").setText(text); }
};
struct SmallCell : NumberCell {
  static constexpr int perRow = 3;
  using NumberCell::NumberCell;
};

struct Lists : GameTest {
  struct Panel : BasePanel {
    explicit Panel(Layout& l) : BasePanel(l) {}
  };
  BasePanel* panel = nullptr;
  Lists() {
    write("layouts/NumberCell.xml", R"(<layout size="100,50"><label name="numberTTF" x="50%" y="50%"/></layout>)");
    write("layouts/HeadingRow.xml", R"(<layout size="300,30"><label name="headingTTF" x="50%" y="50%"/></layout>)");
    screen<Panel>(kCCB_MailPanel, R"(<layout><list name="listNod" x="100" y="100" size="300,200"/></layout>)");
    panel = &dynamic_cast<BasePanel&>(gameUI().add(kCCB_MailPanel));
  }
  // The texts in view, line by line from the top.
  std::vector<std::string> seen() {
    std::map<std::pair<float, float>, std::string> byPlace;
    std::function<void(Node&)> look = [&](Node& node) {
      if (auto* label = dynamic_cast<Label*>(&node))
        byPlace[{-label->screenBox().y, label->screenBox().x}] = label->text();
      for (auto& child : node.children()) look(*child);
    };
    look(panel->outlet("listNod"));
    std::vector<std::string> texts;
    for (auto& [place, text] : byPlace) texts.push_back(text);
    return texts;
  }
  static std::vector<int> upTo(int n) {
    std::vector<int> all;
    for (int i = 1; i <= n; ++i) all.push_back(i);
    return all;
  }
};

TEST_F(Lists, RecordsStandInLinesFromTheTopLeftOrTheBottom) {
  auto list = panel->rows<NumberCell>("listNod", {.perRow = 3});
  list.show(upTo(5));
  EXPECT_THAT(seen(), ElementsAre("1", "2", "3", "4", "5"));
  list.show(upTo(2));  // refilled, not added to
  EXPECT_THAT(seen(), ElementsAre("1", "2"));
  list.show(upTo(0));
  EXPECT_THAT(seen(), ElementsAre());

  auto rising = panel->rows<NumberCell>("listNod", {.fromBottom = true});
  rising.show(upTo(3));
  EXPECT_THAT(seen(), ElementsAre("3", "2", "1"));
}

TEST_F(Lists, ASecondFillingShowsTheTopThePlaceOrTheEnd) {
  for (auto [how, first] : {std::pair{Reload::top, "1"}, {Reload::keepPlace, "11"}, {Reload::end, "37"}}) {
    auto list = panel->rows<NumberCell>("listNod", {.reload = how});
    list.show(upTo(40));
    list.view().setOffset(500);
    list.show(upTo(40));
    EXPECT_EQ(seen().front(), first);
  }
}

TEST_F(Lists, KindsOfRowsMayMix) {
  auto list = panel->rows<HeadingRow, SmallCell>("listNod");
  const std::vector<std::variant<std::string, int>> lines{"aa", 1, 2, 3, 4, "b", 5};
  list.show(lines);
  EXPECT_THAT(seen(), ElementsAre("aa", "1", "2", "3", "4", "b", "5"));
  EXPECT_EQ(list.view().count(), 5);  // 1 to 3 side by side
  EXPECT_EQ(list.view().row(0)->height(), 60);
  EXPECT_EQ(list.cell<SmallCell>(4)->numberTTF.text(), "4");
  list.show(std::vector<std::variant<std::string, int>>{6, "c"});  // each line is of another kind now
  EXPECT_THAT(seen(), ElementsAre("6", "c"));
}

TEST_F(Lists, ARefillKeepsTheRowsInViewAndTheFingerOnThem) {
  auto list = panel->rows<AskingCell>("listNod", {.reload = Reload::keepPlace});
  std::vector<int> bought;
  list.each() = [&](AskingCell& cell, int) { cell.bought = [&](int number) { bought.push_back(number); }; };
  list.show(upTo(40));
  const Point first = list.cell(0)->node().toScreen({10, 10});
  director.touches.began(first);
  list.show(std::vector{7, 8});
  EXPECT_THAT(seen(), ElementsAre("7", "8"));
  director.touches.ended(first);
  EXPECT_TRUE(shown("1?")) << "what the player has touched, not what has come in its place";

  list.show(std::vector<int>{});  // the row that asks is gone, its question isn't
  pass(0.1);
  tap("确定");
  EXPECT_THAT(bought, ElementsAre(1));

  list.show(upTo(1));
  tap(first);
  gameUI().removeNow(kCCB_MailPanel);
  pass(0.1);
  tap("确定");
  EXPECT_THAT(bought, ElementsAre(1));
}

// Sent away with a tap, as an applicant or a present is.
struct Guest {
  std::string name;
  const std::string& playeruid() const { return name; }
};
struct GuestCell : Piece {
  static constexpr auto layout = "NumberCell";
  using Piece::Piece;
  void show(const Guest&) {}
};
struct PresentCell : GuestCell {
  using GuestCell::GuestCell;
  static constexpr bool alike = true;
};

struct Guests : Lists {
  template <class Cell> std::vector<std::string> leftAfterADoubleTap() {
    auto list = panel->rows<Cell>("listNod", {.reload = Reload::keepPlace});
    std::vector<Guest> guests{{"一"}, {"二"}, {"三"}};
    list.each() = [&](Cell& cell, int i) {
      cell.onTap(cell.node(), [&, i] {
        guests.erase(guests.begin() + i);
        list.show(std::vector(guests));
      });
    };
    list.show(guests);
    const Point first = list.cell(0)->node().toScreen({10, 10});
    for (int taps = 0; taps < 2; ++taps) {
      director.touches.began(first);
      director.touches.ended(first);
      pass(0.2);
    }
    pass(1);
    std::vector<std::string> left;
    for (auto& guest : guests) left.push_back(guest.name);
    return left;
  }
};

TEST_F(Guests, TheNextOneIsntHitByADoubleTap) {
  EXPECT_THAT(leftAfterADoubleTap<GuestCell>(), ElementsAre("二", "三"));
  EXPECT_THAT(leftAfterADoubleTap<PresentCell>(), ElementsAre("三"));
}

TEST_F(Lists, WhatAFillingStartsEndsWithTheNext) {
  auto list = panel->rows<NumberCell>("listNod");
  list.show(upTo(2));
  const size_t timers = director.scheduler.count();
  for (int i = 0; i < 3; ++i) list.show(upTo(2));
  pass(1.1);
  EXPECT_THAT(seen(), ElementsAre("1!", "2!"));
  EXPECT_EQ(director.scheduler.count(), timers);
}

// Only odd numbers can be tapped, on the row or on its button.
struct OddCell : Piece {
  static constexpr auto layout = "OddCell";
  using Piece::Piece;
  std::vector<int>* tapped = nullptr;
  void show(int number) {
    if (number % 2 == 0) return;
    onTap(node(), [this, number] { tapped->push_back(number); });
    button("goMBn", [this, number] { tapped->push_back(-number); });
  }
};

TEST_F(Lists, TapsEndWithTheirFilling) {
  write("layouts/OddCell.xml",
        R"(<layout size="300,50"><button name="goMBn" frame="bt_green.png" x="250" y="50%" size="60,40"/></layout>)");
  std::vector<int> tapped;
  auto list = panel->rows<OddCell>("listNod");
  list.each() = [&](OddCell& cell, int) { cell.tapped = &tapped; };
  for (int number : {1, 2, 3, 4}) {
    list.show(std::vector{number});
    const auto& row = list.cell(0)->node();
    tap(row.toScreen({20, 25}));
    tap(row.toScreen({250, 25}));
  }
  EXPECT_THAT(tapped, ElementsAre(1, -1, 3, -3));
}

TEST_F(Lists, ARowLivesAsLongAsItIsInView) {
  auto list = panel->rows<NumberCell>("listNod");
  list.show(upTo(40));
  pass(1.1);
  EXPECT_EQ(list.cell(0)->numberTTF.text(), "1!");  // its own timer runs
  const size_t timers = director.scheduler.count();
  list.view().setOffset(1000);
  EXPECT_FALSE(list.cell(0));
  list.view().setOffset(0);
  pass(0.1);
  EXPECT_EQ(list.cell(0)->numberTTF.text(), "1");
  EXPECT_EQ(director.scheduler.count(), timers);
}

}  // namespace
