// Where the main screen's buttons lead when all rooms of the game are there.
#include <gmock/gmock.h>

#include "account.pb.h"
#include "find_shown.h"
#include "hub/MainPanel.h"
#include "ui_keys.h"
#include "whole_game.h"

namespace {

// Returns the text of a notice that a feature is still closed, known by how it begins or ends, or
// an empty string if none is shown.
std::string refusal() {
  auto* found = topmost(gameUI().container(), [](Node& node) {
    auto* label = dynamic_cast<Label*>(&node);
    return label && (label->text().starts_with("功能暂未开启") || label->text().ends_with("级开启，请君继续努力"));
  });
  return found ? dynamic_cast<Label&>(*found).text() : "";
}

TEST(Harbour, EachButtonLeadsAnExperiencedCaptainSomewhere) {
  std::vector<std::string> buttons = {"cardsMBn",   "drawCardMBn", "beibaoMBn",     "missionMBn",
                                      "guozhanMBn", "iconMBn",     "bbuyzuanshiMBn"};
  for (auto& door : doors()) buttons.push_back(door.button);
  for (auto& name : buttons) {
    // Each button gets a fresh stage, because the one before has led away from the main screen.
    // Level 60 is set before the panel opens, so that it is built for that level.
    WholeGame stage({640, 960});
    RoleBaseInfo role = *dataCenter().roleBaseInfo();
    role.set_level(60);
    dataCenter().setRoleBaseInfo(role);
    gameUI().openOrGet(kCCB_MainPanel).ui.get<Button>(name).tap();
    stage.pass(.3);
    EXPECT_EQ(refusal(), "") << name;
  }
}

}  // namespace
