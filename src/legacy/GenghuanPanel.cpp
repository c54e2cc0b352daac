/*
 * Lists the bag's heroes to be tapped in or out of one line-up, beside six heads that take their
 * hero off when tapped. One function redraws both from the data centre. It runs at opening, on a
 * new line-up type and on each signal of a changed card bag, so list and heads always show the
 * same state.
 */
#include "ChangeShapePanel.h"
#include "data_center.h"
#include "game_ui.h"
#include "icons.h"
#include "lineup_board.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public GenghuanPanel {
 public:
  using GenghuanPanel::key;
  static constexpr auto layout = "legacy/GenghuanPanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { show(Reload::keepPlace); }));
    show(Reload::top);
  }
  void setType(int lineup) override {
    type_ = lineup;
    show(Reload::top);
  }

 private:
  void show(Reload how) {
    Records<OneCardItem> cards = dataCenter().cardBagData();
    rangeDataByZhanLi(cards);
    std::vector<HeroChoice> choices;
    for (auto& card : cards)
      choices.push_back(
          {.card = card, .chosen = placeIn(*card, type_) > 0, .tap = [this, card] { toggleInLineup(type_, card); }});
    list_.show(choices, how);

    const auto heroes = heroesInLineup(type_);
    // With two heroes, peo1Nod and peo2Nod show them, and peo3Nod to peo6Nod get an empty view and
    // a tap that does nothing.
    for (size_t i = 0; i < 6; ++i) {
      Node& head = ui.get<Node>(fmt::format("peo{}Nod", i + 1));
      const Hero card = i < heroes.size() ? heroes[i] : nullptr;
      showIcon(head, getHeadIconById(card ? CardView::of(*card) : CardView{}));
      onTap(head, [this, card] {
        if (card) takeOff(type_, card);
      });
    }
  }

  int type_ = kCardPos_FB_GJ;
  Rows<HeroCell> list_ = rows<HeroCell>("listNod", {.perRow = 4});
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
