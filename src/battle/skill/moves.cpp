/*
 * Turns the number of a move and the places of the cards into paths: lists of timed steps that say
 * where a picture goes and when it hits whom. plan() looks the number up in kMoves and calls the
 * planner found there. The planners show nothing and keep no state; what varies between two calls
 * comes from the Shot and the Random they are given. Hits name targets by their position in
 * Shot::targets, so that list must keep its order for as long as the paths are used.
 */
#include "moves.h"

namespace moves {
namespace {

using Paths = std::vector<Path>;

constexpr double kSpeed = 700;  // design units a second; every kind has a factor of its own
constexpr double kTail = 0.04;  // between arriving and hitting
constexpr float kRow = 244;     // of a side's middle, from its edge of the screen

// Seconds at the basic speed: 350 units take 0.5, which a planner's factor of 0.3 shortens to
// 0.15.
double way(Point a, Point b) { return (b - a).length() / kSpeed; }

// On a frame 960 high this is 716 for an own attacker and 244 for an enemy one.
float across(const Shot& s) { return s.own() ? s.frame.height - kRow : kRow; }  // the other side's middle

// Gives positions and not the targets themselves, because that is what a hit step takes.
std::vector<size_t> those(const Shot& s, auto&& which) {
  std::vector<size_t> all;
  for (size_t i = 0; i < s.targets.size(); ++i)
    if (which(s.targets[i])) all.push_back(i);
  return all;
}
std::vector<size_t> everyone(const Shot& s) {
  return those(s, [](const Target&) { return true; });
}
// The sign is dropped, so cards of both sides in these slots are found.
std::vector<size_t> inSlots(const Shot& s, int a, int b) {
  return those(s, [=](const Target& t) { return std::abs(t.slot) == a || std::abs(t.slot) == b; });
}
// The pointer leads into the shot's own list and is null if nothing fits; callers must check it.
const Target* lastOf(const Shot& s, auto&& which) {
  auto at = std::find_if(s.targets.rbegin(), s.targets.rend(), which);
  return at == s.targets.rend() ? nullptr : &*at;
}

// Path i belongs to target i, an order that beam() relies on.
Paths each(const Shot& s, auto&& lay) {
  Paths all(s.targets.size());
  for (size_t i = 0; i < all.size(); ++i) lay(all[i], s.targets[i], i);
  return all;
}

float anyScale(Random& random) { return 0.8f + 0.4f * float(random.fraction()); }

// At each target.

Paths straight(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    p.unseen = s.friendly(t);
    p.place(s.from).turn(heading(s.from, t.at, s.own())).sound().fly(0.3 * way(s.from, t.at), t.at).wait(kTail).hit(i);
  });
}

Paths enemiesFirst(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    // The assignment is meant: a friendly target's path is unseen and also starts half a second
    // later.
    if ((p.unseen = s.friendly(t))) p.wait(0.5);
    p.place(s.from).turn(heading(s.from, t.at, s.own())).sound().fly(0.5 * way(s.from, t.at), t.at).hit(i);
  });
}

Paths level(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    // The picture starts at the attacker's x but already at the target's height, so it flies
    // level. Its time still comes from the slanting distance.
    p.place({s.from.x, t.at.y}).sound().fly(0.3 * way(s.from, t.at), t.at).wait(kTail).hit(i);
  });
}

Paths breath(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    p.place(s.from).turn(heading(s.from, t.at, s.own())).sound().wait(s.time).wait(kTail).hit(i);
  });
}

Paths beam(const Shot& s, Random& random) {
  auto all = breath(s, random);
  // Stretches the picture to reach its target: 600 units away with a picture 300 high gives a
  // scale of 2. An unknown height of 0 would divide by zero, so the scale is then left alone. The
  // step goes first so that the picture has its size when it is placed.
  for (size_t i = 0; i < all.size() && s.height > 0; ++i)
    all[i].steps.insert(all[i].steps.begin(),
                        {.kind = Step::scale, .value = (s.targets[i].at - s.from).length() / s.height});
  return all;
}

Paths inFront(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    // The attacker's own share comes at once and without a picture.
    if (t.attacker) return void(p.hit(i));
    // Own cards stand below, enemies above, so 100 up or down is the side of the card that faces
    // the middle.
    p.sound().place(t.at + Point{0, t.slot > 0 ? 100.f : -100.f}).wait(s.time).hit(i);
  });
}

