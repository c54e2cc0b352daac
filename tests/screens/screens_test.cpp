// Opens every screen and every piece of the game, and those of the catalogue, in each kind of window. Their pictures
// are left in the folder `screens` of the build:
//   tests/screens_tests --gtest_filter='*MailPanel*'
#include <gmock/gmock.h>

#include "legible.h"
#include "whole_game.h"

namespace {

// The last two show the same in other pixels: their pictures are small, since drawing and packing them takes longest.
struct Window {
  Size size;
  float picture = 1;
};
constexpr Window kWindows[] = {{{640, 960}}, {{720, 1280}}, {{1080, 1920}, 1.f / 3}, {{1000, 700}, 0.5f}};

class Every : public testing::TestWithParam<std::string> {
 protected:
  void expectGood(WholeGame& stage, const std::vector<std::string>& problems, const Window& window) {
    const auto size = fmt::format("{}x{}", window.size.width, window.size.height);
    EXPECT_THAT(problems, testing::IsEmpty()) << size;
    EXPECT_THAT(logging::recent(), testing::IsEmpty()) << size;
    const Display& d = display();
    EXPECT_THAT(illegible(*stage.director.scene(), {0, 0, d.width, d.height}), testing::IsEmpty()) << size;
    const auto folder = WholeGame::buildFolder() / "screens";
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(
        stage.director.savePicture(folder / fmt::format("{}-{}.png", GetParam(), size), window.size * window.picture));
  }
};
class Screens : public Every {};
class Pieces : public Every {};

TEST_P(Screens, AreWholeAndLegibleInAnyWindow) {
  for (const Window& window : kWindows) {
    WholeGame stage(window.size);
    Sample::open(GetParam());
    for (int i = 0; i < 30 && !gameUI().get(GetParam()); ++i) stage.pass(0.1);  // an answer may open it
    ASSERT_TRUE(gameUI().get(GetParam())) << "its sample doesn't open it";
    const auto screen = gameUI().get(GetParam())->shared_from_this();  // it may close itself
    stage.pass(3);
    expectGood(stage, screen->ui.problems(), window);
  }
}

// They scroll by over whatever is open, but not in fights, which results belong to.
TEST_P(Screens, LeaveTheNoticesTheirStrip) {
  const auto& name = GetParam();
  for (auto* other : {"Catalogue", "Result", "FightWin", "highest"})
    if (name.find(other) != name.npos) return;
  WholeGame stage(kWindows[0].size);
  Sample::open(name);
  stage.pass(1);
  stage.notice();
  stage.pass(1);
  const auto wrong = illegible(*stage.director.scene(), {0, 0, display().width, display().height});
  EXPECT_THAT(wrong, testing::Not(testing::Contains(testing::HasSubstr("under the notices"))));
}

TEST(Notices, LeaveATallPopupItsTitle) {
  for (const Window& window : kWindows) {
    WholeGame stage(window.size);
    files().write("upd/layouts/Tall.xml", "<layout><popup title=\"标题\" size=\"560,900\"/></layout>");
    gameUI().addChild(Layout("Tall").root());
    stage.notice();
    stage.pass(3);
    EXPECT_THAT(illegible(*stage.director.scene(), {0, 0, display().width, display().height}), testing::IsEmpty());
  }
}

TEST_P(Screens, LeaveNothingBehind) {
  WholeGame stage(kWindows[0].size);
  const auto rounds = [&](int count) {
    for (int i = 0; i < count; ++i) {
      Sample::open(GetParam());
      stage.pass(0.2);
      gameUI().clear(true);
    }
    stage.pass(10);  // by then the music is back, and toasts are gone
    return stage.director.counts();
  };
  const auto before = rounds(3);
  EXPECT_EQ(rounds(10), before);
}

TEST_P(Pieces, AreWholeAndLegible) {
  WholeGame stage(kWindows[0].size);
  const auto piece = pieceClasses().at(GetParam())();
  piece->node().setPosition(320, 480);
  piece->node().setAnchor(anchor::centre);
  gameUI().addChild(piece->node().shared());
  stage.pass(0.1);
  expectGood(stage, piece->ui.problems(), kWindows[0]);
}

template <class Classes> std::vector<std::string> keys(const Classes& classes) {
  std::vector<std::string> all;
  for (auto& [key, each] : classes) all.emplace_back(key);
  return all;
}
const auto named = [](auto& info) { return info.param; };
INSTANTIATE_TEST_SUITE_P(All, Screens, testing::ValuesIn(keys(screenClasses())), named);
INSTANTIATE_TEST_SUITE_P(All, Pieces, testing::ValuesIn(keys(pieceClasses())), named);

}  // namespace
