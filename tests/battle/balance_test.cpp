// The world's curves, as crews feel them.
#include "fixture.h"
#include "equip.pb.h"
#include "server/strength.h"

namespace {

// Fights wave after wave until one has no enemies. A stage that is empty from the first wave on
// isn't a win, so a wrong number can't pass for an easy stage.
bool wins(Crew& crew, int stage) {
  for (int wave = 1;; ++wave) {
    const auto enemies = practice::enemiesOf(crew.player, crew.world.tables.row("fbInfo", stage), wave);
    if (enemies.empty()) return wave > 1;
    if (!practice::won(*crew.meets(enemies, wave > 1))) return false;
  }
}

// Stage numbers run on by 100 per chapter: the first stage of chapter 3 is 10700201. A lost stage
// doesn't end the count, and the crew is a copy.
int winsOf(Crew crew, int chapter) {
  int won = 0;
  for (int stage = 1; stage <= 10; ++stage) won += wins(crew, 10700000 + 100 * (chapter - 1) + stage);
  return won;
}

using BalanceTest = GameTest;

TEST_F(BalanceTest, TheFirstChapterIsForEveryoneTheSixthIsHard) {
  const std::vector<int> newCrew{10000001, 10000004, 10000012},
      fullCrew{10000001, 10000004, 10000012, 10000021, 10000013, 10000015};
  EXPECT_EQ(winsOf(Crew(newCrew, 2, 4), 1), 10);
  EXPECT_EQ(winsOf(Crew(fullCrew, 3, 15), 3), 10);
  // From 4 to 8 of the ten stages.
  EXPECT_THAT(winsOf(Crew(fullCrew, 5, 50), 6), testing::AllOf(testing::Gt(3), testing::Lt(9)));
}

int attackOf(Crew& crew) {
  return practice::strengthOf(crew.player, crew.player.of<CardBagQueryResultMessage>().cards(0)).attack;
}

TEST_F(BalanceTest, WhatAHeroWearsAndHasLearntCountsAsItsTablesSay) {
  Crew crew({10000001}, 4, 20);
  auto& hero = *crew.player.of<CardBagQueryResultMessage>().mutable_cards(0);
  const int bare = attackOf(crew), power = hero.zhandouli();
  practice::grant(crew.player, 10110001 + 10, 2);
  auto* worn = crew.player.of<EquipBagQueryResultMessage>().mutable_equips(0);
  worn->set_onwhichcard(hero.carduid());
  worn->set_level(11);
  const auto row = crew.world.tables.row("equipConfig", worn->equipid());
  // The table's value holds for level 1, so level 11 adds the growth ten times.
  const int sword = int(row.num("gongjili") + 10 * row.num("promoteValue"));
  EXPECT_EQ(attackOf(crew), bare + sword);
  hero.set_talentb(11200004);  // eight percent
  // The percentage applies to the bare hero and not to the sword, rounded down: 100 bare and a
  // sword of 50 would give 100 + 8 + 50 = 158.
  EXPECT_EQ(attackOf(crew), bare + bare * 8 / 100 + sword);
  // Brings the numbers in the hero's own message up to date, which the next lines compare;
  // cleangongji remains the value without sword and talent.
  practice::changed(crew.player, *worn);
  EXPECT_EQ(hero.fightdatainfo().gongjili(), attackOf(crew));
  EXPECT_EQ(hero.cleangongji(), bare);
  EXPECT_GT(hero.zhandouli(), power);
}

TEST_F(BalanceTest, TheMineShowsItsGuardsPower) {
  Crew crew({10000001});
  for (const Row row : crew.world.tables["towerLayerConfig"])
    for (const Row way : row.rows("childMap")) {
      int power = 0;
      for (auto& guard : practice::escorted(int(way.num("showMonsterID")), int(way.num("monster_level")), 4))
        power += practice::power(practice::strengthOf(crew.world.tables, guard.cardID, guard.level, guard.quality));
      // The table's figure is typed in, not computed, so it may differ from the guards' sum by up
      // to 5.
      EXPECT_NEAR(way.num("zhanli"), power, 5) << row.id() << " " << way.id();
    }
}

TEST_F(BalanceTest, WoundsLastUntilHealed) {
  Crew crew({10000001, 10000004}, 3, 10);
  const std::vector<practice::Stranger> boss{{10001035, 2, 60, 6}};
  // Wounds are kept under the names given here, one for each side, and one round leaves both sides
  // something to remember.
  auto fight = [&] {
    return practice::makeFight(crew.player, 1, boss, {.rounds = 1, .crew = "tower", .enemies = "boss"});
  };
  const auto first = fight();
  const auto& target = first.othercardinfo(0);
  const int64_t hurt = practice::damageIn(first);
  ASSERT_GT(hurt, 0);
  // Heals the crew alone, so the second fight must start with a whole crew and a boss that still
  // lacks what the first one took.
  practice::heal(crew.player, "tower");
  const auto second = fight();
  EXPECT_EQ(second.othercardinfo(0).hp(), target.hplimit() - hurt);
  EXPECT_EQ(second.selfcardinfo(0).hp(), second.selfcardinfo(0).hplimit());
  practice::heal(crew.player, "boss");
  EXPECT_EQ(practice::conditionOf(crew.player, "boss", "2").limit, 0);
}

}  // namespace
