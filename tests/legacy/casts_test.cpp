// Casts that no skill uses any more, on a field that writes down what they do.
#include "../battle/skill/field.h"
#include "old_actions.h"
#include "old_casts.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

// One hit, which the casts below are expected to note as "loses 50".
const std::vector<HurtResult> kHit{{1, {50}, {}}};

// The fixture is itself the battlefield that the players get, so notes, cards and the count of
// ends are at hand after a cast.
struct OldCasts : CastTest {
  using Make = std::unique_ptr<SkillPlayer> (*)(Battlefield&, CastArgs);
  // The player is kept in the fixture because its run goes on while wait() lets time pass. The
  // next cast destroys it by putting another in its place.
  double cast(Make make, CastArgs args) {
    player = make(*this, std::move(args));
    player->run([this] { ++ends; });
    return wait();
  }
  std::unique_ptr<SkillPlayer> player;
};

TEST_F(OldCasts, EachEndsWithTheRecordsNumbers) {
  for (auto make : {legacy::skillNormal, legacy::skillAttAndHeal, legacy::skillHeal, legacy::skillShadow})
    for (auto* id : {"10200082_0", "10200021_1"}) {
      // Eight casts share one field, so the count and the notes have to start afresh or an earlier
      // cast could satisfy the checks.
      ends = 0;
      notes.clear();
      EXPECT_GT(cast(make, args(skill(id), {{-1, kHit}, {3, kHit}})), 0) << id;
      EXPECT_EQ(ends, 1);
      EXPECT_THAT(notes, IsSupersetOf({"2 plays 3", "-1 plays 2", "-1 loses 50", "3 loses 50"})) << id;
      // The same health is expected after all eight casts, though each notes a loss of 50, so the
      // losses must not add up over the loop.
      EXPECT_EQ(cards[-1]->state.hp, 101);
      EXPECT_EQ(cards[2]->state.hp, 900);
    }
}

TEST_F(OldCasts, ABeamHealsOneAfterTheOther) {
  const auto healed = args(skill("10200070_0"), {{2, kHit}, {3, kHit}, {-1, kHit}, {5, kHit}});
  // These are positions in the list, not slots: 1 and 3 are the cards in slots 3 and 5, which
  // leaves out slot 2 and the enemy in -1.
  EXPECT_THAT(legacy::healChain(healed), ElementsAre(1u, 3u));
  const double chain = cast(legacy::skillHeal, healed);
  std::vector<std::string> hit;
  // A note such as "-1 plays 2" is cut at its first space, which leaves the slots in the order
  // they played it.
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
    // A column without an enemy comes back as null and is printed as a dash.
    for (auto* card : legacy::struckColumns(args(skill("10200021_1"), hurts)))
      all += card ? fmt::format("{} ", card->slot()) : "- ";
    return all;
  };
  EXPECT_EQ(columns({-1, -5, -6}), "-6 -5 -1 ");
  // -1 and -4 stand in one column and yield one card; 3 is no enemy, so it opens nothing.
  EXPECT_EQ(columns({-1, -4, 3}), "- - -4 ");
  EXPECT_EQ(columns({1, 3}), "- - - ");
}

TEST_F(OldCasts, AttackersMoveInTheirWaysAndComeHome) {
  const struct {
    legacy::Attack* attack;
    // What wait() must return. For face it grows with the distance: 1400 would give 0.3 * 1400 /
    // 700 = 0.6.
    double done;
    size_t strikes;
  } cases[] = {{legacy::upAttack3Others, 0.54 + NotedCard::kMovement, 3},
               {legacy::face, 0.3 * (slots::positionOf(-5) - slots::positionOf(2)).length() / 700, 0},
               {legacy::rock, 0.3, 0},
               {legacy::stretch, 0.2, 0}};
  CastLayer layer(*this);
  for (auto& c : cases) {
    ends = 0;
    notes.clear();
    c.attack(layer, *cards[2], {cards[-5].get(), cards[3].get(), cards[-1].get(), cards[-2].get(), cards[-3].get()},
             [this] { ++ends; });
    EXPECT_NEAR(wait(), c.done, 0.05);
    EXPECT_EQ(size_t(std::ranges::count(notes, "2 plays 6")), c.strikes);
    // The end may be reported before the card is home, so two more seconds pass, 120 frames of
    // 1/60.
    for (int frame = 0; frame < 120; ++frame) director.step(1 / 60.);
    const Node& node = cards[2]->node();
    // Compared exactly, since the next attack starts from the same card and would inherit any
    // leftover.
    EXPECT_EQ(node.position(), getCardPosition(2));
    EXPECT_EQ(node.rotation(), 0);
    EXPECT_EQ(node.scale(), 1);
    EXPECT_TRUE(cards[2]->blood);
  }
}

TEST_F(OldCasts, WhatIsHeldOverTheOthersHitsAllInTheEnd) {
  moves::Shot shot{.targets = {{{100, 800}, -1}, {{300, 800}, -2}}, .time = 0.7, .offset = {10, 20}};
  const struct {
    std::vector<moves::Path> (*plan)(const moves::Shot&);
    Point at;
    double end;
  } cases[] = {{legacy::allEnemy, {310, 696}, 0.7},
               {legacy::delayed, {320, 1200}, 1.5},
               {legacy::manyTimesAttack2, {100, 800}, 0}};
  for (auto& c : cases) {
    std::optional<Point> at;
    std::set<size_t> hit;
    double end = 0;
    for (auto& path : c.plan(shot)) {
      // Each path counts from zero, so paths run side by side. A step of 0.7 and then an immediate
      // hit put that hit at 0.7.
      double time = 0;
      for (auto& step : path.steps) {
        time += step.seconds;
        if (step.kind == moves::Step::place && !at) at = step.to;
        if (step.kind != moves::Step::hit || !step.over) continue;
        end = time;
        // A set, so a target struck by several paths counts once and 2 means both were reached.
        hit.insert(step.targets.begin(), step.targets.end());
      }
    }
    EXPECT_EQ(at, c.at);
    EXPECT_DOUBLE_EQ(end, c.end);
    EXPECT_EQ(hit.size(), 2u);
  }
}

}  // namespace
