#include "action.h"
#include "arrival.h"
#include "keys.h"
#include "presents.h"

namespace {

// What the player has just been given, as a row of presents.
class SevenDayAwardPanel : public BasePanel {
 public:
  static constexpr auto key = kCCB_SevenDayAwardPanel;
  explicit SevenDayAwardPanel(Layout& layout) : BasePanel(layout) {
    button("sureMBn", [this] { close(); });
    ui.run("raysTL");
  }
  void show(const std::vector<AwardView>& awards) {
    land(showPresents(outlet("itemNod"), asTheyCame(awards)));
    for (auto& award : awards) {
      if (isHero(award.id)) showArrival(award);
      reportReward(award, "七天活动");
    }
  }

 private:
  // Lets the presents appear one after the other. Each starts a little too large.
  static void land(const std::vector<std::shared_ptr<Node>>& presents) {
    constexpr double between = 0.08;
    double wait = 0.05;
    for (auto& present : presents) {
      const float scale = present->scale();
      present->setScale(0.01f);
      present->run(act::sequence(act::delay(wait), act::scaleTo(0.14, scale * 1.2f), act::scaleTo(0.08, scale)));
      wait += between;
    }
  }
};

const RegisterScreen<SevenDayAwardPanel> registered;

}  // namespace

void showGiven(const std::vector<AwardView>& awards) { gameUI().openOrGet<SevenDayAwardPanel>().show(awards); }
