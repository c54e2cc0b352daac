#include "config.h"
#include "draws/arrival.h"
#include "item.pb.h"
#include "popups.h"

namespace {

using SpringFestival = SpringActivityQueryResultMessage;

struct BagOffer {
  LuckyBag type;
  const char *desc, *picture;
  int price;
  int (SpringFestival::*left)() const;
};
const BagOffer kBags[] = {{LuckyBag::big, "bigDesc", "luckybag3.png", 1998, &SpringFestival::remindbigcount},
                          {LuckyBag::middle, "midDesc", "luckybag2.png", 998, &SpringFestival::remindmiddlecount},
                          {LuckyBag::small, "smallDesc", "luckybag1.png", 98, &SpringFestival::remindsmallcount}};

class SpringActivityChildPanelScreen final : public BasePanel, public SpringActivityChildPanel {
 public:
  using SpringActivityChildPanel::key;
  explicit SpringActivityChildPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ui.run("raysTL");
    ui.run("shakeTL");
  }
  void show(const SpringFestival& festival, LuckyBag type) override {
    const BagOffer& bag = *std::ranges::find(kBags, type, &BagOffer::type);
    const int left = (festival.*bag.left)();
    ui.get<Sprite>("bagSpr").setFrame(bag.picture);
    ui.get<Label>("descTTF").setText(config().table("springActivityConfig").text(bag.desc));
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

const RegisterScreen<SpringActivityChildPanelScreen> registered;

}  // namespace
