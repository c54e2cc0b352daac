#include "drawn_awards.h"

#include "config.h"
#include "draws/DrawnScreen.h"
#include "draws/DrawsClr.h"
#include "EventsClr.h"
#include "rules.h"
#include "thing_ids.h"

namespace {

class Found final : public DrawnScreen, public WabaoAndFishAwardPanel {
 public:
  using WabaoAndFishAwardPanel::key;
  explicit Found(Layout& layout) : DrawnScreen(layout, 5) {}
  void show(const WabaoAndFishChoukaResultMessage& drawn) override {
    hunt_ = Hunt(drawn.type());
    const bool dig = eventOf(hunt_) == kEventDig, five = isFive(hunt_);
    const int free = five ? 0 : dig ? drawn.wabaofreecount() : drawn.fishfreecount();
    const char* text = dig ? five ? "挖五次" : "再挖一次" : five ? "钓五次" : "再钓一次";
    offer({.text = text,
           .diamonds = free > 0 ? 0 : priceOf(hunt_),
           .note = free > 0 ? fmt::format("免费:{}次", free) : ""});
    const auto found = awardViews(drawn.awards());
    ui.get<Node>("ownNod").setVisible(!five && !found.empty() && !isHero(found[0].id));
    ui.get<Label>("ownTTF").setText(
        fmt::format("{} ×{}", config().wupingConfig()[kXunbaoling].text("itemName"), ownedItems(kXunbaoling)));
    reveal(found, five);
  }

 private:
  void onChouka() override { room<EventsClr>().draw(hunt_); }
  Hunt hunt_ = Hunt::digOnce;
};

class Club final : public DrawnScreen, public HeroClubAwardPanel {
 public:
  using HeroClubAwardPanel::key;
  explicit Club(Layout& layout) : DrawnScreen(layout, 6) {}
  void show(const JulebuChooseResultMessage& drawn) override {
    offer({.text = "再抽一次", .diamonds = config().choukaLimitConfig().num("julebuDiamondNeed"), .note = ""});
    reveal(awardViews(drawn.item()), true);
  }

 private:
  void onChouka() override { room<EventsClr>().drawHero(); }
};

const RegisterScreen<Found> found;
const RegisterScreen<Club> club;

}  // namespace
