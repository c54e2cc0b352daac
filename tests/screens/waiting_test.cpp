// What a screen says while it waits for the server's first answer: nothing that the answer will change. A layout's own
// texts are only there to be measured and looked at.
#include <gmock/gmock.h>

#include "whole_game.h"

namespace {

std::map<std::string, std::string> textsOf(Layout& ui) {
  std::map<std::string, std::string> texts;
  for (auto& [name, node] : ui.all()) {
    const auto* label = dynamic_cast<Label*>(node);
    const Node* at = label;
    while (at && at->visible()) at = at->parent();
    if (label && !at && !label->text().empty()) texts[name] = label->text();
  }
  return texts;
}

class Waiting : public testing::TestWithParam<std::string> {};

TEST_P(Waiting, SaysNothingThatTheAnswerChanges) {
  std::map<std::string, std::string> own;  // the layout's, still to be seen
  {
    WholeGame stage({640, 960});
    bool asked = false;
    client().connect([&](std::string_view) { asked = true; });
    auto& screen = gameUI().add(GetParam());
    if (!asked) return;
    Layout drawn(screen.ui.name());
    own = textsOf(screen.ui);
    std::erase_if(own, [&](auto& text) {
      const auto* label = drawn.find<Label>(text.first);
      return !label || label->text() != text.second;
    });
  }
  if (own.empty()) return;
  WholeGame stage({640, 960});
  Sample::open(GetParam());
  for (int i = 0; i < 30 && !gameUI().get(GetParam()); ++i) stage.pass(0.1);  // an answer may open it
  stage.pass(0.5);
  ASSERT_TRUE(gameUI().get(GetParam()));
  for (auto& [name, text] : textsOf(gameUI().get(GetParam())->ui))
    if (const auto before = own.find(name); before != own.end()) EXPECT_EQ(before->second, text) << name;
}

std::vector<std::string> keys() {
  std::vector<std::string> all;
  for (auto& [key, screen] : screenClasses()) all.emplace_back(key);
  return all;
}
INSTANTIATE_TEST_SUITE_P(All, Waiting, testing::ValuesIn(keys()), [](auto& info) { return info.param; });

}  // namespace
