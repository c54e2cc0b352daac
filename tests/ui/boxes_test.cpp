// Boxes and toasts, answered by taps.
#include "account.pb.h"
#include "alerts.h"
#include "fixture.h"
#include "rooms.h"
#include "ui_keys.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Boxes : GameTest {
  std::vector<std::string> heard;
  // The text is captured by copy, because the box runs this callback long after says() has
  // returned and its argument is gone.
  std::function<void()> says(std::string what) {
    return [this, what] { heard.push_back(what); };
  }
};

// The callback looks for its own question while it runs, so "closed" proves that the box had left
// the screen before the answer was acted on.
TEST_F(Boxes, ConfirmClosesThenActs) {
  ::confirm("继续？", [&] { heard.push_back(shown("继续？") ? "still open" : "closed"); });
  EXPECT_TRUE(blocked());
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("closed"));
  ::confirm("继续？", says("yes"));
  tap("取消");
  // Cancelling closes the box as well, but runs no callback: heard keeps the one entry it had.
  EXPECT_FALSE(shown("继续？"));
  EXPECT_THAT(heard, ElementsAre("closed"));
  EXPECT_FALSE(blocked());
}

TEST_F(Boxes, WhoTapsOnWhereHeAskedAgreesToNothing) {
  Node& ask = gameUI().container().add<Node>(Size{500, 200});
  ask.setPosition(320, 407);
  // The box is opened at the start of the touch, so the same finger is still down when its buttons
  // appear.
  ask.onTouch({.began = [&](Point) {
    ::confirm("花费50钻石？", says("paid"));
    return true;
  }});
  for (const Point place : {Point{405, 407}, {330, 380}, {470, 436}}) {
    tap(place);
    // The first tap outside this loop opens the question, and these three hit the same spot with
    // the box in place. tap() steps the clock until the spot is accepted, so waiting alone must
    // not turn an impatient finger into a payment.
    for (int i = 0; i < 3; ++i) tap(place);
    EXPECT_THAT(heard, IsEmpty());
    tap("取消");
  }
  // Asked from 77 units lower, the same question can be confirmed as usual, which shows that the
  // button itself still works.
  tap(Point{405, 330});
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("paid"));
}

TEST_F(Boxes, APopupStandsAsideFromTheFingerIfThereIsRoom) {
  struct Panel : BasePanel {
    using BasePanel::BasePanel;
  };
  // Height and number of buttons both count: at 560 a popup with one button finds room to move,
  // one with five does not, and at 900 even a single button has none.
  const struct {
    int height, buttons;
    bool room;
  } cases[] = {{300, 1, true}, {560, 1, true}, {560, 5, false}, {900, 1, false}};
  for (auto& c : cases) {
    std::string offers;
    // The buttons stand 90 apart from y = 70 upwards, so five of them reach y = 430.
    for (int i = 0; i < c.buttons; ++i)
      offers += fmt::format(R"(<buy name="buy{}MBn" x="260" y="{}"/>)", i, 70 + 90 * i);
    screen<Panel>(kCCB_PropPanel,
                  fmt::format(R"(<layout><popup name="popupNod" size="520,{}">{}</popup></layout>)", c.height, offers));
    const auto open = [] { return gameUI().add(kCCB_PropPanel).ui.get<Node>("popupNod").screenBox(); };
    // This is the place the popup takes when no tap came just before it, and the later openings
    // are compared with it.
    const Rect usual = open();
    for (const float up : {50, 70, 90}) {
      gameUI().removeNow(kCCB_PropPanel);
      // The finger lands 50, 70 or 90 above the popup's lower edge, around the first button at y =
      // 70.
      const Point finger{320, usual.y + up};
      tap(finger);
      open();
      director.step(0);
      const Rect box = shown("popupNod")->screenBox();
      // The box must move exactly in the cases with room, and wherever it ends up it has to stay
      // within the 960 units of the screen's height.
      EXPECT_EQ(box != usual, c.room) << c.height;
      EXPECT_TRUE(box.y >= 0 && box.top() < 960) << c.height;
      pass(1);
      // After a second the finger's place is open again if the box moved away. If it could not
      // move, the place is still refused, so the position and the delay stand in for each other.
      EXPECT_EQ(touches().comesTooSoon(finger), !c.room) << c.height << " " << up;
    }
    gameUI().removeNow(kCCB_PropPanel);
    // The next case writes another layout under the same key, so the one already read has to be
    // forgotten.
    Layout::forgetFiles();
  }
}

