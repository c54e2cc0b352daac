// Lucky bags of three sizes, for points.
#include "EventTaskCell.h"
#include "draws/presents.h"
#include "answered.h"
#include "popups.h"
#include "help_panels.h"
#include "item.pb.h"
#include "keys.h"
#include "ways.h"

namespace {

using SpringFestival = SpringActivityQueryResultMessage;

class SpringActivityPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SpringActivityPanel;
  explicit SpringActivityPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("helpMBn", [] { showRules("springActivity"); });
    button("rechargeMBn", goRecharge);
    for (auto& [name, bag] :
         {std::pair("bigMBn", LuckyBag::big), {"middleMBn", LuckyBag::middle}, {"smallMBn", LuckyBag::small}})
      button(name, [this, bag] {
        gameUI().follow<SpringActivityChildPanel>(*this, [this, bag](auto& dialog) {
          dialog.show(festival_, bag);
          return true;
        });
      });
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
      showGiven({AwardView::of(got.award())});
      client().send(SpringActivityQueryRequestMessage());
    });
  }
};

const RegisterScreen<SpringActivityPanel> festival;
const RegisterClr<SpringClr> controller;
const RegisterWay way{kCCB_SpringActivityPanel, asks<SpringActivityQueryRequestMessage>};

}  // namespace
