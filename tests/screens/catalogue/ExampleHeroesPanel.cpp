/*
 * Lists the heroes in the player's bag, narrowed to one race by the tabs. A chosen tab and a
 * changed bag both end in show, which filters and hands the result to the rows. A row's button
 * opens ExampleHeroPanel with its record.
 */
#include "ExampleHeroPanel.h"
#include "data_center.h"
#include "game_ui.h"
#include "icons.h"
#include "rows.h"
#include "tabs.h"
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
    // The lambda holds its own shared pointer, so the record outlives a change of the bag for as
    // long as the button may be tapped.
    button("lookMBn", [hero] { gameUI().openOrGet<ExampleHeroPanel>().show(*hero); });
  }
};

// A popup with a list and tabs: the player's heroes, all or one race. It follows the bag while it is open.
class ExampleHeroesPanel final : public BasePanel {
 public:
  static constexpr Key key = "ExampleHeroesPanel";
  explicit ExampleHeroesPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { show(tabs.selected(), Reload::keepPlace); }));
    tabs.select(0);
  }

 private:
  void show(int race, Reload how) {
    auto heroes = dataCenter().cardBagData();
    // The copy of the bag is thinned out, never the bag itself. Race 0, the first tab, keeps all
    // heroes.
    if (race) std::erase_if(heroes, [race](const Hero& hero) { return hero->raceid() != race; });
    noneTTF.setVisible(heroes.empty());
    list.show(heroes, how);
  }

  // The callback uses noneTTF and list, which are initialised after tabs, so no tab may be
  // selected before the constructor's body.
  Tabs tabs{*this, {"tab0MBn", "tab1MBn", "tab2MBn", "tab3MBn"}, [this](int race) { show(race, Reload::top); }};
  Label& noneTTF = outlet("noneTTF");
  Rows<ExampleHeroRow> list = rows<ExampleHeroRow>("listNod", {.gap = 6});
};

const RegisterScreen<ExampleHeroesPanel> registered;
const RegisterPiece<ExampleHeroRow> row;

}  // namespace
