#include "ExampleHeroPanel.h"
#include "data_center.h"
#include "game_ui.h"
#include "icons.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

using Hero = std::shared_ptr<OneCardItem>;

struct ExampleHeroRow : Piece {
  static constexpr auto layout = "ExampleHeroRow";
  using Piece::Piece;
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  Label& powerTTF = outlet("powerTTF");

  void show(const Hero& hero) {
    nameTTF.setText(showIcon(iconNod, getHeadIconById(CardView::of(*hero))));
    powerTTF.setText(fmt::format("战力 {}", hero->zhandouli()));
    button("lookMBn", [hero] { gameUI().openOrGet<ExampleHeroPanel>().show(*hero); });
  }
};

// A popup with a list and tabs: the player's heroes, all or one race. It follows the bag while it is open.
class ExampleHeroesPanel final : public BasePanel {
 public:
  static constexpr Key key = "ExampleHeroesPanel";
  explicit ExampleHeroesPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    for (size_t i = 0; i < tabs.size(); ++i) wire(*tabs[i], [this, i] { show(int(i)); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { show(tab); }));
    show(0);
  }

 private:
  void show(int race) {
    const auto how = race == tab ? Reload::keepPlace : Reload::top;
    tab = race;
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->setSelected(int(i) == tab);
    auto heroes = dataCenter().cardBagData();
    if (race) std::erase_if(heroes, [race](const Hero& hero) { return hero->raceid() != race; });
    noneTTF.setVisible(heroes.empty());
    list.show(heroes, how);
  }

  std::vector<Button*> tabs = outlets<Button>("tab", 0, 3, "MBn");
  Label& noneTTF = outlet("noneTTF");
  Rows<ExampleHeroRow> list = rows<ExampleHeroRow>("listNod", {.gap = 6});
  int tab = 0;
};

const RegisterScreen<ExampleHeroesPanel> registered;
const RegisterPiece<ExampleHeroRow> row;

}  // namespace
