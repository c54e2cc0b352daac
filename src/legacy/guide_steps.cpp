/*
 * Keeps the tutorial's steps as a table linked by ids, and shows single hints that point at a
 * control. The hints of GuideHints depend on flags that count up as they are shown; showHint()
 * checks flag and screen, then spot() puts up the panel. openFubenGuide() goes to spot() directly,
 * without a flag. The table's GuideStep is legacy's own type, while spot() takes the global
 * ::GuideStep.
 */
#include "guide_steps.h"

#include "battle_handler.h"
#include "game_ui.h"
#include "gear/keys.h"
#include "guide/NewbieGuidePanel.h"
#include "guide/lessons.h"
#include "hub/MainPanel.h"
#include "lineup/keys.h"

namespace legacy {
namespace {

// nextStep must lead to another row or be 0, and rows must not form a circle, because guideChain()
// runs until a lookup fails. No row may have the id 0, which ends a chain.
constexpr GuideStep kSteps[] = {
    {1, "一键装备", 1, 0, 1, "EquipOneKey", "oneKeyMBn"},
    {2, "打开强化技能面板", 1, 201, 2, "MainPanel", "jiNMBn"},
    {201, "升级技能", 1, 202, 3, "SkillPanel", "updateMBn"},
    {202, "关闭面板", 1, 0, 2, "SkillPanel", "closeMBn"},
    {3, "打开强化装备面板", 1, 301, 2, "MainPanel", "qianghuaMBn", 1.f},
    {301, "强化装备", 1, 302, 3, "EquipPanel", "updateMBn"},
    {302, "关闭面板", 1, 0, 2, "EquipPanel", "equipcloseMBn"},
    {4, "任务引导", 2, 401, 1, "", "", {}, Point{900, 600}},
    {401, "自动寻路", 2, 0, 1, "DialogPanel", "jieShouMBn"},
    {5, "任务引导", 2, 501, 1, "", "", {}, Point{900, 600}, 4},
    {501, "点击对话", 2, 0, 1, "DialogPanel", "jieShouMBn", {}, {}, 401},
    {6, "学习技能", 1, 0, 4, "GainSkillPanel", "sureMBn"},
};

void spot(const ::GuideStep& step, std::function<Node*()> control = {}) {
  // Copies the step, since callers pass a temporary, and looks the control up at each call, giving
  // nullptr while the screen is closed.
  const auto onScreen = [step] {
    Screen* screen = gameUI().get(step.screen);
    return screen ? controlOf(step, whichOf(step, nullptr, *screen), *screen) : nullptr;
  };
  // Takes an earlier hint away first, so that two never stand over each other.
  gameUI().removeNow(kCCB_NewbieGuidePanel);
  gameUI().add<NewbieGuidePanel>().show({.name = step.control,
                                         .control = control ? std::move(control) : onScreen,
                                         .diameter = step.diameter,
                                         .talk = step.talk,
                                         .box = step.box,
                                         .tapped = [] { gameUI().removeNow(kCCB_NewbieGuidePanel); }});
}

// The flag moves on only if the screen is open, so a hint asked for too early can still come
// later. A flag of -1 matches no step.
void showHint(int& flag, int from, const ::GuideStep& step) {
  if (flag != from || !gameUI().get(step.screen)) return;
  ++flag;
  spot(step);
}

}  // namespace

const GuideStep* freshGuideData(int stepId) {
  // The result points into the constant table, so it stays valid and nobody has to free it.
  const auto step = std::ranges::find(kSteps, stepId, &GuideStep::stepId);
  return step == std::end(kSteps) ? nullptr : step;
}

std::vector<int> guideChain(int stepId) {
  std::vector<int> all;
  // From 3 this gives 3, 301, 302; for an unknown id the list is empty.
  for (auto* step = freshGuideData(stepId); step; step = freshGuideData(step->nextStep)) all.push_back(step->stepId);
  return all;
}

void GuideHints::showZhenrongGuide() { showHint(zhenrongFlag, 0, {kCCB_LineupPanel, "recruit", 30000004, 140, "top"}); }

void GuideHints::showPutOnEquipGuide(int slot) {
  // The flag goes from 0 to 1 with the hero's slot and from 1 to 2 with the gear list; at 2
  // nothing more shows. The slot matters only for the first.
  if (equipPutOnFlag == 1) return showHint(equipPutOnFlag, 1, {kCCB_SelectequipPanel, "listNod[0].1.actMBn", 0, 90});
  showHint(equipPutOnFlag, 0, {kCCB_PeopleInfoPanel, fmt::format("item{}Nod", slot), 30000007, 90, "top"});
}

void GuideHints::showQhEquipGuide(const std::shared_ptr<Node>& control) {
  if (equipQhFlag != 0) return;
  ++equipQhFlag;
  // The control is handed over, so the step names no screen. The weak pointer doesn't keep it
  // alive and yields nullptr once it is gone.
  spot({"", "", 0, 165, "top"}, [node = std::weak_ptr(control)] { return node.lock().get(); });
}

void openFubenGuide() {
  // Has to leave a MainPanel open, because the next line uses it at once.
  onShouye();
  gameUI().get<MainPanel>()->moveHome();
  spot({kCCB_MainPanel, "fubenMBn", 30000009, 185, "top"});
}

void setDialog(const std::string& text, const std::string& box) {
  Layout dialog("legacy/GuideDialog");
  Node& said = dialog.get<Node>("boxNod");
  said.setVisible(!text.empty());
  // The box's name chooses the parent: "top" puts the text box under "topNod".
  dialog.get<Node>(box + "Nod").addChild(said.shared());
  dialog.get<Label>("contentTTF").setText(text);
  // The handler is kept inside the dialog's own tree, so a strong pointer to the root would be a
  // circle that holds the dialog alive.
  dialog.get<ColorLayer>("shadeLyr").onTouch({.began = [node = std::weak_ptr(dialog.root())](Point) {
    if (const auto shown = node.lock()) shown->removeFromParent();
    battleHandler().showFightGuide();
    return true;
  }});
  gameUI().addChild(dialog.root());
}

}  // namespace legacy
