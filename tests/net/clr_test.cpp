#include "clr.h"

#include "net_test.h"

namespace {

std::vector<std::string> story;

struct HarbourClr : Clr {
  ~HarbourClr() override { story.push_back("harbour ends"); }
  int ships = 3;
};
struct SquareClr : Clr {
  ~SquareClr() override { story.push_back("square ends, " + std::to_string(room<HarbourClr>().ships) + " ships"); }
};
const RegisterClr<HarbourClr> harbour;
const RegisterClr<SquareClr> square;

TEST_F(NetTest, EachGameHasRoomsOfItsOwn) {
  for (int game = 0; game < 2; ++game) {
    story.clear();
    {
      Clrs rooms;
      EXPECT_EQ(room<HarbourClr>().ships, 3);
      room<HarbourClr>().ships = 5;
    }
    EXPECT_THAT(story, testing::ElementsAre("square ends, 5 ships", "harbour ends"));
  }
}

}  // namespace
