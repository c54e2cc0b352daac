// The crowd's eye for prices.
#include "prices.h"

#include "../ui/fixture.h"
#include "account.pb.h"
#include "battle_handler.h"

namespace {

struct PriceEyeTest : GameTest {
  PriceEyeTest() : GameTest(made<BattleHandler>) {}
  std::shared_ptr<Label> price = std::make_shared<Label>();
  PriceEye eye;
  void has(int diamonds) {
    dataCenter().changeRole([&](auto& role) { role.set_diamond(diamonds); });
    director.step(0);
  }
};

TEST_F(PriceEyeTest, HePaysWhatStoodThereLongEnough) {
  const struct {
    const char *first, *then;  // the price at first, and when he taps for the last time
    double apart;              // seconds between his taps at the same place; 0: one tap
    int pays;
    const char* unread;
  } cases[] = {
      {"x 20", "x 20", 0, 20, ""},
      {"x 200", "x 200", 0, 20, "he has paid 20 diamonds unread"},
      {"x 16", "x 20", .2, 20, "he has paid 20 diamonds unread"},  // a tap too many
      {"x 16", "x 20", 1, 20, ""},
  };
  gameUI().addChild(price);
  price->setPosition(320, 480);
  for (auto& c : cases) {
    has(100);
    price->setText(c.first);
    pass(1);
    if (c.apart) {
      tap(Point{300, 400});
      price->setText(c.then);
      pass(c.apart);
    }
    tap(Point{300, 400});
    has(100 - c.pays);
    EXPECT_EQ(eye.unread(), c.unread) << c.first << " " << c.then << " " << c.apart;
  }
}

TEST_F(PriceEyeTest, WhoGoesOnTappingPaysByNoButtonThatHasComeSince) {
  const struct {
    int taps;     // until the button comes
    double rest;  // seconds until he taps on it
    const char* unread;
  } cases[] = {{1, 1, "he has paid 20 diamonds unread"}, {2, 1, "he has paid 20 diamonds unread"}, {2, 2, ""}};
  gameUI().addChild(price);
  price->setText("x 20");
  for (auto& c : cases) {
    has(100);
    pass(2);
    for (int i = 0; i < c.taps; ++i) {
      pass(1);
      tap(Point{300, 400});
    }
    const auto button = Button::nineSlice("", {200, 80});
    button->setPosition(300, 400);
    gameUI().addChild(button);
    pass(c.rest);
    tap(Point{300, 400});
    has(80);
    EXPECT_EQ(eye.unread(), c.unread) << c.taps << " " << c.rest;
    button->removeFromParent();
  }
}

}  // namespace
