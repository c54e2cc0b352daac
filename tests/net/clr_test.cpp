#include "clr.h"

#include "net_test.h"

namespace {

std::vector<std::string> story;

struct HarbourClr : Clr {
  ~HarbourClr() override { story.push_back("harbour ends"); }
  int ships = 3;
};
struct SquareClr : Clr {
  SquareClr() { ++room<HarbourClr>().ships; }
  ~SquareClr() override { story.push_back("square ends, " + std::to_string(room<HarbourClr>().ships) + " ships"); }
};
const RegisterClr<SquareClr> square;  // it needs the other one, whoever registers first
const RegisterClr<HarbourClr> harbour;

TEST_F(NetTest, EachGameHasRoomsOfItsOwn) {
  for (int game = 0; game < 2; ++game) {
    story.clear();
    {
      Clrs rooms;
      EXPECT_EQ(room<HarbourClr>().ships, 4);
      room<HarbourClr>().ships = 5;
    }
    EXPECT_THAT(story, testing::ElementsAre("square ends, 5 ships", "harbour ends"));
  }
}

}  // namespace