TEST_F(Boxes, ButtonsStandEvenlyAndDecideWhenToClose) {
  // Opens an alert whose buttons are labelled "0", "1" and so on, and reads the x of each label's
  // parent, since the label itself is only a child of what is placed.
  auto xs = [&](int n) {
    std::vector<AlertButton> buttons;
    for (int i = 0; i < n; ++i) buttons.push_back({std::to_string(i)});
    Alert box = createSimpleAlert("", buttons);
    std::vector<float> at;
    for (int i = 0; i < n; ++i) at.push_back(shown(std::to_string(i))->parent()->x());
    box.close();
    return at;
  };
  EXPECT_THAT(xs(1), ElementsAre(0));
  // Neighbours are 172 apart for two buttons as for three; the pair is centred on -1 rather than
  // on 0.
  EXPECT_THAT(xs(2), ElementsAre(-87, 85));
  EXPECT_THAT(xs(3), ElementsAre(-172, 0, 172));

  // A button with a handler leaves closing to that handler, which is given the alert for it. This
  // one never closes it, so the same button can be tapped twice. The button without a handler
  // closes the box.
  createSimpleAlert("钻石够吗？", {{"取消"}, {"再试", [&](const Alert&) { heard.push_back("tried"); }}});
  tap("再试");
  tap("再试");
  EXPECT_THAT(heard, ElementsAre("tried", "tried"));
  tap("取消");
  EXPECT_FALSE(shown("钻石够吗？"));
}

TEST_F(Boxes, AScreenThatIsGoneHearsNothing) {
  struct Asking : BasePanel {
    explicit Asking(Layout& l) : BasePanel(l) {}
    std::vector<std::string>* heard = nullptr;
    void ask() {
      // Both callbacks hold a bare pointer to the screen, so running one after the screen is gone
      // would write through a dead object.
      confirm("卖掉？", [this] { heard->push_back("sold"); });
      createSimpleAlert("换掉？", {{"换", [this](const Alert&) { heard->push_back("changed"); }}});
    }
  };
  screen<Asking>(kCCB_MailPanel, "<layout/>");
  auto& asking = dynamic_cast<Asking&>(gameUI().add(kCCB_MailPanel));
  asking.heard = &heard;
  // Asked twice, so that several boxes of each sort are waiting when the screen goes, not just the
  // topmost.
  asking.ask();
  asking.ask();
  tap("换");
  EXPECT_THAT(heard, ElementsAre("changed"));
  gameUI().removeNow(kCCB_MailPanel);
  pass(0.1);
  EXPECT_TRUE(shown("换掉？"));  // boxes outlive their screen
  tap("换");
  tap("确定");
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("changed"));
}

TEST_F(Boxes, AQuestionGoesWithWhatItAsks) {
  struct Selling : BasePanel {
    explicit Selling(Layout& l) : BasePanel(l) {}
    int price = 10;
    void offer() {
      // The question is given as a function, so its text can be worked out again while the box is
      // open; a price of 0 stands for something no longer on sale.
      confirm([this] { return price ? fmt::format("花费{}钻石？", price) : ""; }, [] {});
    }
  };
  screen<Selling>(kCCB_MailPanel, "<layout/>");
  connect();
  auto& selling = dynamic_cast<Selling&>(gameUI().add(kCCB_MailPanel));
  // The closing screen has to stay the last case: each round begins by writing to selling, which
  // refers to the screen that this case removes.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"another price", [&] { selling.price = 20; }},
      {"it is sold", [&] { selling.price = 0; }},
      {"the screen closes", [&] { gameUI().removeNow(kCCB_MailPanel); }}};
  for (auto& [what, happens] : cases) {
    selling.price = 10;
    selling.offer();
    // Any message from the server will do here. The box must survive it while its question still
    // reads the same, and go with the next one once the question has changed.
    hear(VersionResultMessage());
    EXPECT_TRUE(shown("花费10钻石？")) << what;  // nothing has changed
    happens();
    hear(VersionResultMessage());
    EXPECT_FALSE(shown("确定")) << what;
  }
}

TEST_F(Boxes, AThousandComplaintsLeaveFewBoxes) {
  // Equal complaints share one box, so a single tap clears all thousand.
  for (int i = 0; i < 1000; ++i) ::say("系统错误!");
  tap("确定");
  EXPECT_FALSE(blocked());
  for (int i = 0; i < 100; ++i) ::say("系统错误" + std::to_string(i));
  EXPECT_TRUE(shown("系统错误99"));
  int taps = 0;
  // The limit of ten ends the loop even if boxes pile up, and the count then fails the check
  // below. Of a hundred different texts three boxes remain, the newest among them.
  for (; blocked() && taps < 10; ++taps) tap("确定");
  EXPECT_EQ(taps, 3);
}

