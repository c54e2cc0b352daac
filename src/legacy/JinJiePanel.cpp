/*
 * Shows what a hero gains by the next stage and asks the server for the rise. setData() fills the
 * comparison from the hero's present figures and a forecast, then updateData() adds the fragments
 * owned and the price. A signal of changed fragments repeats that second part alone.
 */
#include "cardpro.pb.h"
#include "config.h"
#include "data_center.h"
#include "feeding.h"
#include "game_ui.h"
#include "gear/PeopleInfoPanel.h"
#include "heroes/fragments.h"
#include "icons.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public JinJiePanel {
 public:
  using JinJiePanel::key;
  static constexpr auto layout = "legacy/JinJiePanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("jhMBn", [this] { rise(); });
    button("closeMBn", [this] {
      close();
      if (card_) gameUI().openOrGet<PeopleInfoPanel>().show({.card = card_});
    });
    keep(dataCenter().cardSuipianChanged.connect([this] { updateData(); }));
    if (!dataCenter().cardBagData().empty()) setData(dataCenter().cardBagData()[0]);
  }

  // The two figures and their difference come from one forecast: with 100 now and 130 next, the
  // labels read 100, 130 and +30.
  void setData(const Hero& card) override {
    card_ = card;
    const auto& now = card->fightdatainfo();
    const Forecast next = jinjieForecast(*card);
    showIcon(ui.get<Node>("iconNod"), getHeadIconById(CardView::of(*card)));
    const std::pair<const char*, std::string> texts[] = {
        {"nameTTF", card->cardname()},
        {"zuanshiTTF", std::to_string(dataCenter().diamond())},
        {"jinbiTTF", std::to_string(dataCenter().gold())},
        {"lvTTF", fmt::format("Lv.{}", dataCenter().level())},
        {"stageOldTTF", fmt::format("+{}", card->stage())},
        {"stageNewTTF", fmt::format("+{}", card->stage() + 1)},
        {"hpOldTTF", std::to_string(now.hplimit())},
        {"hpNewTTF", std::to_string(next.hp)},
        {"hpMoreTTF", fmt::format("+{}", next.hp - now.hplimit())},
        {"gongjiOldTTF", std::to_string(now.gongjili())},
        {"gongjiNewTTF", std::to_string(next.attack)},
        {"gongjiMoreTTF", fmt::format("+{}", next.attack - now.gongjili())},
        {"fangyuTTF", std::to_string(now.fangyu())},
        {"speedTTF", std::to_string(now.speed())}};
    for (auto& [outlet, text] : texts) ui.get<Label>(outlet).setText(text);
    // The labels are filled at once with what is known, and the signal of changed fragments fills
    // them again later.
    if (!dataCenter().cardDebrisData().loaded) client().send(CardSuipianBagQueryRequestMessage());
    updateData();
  }

 private:
  // The row is that of the present stage: a hero at +3 pays by row 3 to reach +4. Without a hero
  // it is an empty Row.
  Row cost() const { return card_ ? config().cardStageUpConfig()[card_->stage()] : Row(); }

  void updateData() {
    // The signal can come while the bag is empty and no hero has been set.
    if (!card_) return;
    int owned = 0;
    for (auto& heap : dataCenter().cardDebrisData())
      if (heroOfFragment(heap->cardsuipianid()) == card_->cardid()) owned = heap->number();
    ui.get<Label>("suipianTTF").setText(fmt::format("{}/{}", owned, cost().num("needCardSuipianNum")));
    ui.get<Label>("costTTF").setText(cost().num("coin"));
  }

  // The server counts the fragments.
  void rise() {
    // The row is tested first, so that card_ is not touched when there is no hero. Gold and level
    // may just equal what is asked: at a price of 500, 500 gold passes and 499 brings the notice.
    if (!cost() || dataCenter().gold() < cost().num("coin") || card_->cardlevel() < cost().num("levelLimit"))
      return addNotice("不能升阶！");
    CardStageUpRequestMessage request;
    request.set_carduid(card_->carduid());
    client().send(request);
  }

  Hero card_;
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
