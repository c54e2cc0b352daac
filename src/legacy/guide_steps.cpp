#include "guide_steps.h"

namespace legacy {
namespace {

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

}  // namespace

const GuideStep* freshGuideData(int stepId) {
  const auto step = std::ranges::find(kSteps, stepId, &GuideStep::stepId);
  return step == std::end(kSteps) ? nullptr : step;
}

std::vector<int> guideChain(int stepId) {
  std::vector<int> all;
  for (auto* step = freshGuideData(stepId); step; step = freshGuideData(step->nextStep)) all.push_back(step->stepId);
  return all;
}

}  // namespace legacy
