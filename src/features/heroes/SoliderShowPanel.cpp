#include "config.h"
#include "gallery.h"
#include "gear/PeopleInfoPanel.h"
#include "gear/show_hero.h"
#include "keys.h"
#include "rows.h"

namespace {

// The kinds of soldiers in the country war, by the race of the hero they look like.
class SoliderShowPanel final : public Gallery {
 public:
  static constexpr auto key = kCCB_SoliderShowPanel;
  explicit SoliderShowPanel(Layout& layout) : Gallery(layout) { begin(); }

 private:
  void showRace() override {
    std::vector<Portrait> soldiers;
    for (const Row type : config().soldierTypeConfig()) {
      const Row hero = config().cardinfo()[type.num("cardId")];
      if (hero.num("raceID") != race()) continue;
      CardView card = CardView::of(hero);
      card.stage = type.num("stage");
      const auto look = [id = hero.id()] {
        gameUI().openOrGet<PeopleInfoPanel>().show(
            {.card = stubCard(id), .view = HeroView::notOwned, .hideTalent = true});
      };
      soldiers.push_back({.card = card, .name = hero.text("cardName"), .star = hero.num("star"), .look = look});
    }
    std::ranges::stable_sort(soldiers, {}, [](const Portrait& soldier) { return soldier.card.stage; });
    ui.get<Node>("noneTTF").setVisible(soldiers.empty());
    list_.show(soldiers);
  }

  Rows<HeroShowCell> list_ = rows<HeroShowCell>("listNod");
};

const RegisterScreen<SoliderShowPanel> registered;

}  // namespace