constexpr Point kUpperRight{640, 640};
// 405 is 45 plus a full turn, so the two sides' pictures are half a turn apart.
float fromUpperRight(const Shot& s) { return s.own() ? 225 : 405; }

Paths dropIn(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    p.unseen = s.friendly(t);
    // spin() adds no step: it sets fields of the whole path, so the picture turns from the start
    // although the call comes last.
    p.turn(fromUpperRight(s)).place(t.at + kUpperRight).sound().fly(0.8, t.at).wait(kTail).hit(i).spin(0.5);
  });
}

Paths manyBlows(const Shot& s, Random&) {
  return each(s, [&](Path& p, const Target& t, size_t i) {
    p.place(t.at).sound();
    // The hit comes before the wait: with a time of 1 the blows fall at 0, 0.25, 0.5 and 0.75, and
    // the picture stays for the last quarter.
    for (int beat = 0; beat < 4; ++beat) p.hit(i).wait(s.time / 4);
  });
}

Paths salvo(const Shot& s, Random& random) {
  // The last enemy sets the flight time; a cast that has only friendly targets uses the last of
  // those.
  const auto* aim = lastOf(s, [&](auto& t) { return !s.friendly(t); });
  if (!aim) aim = lastOf(s, [](auto&) { return true; });
  if (!aim) return {};
  const double time = 0.8 * way(s.from, aim->at) / 1.8;  // the same for all, however far they fly
  Paths all;
  for (size_t i = 0; i < s.targets.size(); ++i) {
    const Point at = s.targets[i].at;
    // Six pictures for each target, in two rows of three. The sideways offset is kept at the
    // target, the one to the back is not, so the rows close up on arrival.
    for (float back : {0.f, -200.f})
      for (float side : {-50.f, 0.f, 50.f})
        all.emplace_back()
            .place(s.from + Point{side, back})
            .turn(heading(s.from, at, s.own()))
            .sound()
            .fly(time - 0.04 * random.between(1, 6), at + Point{side, 0})
            .wait(kTail)
            .hit(i);
  }
  return all;
}

Paths stream(const Shot& s, Random& random) {
  Paths all;
  // Whole rounds only, so that each target gets equally many: six targets get 3 rounds, 18 shots.
  // The test for an empty list avoids a division by zero. Each shot counts itself in its delay, so
  // the first leaves after 0.07 seconds and the eighteenth after 1.26.
  const size_t rounds = s.targets.empty() ? 0 : 20 / s.targets.size();
  for (size_t round = 0; round < rounds; ++round)
    for (size_t i = 0; i < s.targets.size(); ++i)
      all.emplace_back()
          .wait(0.07 * double(all.size()))
          .place(s.from)
          .turn(heading(s.from, s.targets[i].at, s.own()))
          .scale(anyScale(random))
          .sound()
          .fly(0.3, s.targets[i].at)
          .wait(kTail)
          .hit(i);
  return all;
}

// Rockets that leave to one side and curve in; all land together.
Paths rockets(const Shot& s, Random& random) {
  const auto others = those(s, [](auto& t) { return !t.attacker; });
  // Rounded up, so at least 15 rockets fly: four targets get (15 + 3) / 4 = 4 rounds, 16 rockets.
  const size_t rounds = others.empty() ? 0 : (15 + others.size() - 1) / others.size();
  Paths all;
  Point from = s.from;
  auto scattered = [&](Point p, int by) {
    // Two declarations in a row fix the order of the draws; as arguments of one call they could be
    // drawn in either order, and the same seed could give other paths.
    const int x = random.between(-by, by), y = random.between(-by, by);
    return p + Point{float(x), float(y)};
  };
  for (size_t round = 0; round < rounds; ++round)
    for (size_t i : others) {
      const Target& target = s.targets[i];
      const Point aim = scattered(target.at, 100);
      // Each start is scattered from the one before and not from the attacker, so the starting
      // point wanders as the rockets leave.
      from = scattered(from, 50);
      const bool right = random.between(1, 10) <= 5;
      const Point aside{right ? 200.f : -200.f, 0};
      auto& p = all.emplace_back();
      p.turnBy = right ? -90 : 90;
      p.turnSeconds = 1;
      p.turn(right ? 45 : 135).place(from);
      p.curve(1, from + aside, aim + aside, aim + Point{0, s.height / 2});
      p.hit(those(s, [&](auto& t) { return !t.attacker && t.slot == target.slot; }));
    }
  // The attacker's share has a path without a picture. Its second of waiting matches the rockets'
  // curve, so both hits come together, and the one sound serves them all.
  all.emplace_back().sound().wait(1).hit(those(s, [](auto& t) { return t.attacker; }));
  return all;
}