TEST_F(Boxes, NoTextHidesAButton) {
  std::string endless;
  for (int i = 0; i < 3000; ++i) endless += "长";
  ::confirm(endless, says("yes"));
  // A text of 3000 characters must not push the button below the lower edge of the screen, where
  // no finger could reach it.
  EXPECT_TRUE(shown("确定")->screenBox().y > 0);
  tap("确定");
  PopBox::addPopUp(endless, {}, [&](bool yes) { heard.push_back(yes ? "yes" : "no"); });
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("yes", "yes"));
}

TEST_F(Boxes, APopBoxIsAnsweredFirst) {
  auto hears = [&](std::string name) {
    return [this, name](bool yes) { heard.push_back(name + (yes ? " yes" : " no")); };
  };
  PopBox::addPopUp("下层", {}, hears("lower"));                // its button stands in the middle,
  PopBox::addPopUp("上层", {.cancel = true}, hears("upper"));  // where this box has none
  ::confirm("更下", says("never"));
  // Taken while the upper box is in front: 92 below its row of buttons, where the lower box has
  // its single one.
  const Point lowerButton = [&] {
    auto box = shown("oprMeu")->screenBox();
    return Point{box.x, box.y - 92};
  }();
  // The upper box has nothing here, and the tap must not fall through to the button beneath it.
  tap(lowerButton);
  EXPECT_THAT(heard, IsEmpty());
  tap("取消");
  EXPECT_THAT(heard, ElementsAre("upper no"));
  EXPECT_FALSE(shown("上层"));
  // The cancel button found now belongs to the plain question at the bottom. It does not cover the
  // spot, so the next tap can't be answered by it by mistake.
  EXPECT_FALSE(shown("取消")->screenBox().contains(lowerButton));
  tap(lowerButton);
  EXPECT_THAT(heard, ElementsAre("upper no", "lower yes"));
}

TEST_F(Boxes, WhatOpensLastLiesOnTop) {
  struct Panel : BasePanel {
    using BasePanel::BasePanel;
  };
  for (Key key : {kCCB_MailPanel, kCCB_PropPanel, kCCB_LevelUpPanel})
    screen<Panel>(key, fmt::format(R"(<layout size="640,960"><label text="{}" x="50%" y="800"/></layout>)", key));
  // The last child is drawn on top, so being in front means being at the end of the container's
  // list.
  const auto inFront = [](Key key) {
    return gameUI().container().children().back().get() == &gameUI().get(key)->node();
  };
  gameUI().add(kCCB_MailPanel);
  gameUI().add(kCCB_PropPanel);
  gameUI().get(kCCB_MailPanel)->setVisible(false);  // as a fight does
  gameUI().openOrGet(kCCB_MailPanel);
  EXPECT_TRUE(inFront(kCCB_MailPanel));
  EXPECT_TRUE(shown("MailPanel"));

  auto& high = gameUI().add(kCCB_LevelUpPanel, kUIDepth_highAlert);
  // Called outside any touch, this must not cover the high panel; the same call made from a touch
  // handler below does.
  gameUI().openOrGet(kCCB_PropPanel);  // an answer opens it
  EXPECT_TRUE(inFront(kCCB_LevelUpPanel));
  high.node().onTouch({.began = [](Point) {
    gameUI().openOrGet(kCCB_PropPanel);
    return true;
  }});
  // With the panel's own touch layer hidden, the tap arrives at the handler set on the node.
  dynamic_cast<BasePanel&>(high).layerTouch()->setVisible(false);
  tap(Point{320, 100});  // the player does
  EXPECT_TRUE(inFront(kCCB_PropPanel));
  gameUI().removeNow(kCCB_PropPanel);
  // Without this, later taps on the panel would open the other screen again.
  high.node().onTouch({});

  ::confirm("继续？", says("yes"));
  PopBox::addPopUp("断了", {}, [&](bool) { heard.push_back("again"); });
  // Bringing the panel forward puts it over the plain question but not over the popup. The first
  // tap answers the popup, the second lands on the panel and changes nothing, and only removing
  // the panel frees the question.
  gameUI().openOrGet(kCCB_LevelUpPanel);
  tap("确定");
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("again"));  // the popup came back above the other box
  gameUI().removeNow(kCCB_LevelUpPanel);
  tap("确定");
  EXPECT_THAT(heard, ElementsAre("again", "yes"));
}

TEST_F(Boxes, ToastsGoByThemselvesWhateverElseEnds) {
  createAutoCloseAlert("一");
  pass(0.5);
  createAutoCloseAlert("二");
  EXPECT_FALSE(blocked());
  // Toasts must not depend on the handlers dropped here. The first is then 1.1 seconds old and
  // gone, while the second, at 0.6, is still to be seen.
  tickHandler().clear();
  pass(0.6);
  EXPECT_FALSE(shown("一"));
  EXPECT_TRUE(shown("二"));
  pass(0.5);
  EXPECT_FALSE(shown("二"));
}

}  // namespace
