// Casts that no skill uses any more, on a field that writes down what they do.
#include "../battle/skill/field.h"
#include "old_casts.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

const std::vector<HurtResult> kHit{{1, {50}, {}}};

struct OldCasts : CastTest {
  using Make = std::unique_ptr<SkillPlayer> (*)(Battlefield&, CastArgs);
  double cast(Make make, CastArgs args) {
    player = make(*this, std::move(args));
    player->run([this] { ++ends; });
    return wait();
  }
  std::unique_ptr<SkillPlayer> player;
};

TEST_F(OldCasts, EachEndsWithTheRecordsNumbers) {
  for (auto make : {legacy::skillAttAndHeal, legacy::skillHeal, legacy::skillShadow})
    for (auto* id : {"10200082_0", "10200021_1"}) {
      ends = 0;
      notes.clear();
      EXPECT_GT(cast(make, args(skill(id), {{-1, kHit}, {3, kHit}})), 0) << id;
      EXPECT_EQ(ends, 1);
      EXPECT_THAT(notes, IsSupersetOf({"2 plays 3", "-1 plays 2", "-1 loses 50", "3 loses 50"})) << id;
      EXPECT_EQ(cards[-1]->state.hp, 101);
      EXPECT_EQ(cards[2]->state.hp, 900);
    }
}

TEST_F(OldCasts, ABeamHealsOneAfterTheOther) {
  const auto healed = args(skill("10200070_0"), {{2, kHit}, {3, kHit}, {-1, kHit}, {5, kHit}});
  EXPECT_THAT(legacy::healChain(healed), ElementsAre(1u, 3u));
  const double chain = cast(legacy::skillHeal, healed);
  std::vector<std::string> hit;
  for (auto& note : notes)
    if (note.ends_with("plays 2")) hit.push_back(note.substr(0, note.find(' ')));
  EXPECT_THAT(hit, ElementsAre("2", "3", "-1", "5"));  // the last beam reaches everybody else
  ends = 0;
  EXPECT_GT(chain, cast(legacy::skillHeal, args(skill("10200070_0"), {{-1, kHit}})) + 0.9);
}

TEST_F(OldCasts, TheGroundOpensInTheColumnsOfEnemies) {
  const auto columns = [this](std::vector<int> slots) {
    std::vector<std::pair<int, std::vector<HurtResult>>> hurts;
    for (int slot : slots) hurts.emplace_back(slot, kHit);
    std::string all;
    for (auto* card : legacy::struckColumns(args(skill("10200021_1"), hurts)))
      all += card ? fmt::format("{} ", card->slot()) : "- ";
    return all;
  };
  EXPECT_EQ(columns({-1, -5, -6}), "-6 -5 -1 ");
  EXPECT_EQ(columns({-1, -4, 3}), "- - -4 ");
  EXPECT_EQ(columns({1, 3}), "- - - ");
}

}  // namespace
