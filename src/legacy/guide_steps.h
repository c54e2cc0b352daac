// The tutorial's older steps as data: what to point at on which screen, and which step follows. And hints that only
// wait for a start.
#pragma once
#include "geometry.h"

class Node;

namespace legacy {

struct GuideStep {
  int stepId;
  std::string_view desc;
  int forceGuid;     // 1: a screen's step, 2: a task's
  int nextStep = 0;  // 0: the last one
  int shapeType = 1;
  std::string_view shapeNodePanel, shapeNodeName;
  std::optional<float> shapeScale;
  std::optional<Point> shapePosition;  // in place of a control
  int guideType = 0;
  std::string_view arrowDirection = "left";
};

enum GuideStepId {
  EQUIP_ONE_KEY = 1,
  SKILL_OPEN = 2,
  SKILL_UP = 201,
  SKILL_CLOSE = 202,
  EQUIP_OPEN = 3,
  EQUIP_UP = 301,
  EQUIP_CLOSE = 302,
  TASK_GUIDE_HEAD_TYPE = 4,
  TASK_GUIDE_SAY_TYPE = 401,
  TASK_GUIDE_CLOSE_TYPE = 402
};

const GuideStep* freshGuideData(int stepId);  // nullptr: no such step
std::vector<int> guideChain(int stepId);      // the step and all that follow it

// Each shows its next step, if it runs and the step's screen is open.
struct GuideHints {
  int zhenrongFlag = 0, equipPutOnFlag = -1, equipQhFlag = -1;  // the next step; -1: it doesn't run
  void showZhenrongGuide();                                     // whom to put into the line-up
  void showPutOnEquipGuide(int slot);                           // a hero's place for gear, then what goes there
  void showQhEquipGuide(const std::shared_ptr<Node>& control);  // what strengthens gear
};
void openFubenGuide();  // where the ship sets off
// Darkens all, says this in a box ("bottom", "center" or "top"), and leads on with the first fight's talks at a touch.
void setDialog(const std::string& text, const std::string& box);

}  // namespace legacy
