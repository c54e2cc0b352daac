// The world's curves, as crews feel them.
#include "fixture.h"

namespace {

bool wins(Crew& crew, int stage) {
  for (int wave = 1;; ++wave) {
    const auto enemies = practice::enemiesOf(crew.world.tables.row("fbInfo", stage), wave);
    if (enemies.empty()) return wave > 1;
    if (!practice::won(*crew.meets(enemies, wave > 1))) return false;
  }
}

int winsOf(Crew crew, int chapter) {
  int won = 0;
  for (int stage = 1; stage <= 10; ++stage) won += wins(crew, 10700000 + 100 * (chapter - 1) + stage);
  return won;
}

using BalanceTest = GameTest;

TEST_F(BalanceTest, TheFirstChapterIsForEveryoneTheSixthIsHard) {
  const std::vector<int> newCrew{10000001, 10000004, 10000012}, fullCrew{10000001, 10000004, 10000012, 10000021, 10000013, 10000015};
  EXPECT_EQ(winsOf(Crew(newCrew, 2, 4), 1), 10);
  EXPECT_EQ(winsOf(Crew(fullCrew, 3, 15), 3), 10);
  EXPECT_THAT(winsOf(Crew(fullCrew, 4, 38), 6), testing::AllOf(testing::Gt(3), testing::Lt(9)));
}

}  // namespace