// Over the other side's field.

Point middle(const Shot& s) {
  // Without an enemy among the targets, lastHit falls back to the middle of the screen like the
  // others.
  const auto* aim = s.over == Shot::lastHit ? lastOf(s, [&](auto& t) { return !s.friendly(t); }) : nullptr;
  return {aim ? aim->at.x : s.frame.width / 2, across(s)};
}

Paths storm(const Shot& s, Random&) {
  // The offset is meant for an own attacker and is turned round for an enemy. A picture over the
  // attacker itself ignores it.
  const Point offset = s.own() ? s.offset : s.offset * -1;
  Path p;
  p.place(s.over == Shot::itself ? s.from : middle(s) + offset).sound();
  for (int beat = 0; beat < 6; ++beat) p.hit(everyone(s)).wait(s.time / 6);
  return {p};
}

Paths cover(const Shot& s, Random&) { return {Path().sound().place(middle(s)).wait(s.time).hit(everyone(s))}; }

Paths threeSpots(const Shot& s, Random&) {
  const float w = s.frame.width, y = across(s);
  Paths all;
  // The middle spot lies 200 units nearer to the attacker than the outer two.
  for (Point at : {Point{w / 6, y}, Point{w / 2, y + (s.own() ? -200 : 200)}, Point{w - w / 6, y}})
    all.emplace_back().place(at).sound().wait(s.time).wait(kTail).hit(everyone(s));
  return all;
}

// The picture stays over the attacker while the hits sweep over the columns. The last hit is for everybody, so the last
// column needs none of its own.
Paths sweep(const Shot& s, Random&) {
  Path p;
  p.place(s.from).turn(s.own() ? 0 : 180).sound();
  const double third = s.time / 3;
  // A time below 0 means no time, and then only the final hit remains. The hits on single columns
  // pass false, so the cast goes on waiting for that final one.
  if (third > 0) p.wait(third).hit(inSlots(s, 3, 6), false).wait(third).hit(inSlots(s, 2, 5), false).wait(third);
  return {p.hit(everyone(s))};
}

Paths through(const Shot& s, Random&) {
  // 300 units beyond the side's middle is off the screen: 1016 or -56 on a frame 960 high.
  const Point end{s.from.x, across(s) + (s.own() ? 300 : -300)};
  return {Path().place(s.from).sound().fly(0.5, end).wait(0.2).hit(everyone(s))};
}

Paths runThrough(const Shot& s, Random&) {
  const auto* aim = lastOf(s, [](auto& t) { return !t.attacker; });
  // With nobody but the attacker there is no row to run along; plan() replaces the empty result.
  if (!aim) return {};
  return {Path().place({-100, aim->at.y}).sound().fly(1, {s.frame.width + 100, aim->at.y}).hit(everyone(s))};
}

Paths threeStrokes(const Shot& s, Random&) {
  const float w = s.frame.width, x = w / 2, y = across(s);
  // The second and third strokes both wait for the first and then run together, outwards to the
  // two edges. Only the third hits, after 0.6 seconds, for all three.
  return {Path().place({x + 300, y + 300}).fly(0.3, {x, y}),
          Path().wait(0.3).turn(90).place({x, y - 300}).fly(0.3, {50, y}),
          Path().wait(0.3).turn(-180).place({x, y - 300}).fly(0.3, {w - 50, y}).hit(everyone(s))};
}

