#include "FeedingPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "gear_slots.h"
#include "keys.h"
#include "material.h"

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

  // The levels that the chosen pieces bring; 1 if none are chosen, so that the panel shows the next level.
  int levelsGained() const {
    if (!meal.gain) return 1;
    return std::min(std::max(0, topLevel(kFashion) - piece->level()), int(meal.gain));
  }

  bool isAtTop() const { return piece->level() >= config().table("fashionConfig").num("maxLevel"); }
  std::string limit() const override {
    if (isAtTop()) return "时装更高等级上限暂未开放，无法继续升级！!";
    return piece->level() >= dataCenter().level() ? "装备等级不能超过人物等级!" : "";
  }

  void feed() override {
    if (food.empty() && !isAtTop()) return say("请先放入强化材料!");
    if (const auto why = limit(); !why.empty()) return createAutoCloseAlert(why);
    if (const int more = levelsToGrow(*piece); meal.gain > more)
      return confirm(fmt::format("这件时装现在只能再升{}级，多出的等级会浪费，是否继续？", more), [this] { send(); });
    useUp(*this, food, [this] { send(); });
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
