#include "data_center.h"
#include "draws/arrival.h"
#include "draws/presents.h"
#include "icons.h"
#include "popups.h"
#include "rows.h"

namespace {

class GetSignInRewardPanelScreen final : public BasePanel, public GetSignInRewardPanel {
 public:
  using GetSignInRewardPanel::key;
  explicit GetSignInRewardPanelScreen(Layout& layout) : BasePanel(layout) {
    button("sureMBn", [this] {
      DailySignInDrawRequestMessage request;
      request.set_day(day_);
      client().send(request);
      close();
    });
    on<DailySignInQueryResultMessage>([this](auto& month) {  // tomorrow nobody gives it out any more
      const auto waits = [this](auto& day) { return day.day() == day_ && day.state() == kToday; };
      if (std::ranges::none_of(month.dailysignin(), waits)) close();
    });
    ui.run("raysTL");
  }
  void show(const DailySignInSturct& day) override {
    day_ = day.day();
    const bool doubled = day.doublevip() && dataCenter().vip() >= day.doublevip();
    auto present = AwardView::of(day);
    if (doubled) present.num *= 2;
    Label &name = outlet("nameTTF"), &count = outlet("countTTF");
    name.setText(showIcon(outlet("iconNod"), getLayerByItemID(present)));
    count.setText(fmt::format("x{}", present.num));
    const float right = (name.width() - count.width()) / 2;  // together they stand in the middle
    name.setX(middle_ + right - kGap);
    count.setX(middle_ + right + kGap);
    Label& line = outlet("doubleTTF");
    line.setVisible(day.doublevip() != 0);
    line.setText(fmt::format("VIP{}可领取双倍奖励", day.doublevip()));
    reportReward(AwardView::of(day), "签到");
    if (!isHero(day.itemid())) return;
    rememberHeroes();
    showArrival({.id = day.itemid(), .num = 1, .color = day.itemcolor()});
  }

 private:
  static constexpr int kToday = 1;
  static constexpr float kGap = 7;
  const float middle_ = ui.get<Node>("iconNod").x();
  int day_ = 0;
};

const RegisterScreen<GetSignInRewardPanelScreen> registered;

}  // namespace
