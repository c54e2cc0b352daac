#include "FeedingPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "gear_slots.h"
#include "keys.h"

namespace {

// Fashion takes the levels of its own copies.
class EquipFashionQh final : public FeedingPanel {
 public:
  static constexpr auto key = kCCB_EquipFashionQh;
  using FeedingPanel::FeedingPanel;

 private:
  void refresh() override {
    showPiece(ui, *piece, 7);
    ui.get<Label>("descBTF").setText(rowOf(*piece).text("equipDesc"));
    ui.get<Label>("levelBTF").setText(piece->level());
    ui.get<Label>("gainBTF").setText(meal.gain);
    gains.show(grownByLevels(*piece, levelsGained()));
  }

  // With nothing chosen, the next level.
  int levelsGained() const {
    if (!meal.gain) return 1;
    return std::clamp(topLevel(kFashion) - piece->level(), 0, int(meal.gain));
  }

  void feed() override {
    if (piece->level() >= config().fashionConfig().num("maxLevel"))
      return createAutoCloseAlert("时装更高等级上限暂未开放，无法继续升级！!");
    if (food.empty()) return say("请先放入强化材料!");
    if (piece->level() >= dataCenter().level()) return createAutoCloseAlert("装备等级不能超过人物等级!");
    if (meal.strengthened) return confirm("已选择物品中有强化装备，是否继续？", [this] { send(); });
    send();
  }

  void send() {
    FashionLevelUpRequestMessage eating;
    eating.set_fashionuid(piece->equipuid());
    for (const auto& uid : foodUids()) eating.add_consumefashionuidlist(uid);
    request(eating, [this] { fed(); });
  }
};

const RegisterScreen<EquipFashionQh> registered;

}  // namespace
