#include "config.h"
#include "EquipInfoPanel.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "tabs.h"
#include "ways.h"

namespace {

struct EquipShowCell : Piece {
  static constexpr auto layout = "EquipShowCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  void show(const Row& gear) {
    nameTTF.setText(showIcon(iconNod, getLayerByItemID(gear.id(), {.quality = gear.num("colorID")})));
    showStar(ui, "xing", gear.num("starID"));
    onTap(iconNod,
          [id = gear.id()] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = barePiece(id), .readOnly = true}); });
  }
};

// All gear that there is, by its kind.
class EquipShowPanel final : public BaseItem {
 public:
  static constexpr auto key = kCCB_EquipShowPanel;
  explicit EquipShowPanel(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("heroShowMBn", [this] {
      goTo("HeroShowPanel");
      close();
    });
    for (const Row gear : config().equipConfig())
      if (!gear.has("show") || gear.num("show") == 1) byType_[gear.num("type")].push_back(gear);
    for (auto& [type, rows] : byType_)
      std::ranges::stable_sort(rows, std::greater<>(),
                               [](const Row& gear) { return std::pair(gear.num("colorID"), gear.num("starID")); });
    tabs.select(0);
  }

 private:
  static constexpr int kTypes[] = {1, 2, 3, 4, 5, 6, 7, 8, 10};  // those that have a tab
  std::map<int, std::vector<Row>> byType_;
  Rows<EquipShowCell> list = rows<EquipShowCell>("listNod");
  Tabs tabs{
      *this,
      {"type1MBn", "type2MBn", "type3MBn", "type4MBn", "type5MBn", "type6MBn", "type7MBn", "type8MBn", "type10MBn"},
      [this](int tab) { list.show(byType_[kTypes[tab]]); }};
};

const RegisterScreen<EquipShowPanel> page;
const RegisterPiece<EquipShowCell> cell;

}  // namespace
