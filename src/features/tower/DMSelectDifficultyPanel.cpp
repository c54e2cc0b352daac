#include "TowerClr.h"
#include "config.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "tower.pb.h"

namespace {

// A layer's three ways: as many stars as the way is hard.
class DMSelectDifficultyPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMSelectDifficultyPanel;
  explicit DMSelectDifficultyPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    const auto tower = room<TowerClr>().tower();
    const int layer = tower ? tower->currentlayer() : 1;
    const Row row = config().table("towerLayerConfig")[layer];
    ui.get<Label>("levelBTF").setText(fmt::format("第{}层", layer));
    ui.get<Label>("conditionTTF").setText(row.text("condition"));
    for (int way = 1; way <= 3; ++way) {
      show(way, row.rows("childMap")[way]);
      button(fmt::format("fight{}MBn", way), [layer, way] { room<TowerClr>().climb(layer, way); });
    }
  }

 private:
  void show(int way, const Row& guard) {
    auto label = [&](const char* name) -> Label& { return ui.get<Label>(fmt::format("{}{}BTF", name, way)); };
    label("dragonCoin").setText(guard.num("towerCoin"));
    label("coin").setText(guard.num("goldCoin"));
    label("name").setText(guard.text("name"));
    label("fight").setText(guard.num("zhanli"));
    label("lv").setText(fmt::format("Lv.{}", guard.num("monster_level")));
    constexpr float kSizes[] = {84, 104, 132};
    showHead(ui.get<Node>(fmt::format("headicon{}Nod", way)), guard.num("showMonsterID"), kSizes[way - 1]);
  }
};

const RegisterScreen<DMSelectDifficultyPanel> registered;

}  // namespace