// Ten columns across the whole screen; the second, fifth and eighth go over the cards' columns.
Paths rain(const Shot& s, Random& random) {
  // On a screen 640 wide the columns are 62 apart, so the second, fifth and eighth lie at 124, 310
  // and 496.
  const float w = (s.frame.width - 20) / 10, up = s.own() ? 1 : -1;
  Paths all;
  for (int column = 1; column <= 10; ++column) {
    const float x = w * float(column), behind = 200.f / float(random.between(1, 10));
    auto& p = all.emplace_back();
    p.place({x, s.from.y - up * behind}).sound();
    p.fly(0.5 * (s.frame.height + behind) / kSpeed, {x, s.from.y + up * s.frame.height}).wait(kTail);
    // Enemy slots count from the right, own ones from the left. The second column therefore meets
    // slots 3 and 6 when an own card attacks, and 1 and 4 when an enemy does; the eighth is the
    // reverse.
    const int slot = column == 5 ? 2 : (column == 2) == s.own() ? 3 : 1;
    p.hit(column % 3 == 2 ? inSlots(s, slot, slot + 3) : std::vector<size_t>{});
  }
  return all;
}

// The six points of a grid over the other side's field, and the slot that each stands for.
struct GridPoint {
  Point at;
  int slot;
};
GridPoint gridPoint(const Shot& s, int i) {
  const float w = s.frame.width / 3;
  // Points run from the upper left, row by row. For an own attacker that starts at the enemy's
  // back row, counted from the right: point 1 is slot -6 and point 6 is slot -1. For an enemy
  // attacker, point and slot are the same number.
  return {{w * (float((i - 1) % 3) + 0.5f), across(s) + (i <= 3 ? 100.f : -100.f)}, s.own() ? i - 7 : i};
}

// What comes down on a grid point hits the card there; with the last one the own side gets its share.
void hitGrid(const Shot& s, Path& p, int slot, bool last) {
  auto hit = those(s, [&](auto& t) { return t.slot == slot; });
  if (last)
    for (size_t i : those(s, [&](auto& t) { return s.friendly(t); })) hit.push_back(i);
  // Only the last hit lets the cast go on; the earlier ones leave it waiting. A place without a
  // target gives an empty list, which hits nobody.
  p.hit(std::move(hit), last);
}

Paths stones(const Shot& s, Random& random) {
  Paths all;
  // Every stone falls equally long, so the growing delay makes the sixth land last, which
  // hitGrid() needs for its final hit.
  for (int i = 1; i <= 6; ++i) {
    const auto point = gridPoint(s, i);
    auto& p = all.emplace_back().wait(0.07 * i).turn(fromUpperRight(s)).place(point.at + kUpperRight);
    hitGrid(s, p.scale(anyScale(random)).sound().fly(0.3, point.at).wait(kTail), point.slot, i == 6);
  }
  return all;
}

Paths volleys(const Shot& s, Random& random) {
  Paths all;
  // Three rounds over the six points, so a card on any of them is hit three times, as the table
  // promises. The last shot lands after 1.26 + 0.3 seconds and hits 0.04 later.
  for (int shot = 1; shot <= 18; ++shot) {
    const auto point = gridPoint(s, (shot - 1) % 6 + 1);
    auto& p = all.emplace_back().wait(0.07 * shot).turn(heading(s.from, point.at, s.own())).place(s.from);
    hitGrid(s, p.scale(anyScale(random)).sound().fly(0.3, point.at).wait(kTail), point.slot, shot == 18);
  }
  return all;
}

Paths spinningVolleys(const Shot& s, Random& random) {
  auto all = volleys(s, random);
  for (auto& path : all) path.spin(0.1);
  return all;
}

// A plane crosses the field; when it is through, a bomb falls on every place. The own side is hit as they set off.
Paths plane(const Shot& s, Random& random) {
  const float w = s.frame.width, y = across(s), side = s.own() ? 1 : -1;
  Paths all;
  for (int i = 1; i <= 6; ++i) {
    // Place i - 1 of this array belongs to slot i, hence the plain i or -i in the blast below.
    const Point at = s.across[size_t(i - 1)];
    auto& p = all.emplace_back().wait(1).turn(-135 * side).place(at + Point{200 * side, 200});
    p.effect = kEffectBomb;
    p.loops = true;
    // This stands before the flight, so the own side is hit after the second of waiting and not
    // when the bomb lands.
    if (i == 6) p.hit(those(s, [&](auto& t) { return s.friendly(t); }));
    p.fly(0.05 * random.between(1, 10), at).blast(those(s, [&](auto& t) { return t.slot == (s.own() ? -i : i); }));
  }
  auto& p = all.emplace_back().turn(-90 * side).sound();
  // The crossing takes one second, the same as the bombs' wait; change both together.
  p.place({s.own() ? w + 300 : -300, y}).fly(1, {s.own() ? -300 : w + 300, y});
  p.effect = kEffectPlane;
  return all;
}

