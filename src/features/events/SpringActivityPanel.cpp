// Lucky bags of three sizes, for points.
#include "EventTaskCell.h"
#include "draws/SevenDayAwardPanel.h"
#include "answered.h"
#include "config.h"
#include "daily_popups.h"
#include "draws/arrival.h"
#include "help_panels.h"
#include "item.pb.h"
#include "keys.h"
#include "draws/presents.h"
#include "ways.h"

namespace {

using SpringFestival = SpringActivityQueryResultMessage;

struct BagOffer {
  LuckyBag type;
  const char *button, *desc, *picture;
  int price;
  int (SpringFestival::*left)() const;
};
const BagOffer kBags[] = {
    {LuckyBag::big, "bigMBn", "bigDesc", "luckybag3.png", 1998, &SpringFestival::remindbigcount},
    {LuckyBag::middle, "middleMBn", "midDesc", "luckybag2.png", 998, &SpringFestival::remindmiddlecount},
    {LuckyBag::small, "smallMBn", "smallDesc", "luckybag1.png", 98, &SpringFestival::remindsmallcount}};

class OneBag final : public BasePanel, public SpringActivityChildPanel {
 public:
  using SpringActivityChildPanel::key;
  explicit OneBag(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ui.run("raysTL");
    ui.run("shakeTL");
  }
  void show(const SpringFestival& festival, LuckyBag type) override {
    const BagOffer& bag = *std::ranges::find(kBags, type, &BagOffer::type);
    const int left = (festival.*bag.left)();
    ui.get<Sprite>("bagSpr").setFrame(bag.picture);
    ui.get<Label>("descTTF").setText(config().springActivityConfig().text(bag.desc));
    ui.get<Label>("leftTTF").setText(fmt::format("今日还可兑换{}次", left));
    ui.get<Label>("priceTTF").setText(fmt::format("{}积分", bag.price));
    wire(outlet("duihuanMBn"), [this, left, price = bag.price, type, score = festival.currentscore()] {
      if (left <= 0) return createAutoCloseAlert("今日该福袋的兑换次数已用完!");
      if (score < price) return createAutoCloseAlert("积分不足!");
      rememberHeroes();
      BuyAndUseSpringFestivalItemRequestMessage request;
      request.set_type(int(type));
      client().send(request);
      close();
    });
  }
};

class SpringActivityPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SpringActivityPanel;
  explicit SpringActivityPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("helpMBn", [] { showRules("springActivity"); });
    button("rechargeMBn", goRecharge);
    for (auto& bag : kBags)
      button(bag.button,
             [this, type = bag.type] { gameUI().openOrGet<SpringActivityChildPanel>().show(festival_, type); });
    ui.run("raysTL");
  }
  void show(const SpringFestival& festival) {
    festival_ = festival;
    ui.get<Label>("dateTTF").setText(festival.datestr());
    ui.get<Label>("scoreTTF").setText(festival.currentscore());
  }

 private:
  SpringFestival festival_;
};

class SpringClr : public Clr {
 public:
  SpringClr() {
    on<SpringFestival>([](auto& festival) {
      gameUI().comes(GameUI::News::offer, [festival] {
        if (auto* panel = answered<SpringActivityPanel>()) panel->show(festival);
      });
    });
    on<BuyAndUseSpringFestivalItemResultMessage>([](auto& got) {
      gameUI().openOrGet<SevenDayAwardPanel>().show({AwardView::of(got.award())});
      client().send(SpringActivityQueryRequestMessage());
    });
  }
};

const RegisterScreen<SpringActivityPanel> festival;
const RegisterScreen<OneBag> bag;
const RegisterClr<SpringClr> controller;
const RegisterWay way{kCCB_SpringActivityPanel, asks<SpringActivityQueryRequestMessage>};

}  // namespace
