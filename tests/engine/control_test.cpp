#include "control.h"

#include "edit_box.h"
#include "fixture.h"

namespace {
struct ControlTest : EngineTest {
  Button& button(Node& parent, Point at, const std::string& name) {
    auto& button = parent.add<Button>();
    button.setSize({100, 60});
    button.setPosition(at);
    button.onTap(says(name));
    return button;
  }
};

TEST_F(ControlTest, theTapCountsWhenTheTouchEndsOnTheButton) {
  auto& ok = button(*scene, {300, 300}, "tap");
  ok.onPress = [&](bool on) { heard.push_back(on ? "down" : "up"); };
  struct Case {
    std::vector<Point> way;
    Heard heard;
  };
  for (auto& [way, said] :
       std::initializer_list<Case>{{{{300, 300}}, {"down", "up", "tap"}},
                                   {{{300, 300}, {340, 320}}, {"down", "up", "tap"}},
                                   {{{300, 300}, {400, 300}}, {"down", "up"}},
                                   {{{300, 300}, {400, 300}, {310, 300}}, {"down", "up", "down", "up", "tap"}},
                                   {{{400, 300}, {300, 300}}, {}}}) {
    director.touches.began(way.front());
    for (auto& p : way) director.touches.moved(p);
    director.touches.ended(way.back());
    EXPECT_EQ(takeHeard(), said);
  }
  director.touches.began({300, 300});
  ok.setEnabled(false);
  director.touches.ended({300, 300});
  ok.tap();
  tap({300, 300});
  EXPECT_EQ(takeHeard(), (Heard{"down", "up"}));
}

TEST_F(ControlTest, aMenuGivesItsButtonsOnePriority) {
  auto& menu = scene->add<Menu>();
  auto& first = button(menu, {300, 300}, "first");
  auto& box = scene->add<ColorLayer>(Size{640, 960});
  box.onTouch({.priority = -200});
  tap({300, 300});
  EXPECT_EQ(takeHeard(), Heard{});
  menu.setPriority(-201);
  button(menu, {100, 300}, "added later");
  pass(0.6);  // what comes up is seen first
  tap({300, 300});
  tap({100, 300});
  EXPECT_EQ(takeHeard(), (Heard{"first", "added later"}));
  first.setVisible(false);  // unlike a mask, a hidden button doesn't block
  tap({300, 300});
  EXPECT_EQ(takeHeard(), Heard{});
}

TEST_F(ControlTest, AButtonsNameIsPartOfIt) {
  auto& named = button(*scene, {300, 300}, "named");
  auto& name = named.add<Label>("扬帆出海");
  name.setPosition(named.width() / 2, -60);
  const Rect words = name.screenBox();
  tap({words.x + 4, words.y + 4});
  EXPECT_EQ(takeHeard(), Heard{"named"});
  name.setVisible(false);
  tap({words.x + 4, words.y + 4});
  EXPECT_EQ(takeHeard(), Heard{});
}

TEST_F(ControlTest, typing) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  box.setPosition(300, 300);
  box.onDone = says("done");
  box.setMaxLength(7);
  tap({300, 300});
  ASSERT_EQ(EditBox::focused(), &box);
  box.composing("ni hao");
  EXPECT_EQ(box.text(), "");
  box.input("你好\nab");
  box.input("船长们😀");
  EXPECT_EQ(box.text(), "你好ab船长们");
  box.backspace();
  box.input("😀");
  box.backspace();
  EXPECT_EQ(box.text(), "你好ab船长");
  tap({310, 300});
  EXPECT_TRUE(box.editing());

  auto& ok = button(*scene, {100, 100}, "ok");  // one tap ends the typing and presses the button
  tap({100, 100});
  EXPECT_EQ(takeHeard(), (Heard{"done", "ok"}));
  EXPECT_EQ(EditBox::focused(), nullptr);
  box.focus();
  scene->removeAllChildren();
  EXPECT_EQ(EditBox::focused(), nullptr);
  EXPECT_EQ(takeHeard(), Heard{});
  EXPECT_FALSE(ok.running());
}

