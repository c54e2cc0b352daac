#include "TroopCell.h"

#include "game_ui.h"
#include "keys.h"

namespace {

// All troops of one side.
class DefenseAndAttackPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DefenseAndAttackPanel;
  explicit DefenseAndAttackPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(const std::vector<TroopView>& troops, int city) {
    list.each() = [troops, city](TroopCell& cell, int i) {
      cell.onTap(cell.node(), [troop = troops[size_t(i)], city] { lookAt(troop, city); });
    };
    list.show(troops);
  }

 private:
  Rows<TroopCell> list = rows<TroopCell>("listNod", {.perRow = 4});
};

const RegisterScreen<DefenseAndAttackPanel> registered;

}  // namespace

void listTroops(const std::vector<TroopView>& troops, int city) {
  gameUI().openOrGet<DefenseAndAttackPanel>().show(troops, city);
}
