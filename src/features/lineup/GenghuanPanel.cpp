#include "GenghuanPanel.h"

#include "data_center.h"
#include "icons.h"
#include "LineupClr.h"
#include "lineups.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

using Hero = std::shared_ptr<OneCardItem>;

struct Choice {
  Hero hero;
  bool chosen = false;
  std::function<void()> tap;
};

struct GenghuanCell : Piece {
  static constexpr auto layout = "GenghuanCell";
  using Piece::Piece;
  void show(const Choice& choice) {
    const CardView card = CardView::of(*choice.hero);
    Label& name = outlet("nameTTF");
    name.setText(showIcon(outlet("iconNod"), getHeadIconById(card)));
    name.setColor(getColorByColorID(card.color));
    ui.get<Node>("chosenNod").setVisible(choice.chosen);
    node().about = choice.hero->carduid() + (choice.chosen ? "+" : "");  // a double tap doesn't take him out again
    ui.get<Label>("attackTTF").setText(fmt::format("攻击 {}", choice.hero->fightdatainfo().gongjili()));
    onTap(node(), choice.tap);
  }
};

class GenghuanPanelScreen final : public BasePanel, public GenghuanPanel {
 public:
  using GenghuanPanel::key;
  bool keepsUp() const override { return true; }
  explicit GenghuanPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { refresh(); }));
  }
  void show(int lineup) override {
    lineup_ = lineup;
    refresh();
  }

 private:
  void refresh() {
    if (!lineup_) return;
    Records<OneCardItem> all = dataCenter().cardBagData();
    std::ranges::stable_sort(all, {}, [](const auto& hero) {
      return std::tuple(hero->fightdatainfo().gongjili(), std::string_view(hero->carduid()));
    });
    std::vector<Choice> choices;
    for (auto& hero : all)
      choices.push_back({.hero = hero, .chosen = placeIn(*hero, lineup_) > 0, .tap = [this, hero] {
                           room<LineupClr>().toggle(lineup_, *hero);
                         }});
    list_.show(choices, Reload::keepPlace);

    const auto standing = heroesOf(lineup_);
    for (size_t i = 0; i < heads_.size(); ++i) {
      const Hero hero = i < standing.size() ? standing[i] : nullptr;
      showIcon(*heads_[i], getHeadIconById(hero ? CardView::of(*hero) : CardView{}));
      onTap(*heads_[i], [this, hero] {
        if (hero) room<LineupClr>().takeOff(lineup_, *hero);
      });
    }
  }

  int lineup_ = 0;
  std::vector<Node*> heads_ = ui.outlets<Node>("peo", 1, 6, "Nod");
  Rows<GenghuanCell> list_ = rows<GenghuanCell>("listNod", {.perRow = 4});
};

const RegisterScreen<GenghuanPanelScreen> registered;
const RegisterPiece<GenghuanCell> cell;

}  // namespace
