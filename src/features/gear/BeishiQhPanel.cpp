#include "FeedingPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "keys.h"
#include "material.h"

namespace {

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

  // Shows the experience in this level. At the last level the bar is full.
  void showExperience(int level) {
    const Row levels = config().table("equipBeishiLevelUpExpConfig");
    const Row next = levels[level + 1];
    const int span = next ? next.num("needExp") - levels[level].num("needExp") : 0;
    ui.get<Bar>("expBar").setPercent(span > 0 ? 100.f * float(piece->exp()) / float(span) : 100);
    ui.get<Label>("expBTF").setText(span > 0 ? fmt::format("{}/{}", piece->exp(), span) : std::to_string(piece->exp()));
  }

  void suggest() override {
    if (isPet() && piece->level() >= topLevel(kPet)) return createAutoCloseAlert("宠物已满级,请进阶!");
    FeedingPanel::suggest();
  }

  std::string limit() const override {
    const int level = piece->level();
    if (level >= dataCenter().level()) return "装备等级不能超过人物等级!";
    if (isPet()) return level >= topLevel(kPet) ? "当前等级不可继续强化，请进阶!" : "";
    const Row step = nextColour(piece->equipid(), piece->color());
    if (step && level >= step.num("levelLimit")) return "当前品阶不可继续强化，请进阶!";
    return config().table("equipBeishiLevelUpExpConfig")[level + 1] ? "" : "装备已经强化到顶级了！！";
  }
  const char* lack() const override { return isPet() ? "强化需要吞噬同品级宠物，材料不足！" : FeedingPanel::lack(); }

  void feed() override {
    if (food.empty()) return say("请先放入强化材料!");
    if (const auto why = limit(); !why.empty()) return createAutoCloseAlert(why);
    if (meal.gold > dataCenter().gold()) return say("金币不足，不能强化!");
    if (!isPet()) return useUp(*this, food, [this] { send(); });
    if (meal.gain <= levelsToGrow(*piece)) return send();  // no level of theirs is lost
    confirm("您选择的宠物已经超过强化等级上限，是否确定强化？", [this] { send(); });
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