// A beam along the row and one along the column where most enemies stand.
Paths cross(const Shot& s, Random&) {
  std::array<int, 3> columns{};
  int front = 0;
  for (auto& t : s.targets) {
    if (s.friendly(t)) continue;
    const int slot = std::abs(t.slot);
    front += slot <= 3;
    ++columns[size_t(slot == 1 || slot == 4 ? 0 : slot == 2 || slot == 5 ? 1 : 2)];
  }
  const auto [c1, c2, c3] = columns;
  // Ties go to the first column if it is among the fullest, otherwise to the third: counts of 1,
  // 2, 2 give 3, and 2, 2, 1 give 1.
  const int column = c1 < c2 ? (c3 < c2 ? 2 : 3) : c1 < c3 ? 3 : 1;
  const Point row{s.frame.width / 2, s.across[front > 1 ? 0 : 3].y}, top{s.across[size_t(column - 1)].x, across(s)};
  // The second beam waits out the first one's pass and plays its own, so everybody is hit after
  // two passes. The first has no hit.
  Paths all{Path().place(row).sound().wait(s.pass),
            Path().wait(s.pass).turn(s.own() ? 90 : -90).place(top).sound().wait(s.pass).hit(everyone(s))};
  all[0].mirrored = !s.own();
  return all;
}

struct Move {
  int kind, hits;
  Paths (*plan)(const Shot&, Random&);
};
// A number without a row here, such as 6, 8 or 19, isn't known and counts as one hit. A new
// planner needs its row, with as many hits as its paths give each enemy.
constexpr Move kMoves[] = {{1, 1, straight},   {2, 6, storm},         {kPlane, 1, plane},    {4, 1, beam},
                           {5, 3, volleys},    {7, 1, sweep},         {9, 1, salvo},         {10, 1, dropIn},
                           {11, 1, breath},    {12, 1, inFront},      {13, 1, enemiesFirst}, {14, 1, rain},
                           {15, 3, stream},    {16, 1, stones},       {kCross, 1, cross},    {18, 3, spinningVolleys},
                           {20, 1, rockets},   {21, 1, threeStrokes}, {22, 1, through},      {23, 1, threeSpots},
                           {24, 4, manyBlows}, {25, 1, level},        {26, 1, cover},        {27, 1, runThrough}};

const Move* find(int kind) {
  auto at = std::find_if(std::begin(kMoves), std::end(kMoves), [&](auto& m) { return m.kind == kind; });
  return at == std::end(kMoves) ? nullptr : at;
}

}  // namespace

bool known(int kind) { return find(kind) != nullptr; }

int hits(int kind) {
  const auto* move = find(kind);
  return move ? move->hits : 1;
}

std::vector<Path> plan(int kind, const Shot& shot, Random& random) {
  const auto* move = find(kind);
  auto all = move ? move->plan(shot, random) : Paths{};
  // An unknown kind ends here too: one path without a picture that hits everyone at once.
  if (all.empty()) all.emplace_back().hit(everyone(shot));  // nobody to fly to: the cast still has to end
  return all;
}

float heading(Point from, Point to, bool own) {
  const Point d = to - from;
  float turn = 0;
  if (d.x != 0 || d.y != 0) {
    // The arc tangent can't tell a direction from its opposite, so the result always points to the
    // upper half, and an enemy, who shoots down, gets half a turn more. From own to (100, 100)
    // further on gives 45; from an enemy to (-100, -100) gives 45 + 180 = 225. Straight up and
    // straight down are set apart because they would divide by zero.
    const float slope = d.x == 0 ? (d.y > 0 ? 90.f : -90.f) : std::atan(d.y / d.x) * 180 / float(M_PI);
    turn = slope > 0 ? 90 - slope : -(90 + slope);
  }
  return own ? turn : turn + 180;
}

}  // namespace moves
