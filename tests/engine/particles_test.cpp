#include "particles.h"

#include <fstream>

#include "easel.h"
#include "files.h"
#include "layout.h"

namespace {

struct ParticlesTest : Easel {
  const std::filesystem::path content = std::filesystem::path(testing::TempDir()) / "particles";
  Particles& fall(const std::string& how) {
    std::filesystem::create_directories(content);
    std::ofstream(content / "fall.plist") << "<particles " << how << "/>";
    files().init(content, content);
    Layout::forgetFiles();
    auto& particles = scene->add<Particles>("fall.plist");
    particles.setPosition(300, 900);
    return particles;
  }
  void pass(double seconds) {
    for (int n = int(std::lround(seconds * 30)); n > 0; --n) director.step(1. / 30);
  }
};

TEST_F(ParticlesTest, AsManyLiveAsComeWithinALifeAndAllAreOneDraw) {
  auto& rain = fall(R"(size="4,4" rate="60" life="2" speed="0,-100" area="200,0")");
  pass(1);
  EXPECT_NEAR(double(rain.count()), 60, 1);
  pass(5);
  EXPECT_NEAR(double(rain.count()), 120, 2);
  Painter painter(*canvas, director.screenToPixels({640, 960}));
  rain.visit(painter);
  painter.flush();
  EXPECT_EQ(painter.draws(), 1);
}

TEST_F(ParticlesTest, ThoseUnderWayStayWhereTheyAreWhenTheirNodeMoves) {
  auto& tail = fall(R"(size="20,20" rate="30" life="1")");
  pass(0.2);
  draw();
  EXPECT_NE(at({300, 900}), 0u);
  tail.setPosition(400, 900);
  pass(0.1);
  draw();
  EXPECT_NE(at({300, 900}), 0u);
  EXPECT_NE(at({400, 900}), 0u);
  EXPECT_EQ(at({350, 900}), 0u);
}

TEST_F(ParticlesTest, AMissingFileGivesNone) {
  auto& none = scene->add<Particles>("nowhere.plist");
  pass(1);
  draw();
  EXPECT_EQ(none.count(), 0u);
}

}  // namespace
