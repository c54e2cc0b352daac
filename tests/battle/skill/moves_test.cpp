/*
 * Checks what plan() lays out for each kind of move, without drawing anything. A fixed shot and a
 * random source without chance make the plans repeatable, and hits() boils the paths down to one
 * line of text: which target is hit when, and when the move counts as over. The first tests
 * compare such lines for both sides and for unusual targets. The others look into single steps, at
 * where pictures are placed, and at the angle that heading() gives.
 */
#include "skill/moves.h"

#include <gmock/gmock.h>

using namespace moves;

namespace {

// Always the lowest.
struct Lowest : Random {
  // Plans that draw random numbers come out the same each time, so exact times can be expected.
  int between(int low, int) override { return low; }
  double fraction() override { return 0; }
};

// From the own slot 2 at the enemy's slots 1 and 5.
Shot shot(bool own = true) {
  // An own shot flies up to the enemy's rows at y 657 and 845, an enemy's down to 338 and 150. The
  // height of 100 and both durations enter the expected times, so changing them here changes the
  // tables below.
  Shot shot{.slot = own ? 2 : -2, .from = {320, own ? 338.f : 657.f}, .time = 0.6, .pass = 0.5, .height = 100};
  if (own) shot.targets = {{{498, 657}, -1}, {{320, 845}, -5}};
  else shot.targets = {{{142, 338}, 1}, {{320, 150}, 5}};
  for (size_t i = 0; i < 6; ++i) {
    const float x = 178 * float(i % 3);
    // Entry i is the place of slot i + 1 on the other side: i = 4 gives x = 498 - 178 = 320 and y
    // = 845, where target -5 stands. The enemy sees the columns the other way round, hence 142 +
    // x.
    shot.across[i] = own ? Point{498 - x, i < 3 ? 657.f : 845.f} : Point{142 + x, i < 3 ? 338.f : 150.f};
  }
  return shot;
}

// "0.20:0 0.26:01x3": when which targets are hit, and how often at that moment; "/ 0.20": when the move is over.
std::string hits(const std::vector<Path>& paths) {
  // Rounded to whole hundredths, so that sums of doubles that differ in the last digits fall on
  // one moment.
  std::map<int, std::map<size_t, int>> all;  // by hundredths
  double over = 1e9;
  for (auto& path : paths) {
    // Each path has its own clock from 0, as the paths run side by side. A step's targets and its
    // end count once its seconds are up, and negative seconds count as none.
    double time = 0;
    for (auto& step : path.steps) {
      time += std::max(0., step.seconds);
      // The earliest end of all paths wins, so a move can be over before its last hit, as in
      // "0.20:0 0.26:1 / 0.20". Without any such step 1e9 remains and shows up in the text.
      if (step.over) over = std::min(over, time);
      for (size_t i : step.targets) ++all[int(std::lround(time * 100))][i];
    }
  }
  std::string text;
  for (auto& [time, targets] : all) {
    text += fmt::format("{:.2f}:", time / 100.);
    // Target numbers follow each other without a gap: "0x61x6" is target 0 six times and target 1
    // six times.
    for (auto& [target, times] : targets) text += std::to_string(target) + (times > 1 ? fmt::format("x{}", times) : "");
    text += ' ';
  }
  return text + fmt::format("/ {:.2f}", over);
}

TEST(Moves, WhenEachHits) {
  struct Case {
    // promised is what moves::hits() says for the kind and needn't match the count in the text:
    // kind 9 promises 1 while each target is struck six times.
    int kind, promised;
    const char* hits;
  };
  const Case cases[] = {{1, 1, "0.20:0 0.26:1 / 0.20"},
                        {2, 6, "0.00:01 0.10:01 0.20:01 0.30:01 0.40:01 0.50:01 / 0.00"},
                        {kPlane, 1, "1.05:01 / 1.00"},
                        {4, 1, "0.64:01 / 0.64"},
                        {5, 3, "0.48:1 0.76:0 0.90:1 1.18:0 1.32:1 1.60:0 / 1.60"},
                        {7, 1, "0.40:1 0.60:01 / 0.60"},
                        {9, 1, "0.32:0x61x6 / 0.32"},
                        {10, 1, "0.84:01 / 0.84"},
                        {11, 1, "0.64:01 / 0.64"},
                        {12, 1, "0.60:01 / 0.60"},
                        {13, 1, "0.26:0 0.36:1 / 0.26"},
                        {14, 1, "0.87:01 / 0.87"},
                        {15, 3,
                         "0.41:0 0.48:1 0.55:0 0.62:1 0.69:0 0.76:1 0.83:0 0.90:1 0.97:0 1.04:1 "
                         "1.11:0 1.18:1 1.25:0 1.32:1 1.39:0 1.46:1 1.53:0 1.60:1 1.67:0 1.74:1 / 0.41"},
                        {16, 1, "0.48:1 0.76:0 / 0.76"},
                        {kCross, 1, "1.00:01 / 1.00"},
                        {18, 3, "0.48:1 0.76:0 0.90:1 1.18:0 1.32:1 1.60:0 / 1.60"},
                        {20, 1, "1.00:0x81x8 / 1.00"},
                        {21, 1, "0.60:01 / 0.60"},
                        {22, 1, "0.70:01 / 0.70"},
                        {23, 1, "0.64:0x31x3 / 0.64"},
                        {24, 4, "0.00:01 0.15:01 0.30:01 0.45:01 / 0.00"},
                        {25, 1, "0.20:0 0.26:1 / 0.20"},
                        {26, 1, "0.60:01 / 0.60"},
                        {27, 1, "1.00:01 / 1.00"}};
  Lowest random;
  for (auto& c : cases) {
    EXPECT_EQ(hits(plan(c.kind, shot(), random)), c.hits) << c.kind;
    // The qualifier is needed: plain hits here is the function above, which takes paths.
    EXPECT_EQ(moves::hits(c.kind), c.promised) << c.kind;
  }
  for (int kind : {0, 6, 8, 19, 28}) EXPECT_FALSE(known(kind)) << kind;
}

// The sides mirror each other: grid points and columns stand for other slots.
TEST(Moves, FromTheOtherSide) {
  Lowest random;
  // Here target 0, in slot 1, is struck before target 1 in slot 5; from the own side it is the
  // other way round. The end at 1.60 is the same.
  EXPECT_EQ(hits(plan(5, shot(false), random)), "0.41:0 0.69:1 0.83:0 1.11:1 1.25:0 1.53:1 / 1.60");
  EXPECT_EQ(hits(plan(16, shot(false), random)), "0.41:0 0.69:1 / 0.76");
  EXPECT_EQ(hits(plan(14, shot(false), random)), "0.87:01 / 0.87");
  const auto row = plan(kCross, shot(false), random);
  EXPECT_TRUE(row[0].mirrored);
}

// Allies get their share with the last shot, the attacker itself at once, and two entries for one card both count.
TEST(Moves, AlliesAndDoubledTargets) {
  Lowest random;
  auto s = shot();
  // Entries 0 and 1 are the same enemy, 2 is an ally and 3 the attacker itself, marked by the last
  // value.
  s.targets = {{{498, 657}, -1}, {{498, 657}, -1}, {{142, 338}, 1}, {s.from, 2, true}};
  EXPECT_EQ(hits(plan(16, s, random)), "0.76:0123 / 0.76");
  EXPECT_EQ(hits(plan(12, s, random)), "0.00:3 0.60:012 / 0.00");
  // Reads as target 0 ten times, 1 ten times, 2 five times and 3 once.
  EXPECT_EQ(hits(plan(20, s, random)), "1.00:0x101x102x53 / 1.00");
  EXPECT_EQ(hits(plan(kPlane, s, random)), "1.00:23 1.05:01 / 1.00");
  const auto arrows = plan(1, s, random);
  EXPECT_FALSE(arrows[1].unseen);
  EXPECT_TRUE(arrows[2].unseen);
}

TEST(Moves, TheCrossGoesWhereMostStand) {
  struct Case {
    std::vector<int> slots;
    float row, column;
  };
  Lowest random;
  // Slots 2 and 3 both stand in front, so the row is 657; with one target in front, or one in each
  // row, it is 845. Columns 320 and 142 hold one each there, and 142 is taken; for slots 1 and 2
  // it is 498.
  for (auto& c : {Case{{2, 3}, 657, 142}, {{1, 2}, 657, 498}, {{2}, 845, 320}, {{3, 6}, 845, 142}, {{}, 845, 498}}) {
    auto s = shot();
    s.targets.clear();
    // The position is left empty, so row and column can't come from it, only from the slot.
    for (int slot : c.slots) s.targets.push_back({{}, -slot});
    const auto paths = plan(kCross, s, random);
    // Each of the two paths must have a place step, as the search result is used unchecked.
    auto place = [](const Path& path) { return std::ranges::find(path.steps, Step::place, &Step::kind)->to; };
    EXPECT_EQ(place(paths[0]).y, c.row) << testing::PrintToString(c.slots);
    EXPECT_EQ(place(paths[1]).x, c.column) << testing::PrintToString(c.slots);
  }
}

TEST(Moves, WhereAPictureStandsThatCoversTheField) {
  Lowest random;
  auto s = shot();
  s.offset = {7, 3};
  // Puts slot -1 at x 498 last. Otherwise the last target would stand at x 320, the same as the
  // middle of the field, and the first two cases would look alike in x.
  std::ranges::reverse(s.targets);
  // The storm takes the offset, 320 + 7 and 716 + 3, except over the attacker itself, where it is
  // the bare place; the cover never takes it.
  for (auto [over, storm, cover] : {std::tuple(Shot::field, Point{327, 719}, Point{320, 716}),
                                    {Shot::lastHit, Point{505, 719}, Point{498, 716}},
                                    {Shot::itself, s.from, Point{320, 716}}}) {
    s.over = over;
    EXPECT_EQ(plan(2, s, random)[0].steps[0].to, storm) << over;
    EXPECT_EQ(plan(26, s, random)[0].steps[1].to, cover) << over;
  }
}

TEST(Moves, EveryMoveEnds) {
  Random random;
  // Goes past the known kinds on purpose, with no targets, only the attacker or only an ally, and
  // with durations of zero and below. A plan without an "over" step would never report its end.
  for (int kind = 0; kind < 30; ++kind)
    for (double time : {-1., 0., 0.6})
      for (auto targets : {std::vector<Target>{}, {{{320, 338}, 2, true}}, {{{142, 338}, 1}}}) {
        auto s = shot();
        s.targets = targets;
        s.time = s.pass = time;
        s.height = 0;
        auto paths = plan(kind, s, random);
        EXPECT_TRUE(std::any_of(paths.begin(), paths.end(),
                                [](auto& path) {
                                  return std::any_of(path.steps.begin(), path.steps.end(),
                                                     [](auto& step) { return step.over; });
                                }))
            << kind << " against " << targets.size();
      }
}

TEST(Moves, PicturesPointWhereTheyFly) {
  struct Case {
    Point to;
    float own, enemy;
  };
  // Opposite directions share an angle: (100, 100) and (-100, -100) both give 45. The enemy's is
  // 180 more each time, so level flight to the right, -90 for the own side, is 90 there.
  for (auto& c : {Case{{0, 100}, 0, 180},
                  {{100, 100}, 45, 225},
                  {{-100, 100}, -45, 135},
                  {{0, -100}, 0, 180},
                  {{100, -100}, -45, 135},
                  {{-100, -100}, 45, 225},
                  {{100, 0}, -90, 90},
                  {{0, 0}, 0, 180}}) {
    EXPECT_NEAR(heading({}, c.to, true), c.own, 1e-3) << c.to.x << " " << c.to.y;
    EXPECT_NEAR(heading({}, c.to, false), c.enemy, 1e-3) << c.to.x << " " << c.to.y;
  }
}

}  // namespace
