#include "FeedingPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "keys.h"

namespace {

constexpr int kWarnedPetLevel = 9;

// Wings gain experience by eating weak gear, pets the levels of their own kind.
class BeishiQhPanel final : public FeedingPanel {
 public:
  static constexpr auto key = kCCB_BeishiQhPanel;
  using FeedingPanel::FeedingPanel;

 private:
  bool isPet() const { return rowOf(*piece).num("type") == kPet; }

  void refresh() override {
    const int level = piece->level();
    showPiece(ui, *piece, 10, isPet() ? 0 : piece->color());
    ui.get<Label>("titleBTF").setText(isPet() ? "宠物吞噬" : "背饰强化");
    ui.get<Label>("qianghuaBTF").setText(isPet() ? "吞噬" : "强化");
    ui.get<Label>("gainNameBTF").setText(isPet() ? "提升等级" : "获得经验");
    ui.get<Label>("gainBTF").setText(meal.gain);
    ui.get<Label>("coinBTF").setText(meal.gold);
    ui.get<Label>("levelBTF").setText(fmt::format("{}/{}", level, topLevel(isPet() ? kPet : kWings)));
    ui.get<Node>("expNod").setVisible(!isPet());
    showExperience(level);
    gains.show(grownByLevels(*piece, 1));
  }

  // The last level leads nowhere: a full bar.
  void showExperience(int level) {
    const Row levels = config().equipBeishiLevelUpExpConfig();
    const Row next = levels[level + 1];
    const int span = next ? next.num("needExp") - levels[level].num("needExp") : 0;
    ui.get<Bar>("expBar").setPercent(span > 0 ? 100.f * float(piece->exp()) / float(span) : 100);
    ui.get<Label>("expBTF").setText(span > 0 ? fmt::format("{}/{}", piece->exp(), span) : std::to_string(piece->exp()));
  }

  void suggest() override {
    if (!isPet()) return FeedingPanel::suggest();
    const Row levels = config().petLevelUpConfig();
    const double now = levels[piece->level()].real("needExp") + piece->exp();
    if (std::ranges::all_of(levels, [now](const Row& level) { return now >= level.real("needExp"); }))
      return createAutoCloseAlert("宠物已满级,请进阶!");
    const auto found = suggestFood(*piece);
    if (found.empty()) createAutoCloseAlert("强化需要吞噬同品级宠物，材料不足！");
    take(found);
  }

  void feed() override {
    if (food.empty()) return say("请先放入强化材料!");
    if (piece->level() >= dataCenter().level()) return createAutoCloseAlert("装备等级不能超过人物等级!");
    if (isPet() && piece->level() >= topLevel(kPet)) return createAutoCloseAlert("当前等级不可继续强化，请进阶!");
    const Row step = nextColour(piece->equipid(), piece->color());
    if (!isPet() && step && piece->level() >= step.num("levelLimit"))
      return createAutoCloseAlert("当前品阶不可继续强化，请进阶!");
    if (meal.gold > dataCenter().gold()) return say("金币不足，不能强化!");
    if (!isPet() && meal.strengthened) return confirm("已选择物品中有强化装备，是否继续？", [this] { send(); });
    if (isPet() && piece->level() + meal.gain > kWarnedPetLevel)
      return confirm("您选择的宠物已经超过强化等级上限，是否确定强化？", [this] { send(); });
    send();
  }

  void send() { isPet() ? send(PetLevelUpRequestMessage()) : send(EquipBeishiLevelUpRequestMessage()); }
  template <class Request> void send(Request eating) {
    eating.set_equipuid(piece->equipuid());
    for (const auto& uid : foodUids()) eating.add_consumeequipuidlist(uid);
    request(eating, [this] { fed(); });
  }
};

const RegisterScreen<BeishiQhPanel> registered;

}  // namespace
