#include "skeleton.h"

#include <gmock/gmock.h>

#include <fstream>

#include "files.h"
#include "fixture.h"
#include "fixtures.h"

namespace {
using testing::ElementsAre;

struct SkeletonTest : EngineTest {
  std::filesystem::path folder = freshFolder();

  SkeletonTest() {
    std::filesystem::create_directories(folder);
    files().init(folder, folder / "own");
    std::ofstream(folder / "body.json") << R"({"name": "Body", "size": [100, 60],
      "bones": [{"name": "arm", "frames": ["a.png"], "rest": {"x": 20}}, {"name": "foot", "frames": ["a.png"]}],
      "animations": {
        "wave": {"length": 1, "keys": {"arm": [{"t": 0, "x": 20}, {"t": 1, "x": 40}]}, "events": [{"t": 0.5, "name": "half"}]},
        "turn": {"length": 1, "keys": {"all": [{"t": 0}, {"t": 1, "r": 90, "s": 2, "x": 10, "o": 51}]}},
        "ring": {"length": 0.5, "loop": true}}})";
    skeletons().load("body.json");
  }
  ~SkeletonTest() override {
    scene->removeAllChildren();
    std::filesystem::remove_all(folder);
  }
  Skeleton& play(const std::string& name, const std::string& animation) {
    auto& skeleton = scene->add<Skeleton>(name);
    skeleton.play(animation, [this](const std::string& event) { heard.push_back(event); });
    return skeleton;
  }
};

TEST_F(SkeletonTest, AnAnimationEndsOnceWithOver) {
  auto& body = play("Body", "wave");
  pass(0.8, 0.1);
  EXPECT_THAT(takeHeard(), ElementsAre("half"));
  EXPECT_NEAR(body.bone("arm")->x(), 50 + 36, 0.01);  // counted from the middle
  EXPECT_NEAR(body.bone("foot")->x(), 50, 0.01);
  pass(1, 0.1);
  EXPECT_THAT(takeHeard(), ElementsAre("over"));
  EXPECT_NEAR(body.bone("arm")->x(), 50 + 40, 0.01);
}

TEST_F(SkeletonTest, WhatIsMissingIsOverAfterHalfASecond) {
  play("Body", "no such");
  play("Nobody", "wave");
  pass(0.4, 0.1);
  EXPECT_TRUE(takeHeard().empty());
  pass(1, 0.1);
  EXPECT_THAT(takeHeard(), ElementsAre("over", "over"));
}

TEST_F(SkeletonTest, ALoopIsOverEachTimeUntilAnotherFollows) {
  auto& body = play("Body", "ring");
  pass(1.3, 0.1);
  EXPECT_THAT(takeHeard(), ElementsAre("over", "over"));
  body.play("wave", [&](const std::string& event) {
    if (event == "half") body.play("wave", [this](const std::string& e) { heard.push_back("second " + e); });
  });
  pass(2, 0.1);
  EXPECT_THAT(takeHeard(), ElementsAre("second half", "second over"));
}

TEST_F(SkeletonTest, KeysForAllMoveEveryPartAboutTheMiddle) {
  auto& body = play("Body", "turn");
  pass(1.2, 0.1);
  const Sprite& arm = *body.bone("arm");  // 20 to the right becomes 40 down: clockwise, twice as large
  EXPECT_NEAR(arm.x(), 50 + 10, 0.01);
  EXPECT_NEAR(arm.y(), 30 - 40, 0.01);
  EXPECT_NEAR(arm.rotation(), 90, 0.01);
  EXPECT_NEAR(arm.scaleX(), 2, 0.01);
  EXPECT_EQ(arm.opacity(), 51);
  EXPECT_NEAR(body.bone("foot")->x(), 50 + 10, 0.01);
}
}  // namespace