TEST_F(ControlTest, aFingerSetsTheCursorAndSelects) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  box.setPosition(300, 300);
  box.setText("abcdef");
  const auto after = [](const char* text) { return Point{212 + Label(text).width(), 300}; };
  tap(after("abc"));
  box.input("海");
  EXPECT_EQ(box.text(), "abc海def");
  drag(after("abc海de"), after("a"));
  EXPECT_EQ(box.selected(), "bc海de");
  box.composing("feng");  // in place of what is selected
  box.input("风");
  EXPECT_EQ(box.text(), "a风f");
  box.setMasked(true);
  box.select(0, 3);
  EXPECT_EQ(box.selected(), "") << "a password can't be copied";
}

TEST_F(ControlTest, whatIsBeingComposedIsntLost) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  box.setPosition(300, 300);
  box.setMaxLength(7);
  box.onDone = says("done");
  button(*scene, {100, 100}, "ok");
  box.focus();
  box.input("海盗");
  box.moveCursor(-1, false);
  box.composing("gong zhu");
  tap({100, 100});
  EXPECT_EQ(takeHeard(), Heard{}) << "the player must see first what he has entered";
  EXPECT_EQ(box.text(), "海gong 盗");
  tap({100, 100});
  EXPECT_EQ(takeHeard(), (Heard{"done", "ok"}));
}

TEST_F(ControlTest, whatNobodyCanReadIsntTyped) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  const std::pair<const char*, const char*> cases[] = {
      {" \u3000安 娜\u2006 ", "安 娜"}, {"早安😀", "早安*"}, {"\u200d早\ufe0f", "早"}, {" \u3000", ""}};
  for (auto& [typed, text] : cases) {
    box.setText("");
    box.focus();
    box.input(typed);
    EXPECT_EQ(box.text(), text);
  }
}

TEST_F(ControlTest, typingANumber) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  box.setRange(1, 99);
  EXPECT_FALSE(box.number());
  struct Case {
    const char *typed, *text;
    int number;
  };
  for (auto [typed, text, number] : {Case{"12", "12", 12}, {"-3个4", "34", 34}, {"0", "1", 1}, {"1234", "12", 12}}) {
    box.setText("");
    box.focus();
    box.input(typed);
    EXPECT_EQ(box.number(), number);
    box.blur();
    EXPECT_EQ(box.text(), text);
  }
  box.setRange(1, 5);  // fewer are left
  EXPECT_EQ(box.text(), "5");
}

TEST_F(ControlTest, theTabKeyGoesRoundTheForm) {
  auto& form = scene->add<Node>();
  auto &account = form.add<EditBox>("", Size{200, 40}), &hidden = form.add<EditBox>("", Size{200, 40});
  form.add<Node>();
  auto& password = form.add<EditBox>("", Size{200, 40});
  hidden.setVisible(false);
  account.focus();
  account.next();
  EXPECT_EQ(EditBox::focused(), &password);
  password.next();
  EXPECT_EQ(EditBox::focused(), &account);
}

// While typing, the end of a long text and the caret are in view; afterwards its beginning.
TEST_F(ControlTest, aLongTextScrollsInsideItsBox) {
  auto& box = scene->add<EditBox>("", Size{200, 40});
  box.setPosition(300, 300);
  box.setText("The quick brown fox jumps over the lazy dog, and again");
  auto label = [&] {
    std::function<Label*(Node&)> find = [&](Node& node) -> Label* {
      if (auto* found = dynamic_cast<Label*>(&node); found && found->text() == box.text()) return found;
      for (auto& child : node.children())
        if (auto* found = find(*child)) return found;
      return nullptr;
    };
    return find(box)->screenBox();
  };
  ASSERT_GT(label().width, 200);
  EXPECT_GE(label().x, 200);
  box.focus();
  EXPECT_LE(label().right(), 400);
  EXPECT_GT(label().right(), 370);
  box.blur();
  EXPECT_GE(label().x, 200);
}
}  // namespace
