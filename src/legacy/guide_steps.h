// The tutorial's steps as data: what to point at on which screen, and which step follows.
#pragma once
#include "geometry.h"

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

}  // namespace legacy
