/*
 * Tests single skill casts, from the choice of how a skill is played to the state in which it
 * leaves the cards. The first tests call the deciding functions directly: the kind of cast, the
 * spreading of damage over hits, the layout of signs and the length of effects. The later ones
 * play a whole cast on a stepped clock and read what it did from the notes, the cards and the
 * number of ends. The expected times rest on the small effect sheets and tables that the fixture
 * writes, so a change to those changes the numbers in the tests. The last two tests break casts
 * off at many moments and feed them random data.
 */
#include "field.h"

#include "skill/hurt.h"

using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

// A single result of type 1 with the value 50, the plain hit used wherever the outcome doesn't
// matter.
const std::vector<HurtResult> kHit{{1, {50}, {}}};

struct Casts : CastTest {
  Casts() {
    // "ball" flies, "spark" is played once in 0.2 s, 3 has bones, 4 is of the kind that shows nothing.
    for (std::string name : {"ball", "spark"}) {
      std::filesystem::create_directories(folder / "content/skill/effect" / name);
      std::ofstream file(folder / "content/skill/effect" / name / (name + ".plist"));
      file << "<sheet>";
      // Four pictures of 20 by 100 for each sheet. The tests expect one pass to last 0.2 seconds,
      // or 0.05 for each picture, so another count here would shift those times.
      for (int i = 1; i <= 4; ++i) file << fmt::format("<f n=\"{}_{:02}.png\" t=\"x.png\" r=\"0,0,20,100\"/>", name, i);
      file << "</sheet>";
    }
    table("clientSkillTexiaoConfig", R"({
      "1": {"effect_id": 1, "effect_name": "ball", "effect_type": 2, "effect_time": 1, "effect_isround": 1,
            "effect_scale": 1},
      "2": {"effect_id": 2, "effect_name": "spark", "effect_type": 2, "effect_time": 1, "effect_isround": -1,
            "effect_scale": 1, "effect_offx": 7, "effect_offy": 3},
      "3": {"effect_id": 3, "effect_name": "bones", "effect_type": 0, "effect_isround": -1, "effect_scale": 1},
      "4": {"effect_id": 4, "effect_name": "smoke", "effect_type": 1, "effect_isround": -1, "effect_scale": 1},
      "10010004": {"effect_id": 10010004, "effect_name": "ball", "effect_type": 2, "effect_time": 1, "effect_isround": -1},
      "50010028": {"effect_id": 50010028, "effect_name": "ball", "effect_type": 2, "effect_time": 1, "effect_isround": -1},
      "50010033": {"effect_id": 50010033, "effect_name": "ball", "effect_type": 2, "effect_time": 1, "effect_isround": -1}})");
    table("clientSkillConfig", R"({
      "10200044_0": {"skill_id": "10200044_0", "skill_attacker_action": 3, "skill_attacker_effect": -1,
                     "skill_attacker_bomb": -1, "skill_beattacker_effect": -1},
      "77_0": {"skill_id": "77_0", "skill_attacker_action": 1, "skill_attacker_effect": -1,
               "skill_attacker_bomb": -1, "skill_beattacker_effect": -1}})");
    table("cardInfo", R"({"1001": {"skillID": 77}, "1003": {"skillID": 77}})");
  }
};

TEST_F(Casts, WhoPlaysWhat) {
  struct Case {
    CastKind kind;
    std::string more;
    std::vector<HurtResult> results;
    bool show, attacker;
    int targets;
  };
  const std::vector<HurtResult> clear{{3, {4}, {}}}, duel{{25, {5}, {5}}};
  const std::string plane = "special=\"plane\"", crossing = plane + " skill_attacker_bomb_moveact=17";
  // The column alone doesn't decide. One and the same "plane" row gives clearState for an unshown
  // result of type 3, fallback for an unshown hit or a missing attacker, and plane when hit and
  // attacker are both shown. Movement 17 turns it into cross, and "duel" counts only with a result
  // of type 25.
  for (auto& c : {Case{CastKind::usual, "", kHit, true, true, 1},
                  {CastKind::clearState, plane, clear, false, true, 1},
                  {CastKind::usual, "", clear, true, true, 2},
                  {CastKind::fallback, plane, kHit, false, true, 1},
                  {CastKind::fallback, plane, kHit, true, false, 1},
                  {CastKind::cross, crossing, kHit, true, true, 1},
                  {CastKind::plane, plane, kHit, true, true, 1},
                  {CastKind::buffFirst, "special=\"mark\"", kHit, true, true, 1},
                  {CastKind::duel, "special=\"duel\"", duel, true, true, 1},
                  {CastKind::usual, "special=\"duel\"", kHit, true, true, 1}}) {
    auto args = this->args(skill("10200044_1", c.more), {{-1, c.results}});
    // Targets and hurts are parallel lists, so the second target needs a second entry in both.
    if (c.targets == 2) {
      args.targets.push_back(cards[-3].get());
      args.hurts.push_back(c.results);
    }
    args.show = c.show;
    if (!c.attacker) args.attacker = nullptr;
    EXPECT_EQ(castKind(args), c.kind) << c.more;
  }
}

// Tables without the column `special` mean it by ids.
TEST_F(Casts, IdsSayWhatNoColumnDoes) {
  // Every call uses the same result of type 25, so that the duel's id can take effect; the other
  // ids must not be misled by it.
  const auto kindOf = [this](const char* id, const char* column) {
    return castKind(args(skill(id, column), {{-1, {{25, {5}, {5}}}}}));
  };
  for (auto [id, kind] : {std::pair("10200006_1", CastKind::plane),
                          {"10200009_1", CastKind::buffFirst},
                          {"10200044_1", CastKind::duel},
                          {"10200028_1", CastKind::usual}}) {
    EXPECT_EQ(kindOf(id, "special="), kind) << id;
    EXPECT_EQ(kindOf(id, ""), CastKind::usual) << id;
  }
  // Which ids are meant depends on GAME_NUM. With this one 10200028_1 is the plane and 10200006_1
  // is usual, the reverse of the checks above.
  build().GAME_NUM = GAME_NUM_VESTRIN;
  EXPECT_EQ(kindOf("10200028_1", "special="), CastKind::plane);
  EXPECT_EQ(kindOf("10200006_1", "special="), CastKind::usual);
  build().GAME_NUM = 1;
  using moves::Shot;
  // Without the column the card decides what the shot covers: 10000046 itself, 10000053 whoever
  // was hit last, 10000054 the field. With the default row all three cover the field.
  for (auto [card, place] : {std::pair(10000046, Shot::itself), {10000053, Shot::lastHit}, {10000054, Shot::field}}) {
    EXPECT_EQ(whomItCovers(skill("5_1", "special="), card), place) << card;
    EXPECT_EQ(whomItCovers(skill("5_1"), card), Shot::field) << card;
  }
  EXPECT_EQ(whomItCovers(skill("5_1", "special=\"self\""), 1), Shot::itself);
}

TEST_F(Casts, DamageIsSpreadOverTheHits) {
  struct Case {
    std::vector<HurtResult> results;
    int hits;
    bool rage;
    std::vector<std::pair<int, int>> shown;
  };
  // Damage is divided among the hits that other results leave free. In the first case the type 2
  // takes one of three hits, so 90 becomes 45 and 45 around it. 100 over three hits gives 33 each
  // and the remainder isn't shown. When there are more results than hits, the damage keeps a place
  // and the last type 2 is dropped.
  for (auto& c : {Case{{{1, {90}, {}}, {2, {3}, {}}}, 3, false, {{1, 45}, {2, 3}, {1, 45}}},
                  {{{1, {100}, {}}}, 3, false, {{1, 33}, {1, 33}, {1, 33}}},
                  {{{7, {300}, {}}}, 3, true, {{7, 100}, {7, 100}, {7, 100}}},
                  {{{7, {300}, {}}}, 3, false, {{7, 100}, {1, 100}, {1, 100}}},
                  {{{2, {3}, {}}, {8, {}, {}}, {1, {60}, {}}}, 3, false, {{2, 3}, {8, 0}, {1, 60}}},
                  {{{2, {3}, {}}, {2, {4}, {}}, {1, {60}, {}}, {2, {5}, {}}}, 3, false, {{2, 3}, {2, 4}, {1, 60}}},
                  {{}, 2, false, {{1, 0}, {1, 0}}}}) {
    std::vector<std::pair<int, int>> shown;
    // at(0) throws on an empty list, so this also checks that every hit has a value. Type 8 comes
    // without one and must get 0.
    for (auto& r : hurt::spread(c.results, c.hits, c.rage)) shown.emplace_back(r.type, r.value.at(0));
    EXPECT_EQ(shown, c.shown);
  }
}

TEST_F(Casts, ANumberHasItsSignAndDigits) {
  // One picture for the sign and one for each digit: 1234 takes 5, -12 takes 3 and 7 takes 2. A
  // value of 0, or none at all, shows nothing.
  const std::tuple<HurtResult, size_t> cases[] = {{{1, {1234}, {}}, 5}, {{1, {0}, {}}, 0}, {{4, {-12}, {}}, 3},
                                                  {{4, {7}, {}}, 2},    {{4, {}, {}}, 0},  {{12, {}, {}}, 0}};
  for (auto& [result, pictures] : cases) {
    CastLayer layer(*this);
    hurt::show(layer, *cards[-2], result, false, [] {});
    const auto& place = layer.node().children().front();
    EXPECT_EQ(place->children().front()->children().size(), pictures) << result.type;
  }
}

// Many hits at once: each number stands beside the others; pictures above them and each other, and within the screen.
TEST_F(Casts, SignsOfOneCardDontCoverEachOther) {
  for (int slot : {-2, -5}) {
    CastLayer layer(*this);
    const Point at = layer.at(*cards[slot]);
    for (auto& result : {HurtResult{1, {50}, {}}, {2, {4}, {}}, {8, {}, {}}, {1, {50}, {}}})
      hurt::show(layer, *cards[slot], result, true, [] {});
    // Positions relative to the card, in the order the results were shown: 0 and 3 are the
    // numbers, 1 and 2 the pictures. The size is asserted before any of them is used as an index.
    std::vector<Point> from;
    for (auto& sign : layer.node().children()) from.push_back(sign->position() - at);
    ASSERT_EQ(from.size(), 4u);
    for (size_t number : {0, 3})
      for (float off : {from[number].x, from[number].y}) EXPECT_TRUE(std::abs(off) >= 1 && std::abs(off) <= 20) << off;
    // The earlier picture has to be at least 60 above the later one, and 110 must fit between it
    // and the upper edge. For slot -5 that works only if the lower picture moves beneath the
    // card's own point.
    EXPECT_GE(from[1].y, from[2].y + 60);
    EXPECT_LE(at.y + from[1].y + 110, layer.size().height);
    EXPECT_EQ(from[2].y < 0, slot == -5) << "makes room below the upper edge";
  }
}

// How long a thrown effect is held follows from its pictures; those that repeat are held a second less.
TEST_F(Casts, HowLongEffectsLast) {
  struct Case {
    int id;
    double time, pass;
    size_t films;
  };
  // `pass` is the length of one run and `time` how long the effect is held. Effect 1 repeats, so
  // its time is 0.2 - 1 = -0.8, and a negative time is a valid result. An unknown id gives -1 with
  // no pictures and doesn't fail.
  for (auto& c : {Case{1, 0.2 - 1, 0.2, 1},
                  {2, 0.2, 0.2, 1},
                  {3, 0.7, 0.7, 0},
                  {4, 0, 0, 0},
                  {99, -1, 0, 0},
                  {50010028, 0.2, 0.2, 4},
                  {50010033, 0.4, 0.4, 1}}) {
    const auto look = EffectLook::of(c.id);
    EXPECT_NEAR(look.time, c.time, 1e-6) << c.id;
    EXPECT_NEAR(look.pass, c.pass, 1e-6) << c.id;
    EXPECT_EQ(look.films.size(), c.films) << c.id;
  }
}

// Some effects are thrown in a way of their own; as a light on somebody they are like any other.
TEST_F(Casts, ALightPlaysOnceAroundItsMiddle) {
  for (int id : {2, 10010004, 50010028, 50010033}) {
    CastLayer layer(*this);
    ends = 0;
    const auto light = layer.light(id, *cards[2], CastLayer::upright, [this] { ++ends; });
    ASSERT_TRUE(light) << id;
    EXPECT_EQ(light->anchor(), anchor::centre) << id;
    // 0.2 seconds for all four, although 50010033 lasts 0.4 when thrown and 50010028 then uses
    // four films.
    EXPECT_NEAR(wait(1), 0.2, 0.03) << id;
    layer.close();
  }
}

// A shot at two enemies: movement, flight, hits by distance, results one after the other, the record's numbers.
TEST_F(Casts, AWholeCast) {
  // The far enemy is listed first, yet the notes below begin with -2, because the hits follow the
  // distance and not the order of the record. Only the two results of -5 keep their own order.
  play(args(skill("5_0", "skill_attacker_bomb=1 skill_attacker_bomb_moveact=1 skill_beattacker_effect=2"),
            {{-5, {{1, {50}, {}}, {2, {4}, {}}}}, {-2, {{7, {80}, {}}}}}));
  // The attacker is raised above the other cards while it acts and has to be back at 0 afterwards.
  EXPECT_EQ(cards[2]->node().z(), 1);
  EXPECT_NEAR(wait(), 0.3 + 0.26 + 0.7 + 0.6, 0.06);
  EXPECT_THAT(notes,
              ElementsAre("2 plays 3", "-2 plays 2", "-2 loses 80", "-5 plays 2", "-5 loses 50", "-5 gets 20010002"));
  EXPECT_EQ(cards[2]->state, (CardState{5, 900, 1000}));
  // The states are those given for the end of the cast. They aren't worked out from the 50 and 80
  // that were shown as losses.
  EXPECT_EQ(cards[-5]->state, (CardState{2, 105, 1000}));
  EXPECT_EQ(cards[-2]->state, (CardState{2, 102, 1000}));
  EXPECT_EQ(cards[2]->node().z(), 0);
  EXPECT_EQ(shakes, 2);
  // Two more seconds, in which a forgotten timer could report a second end or leave a picture
  // behind.
  wait(2);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(topLayer.children().empty());
}

// Enemies are marked before they are hunted. The mark goes, unless they had it before or the record leaves them with it.
TEST_F(Casts, AMarkGoesWithTheAttack) {
  // Each target is a case of its own: -1 gets the mark and loses it again, -3 carries it already
  // and must keep it, and -2 is left with it by its own result.
  cards[-3]->addBuff(20010004);
  play(args(skill("10200009_1", "special=\"mark\" skill_beattacker_buff=20010004"),
            {{-1, kHit}, {-2, {{2, {2}, {}}}}, {-3, kHit}}));
  wait();
  EXPECT_THAT(notes, testing::Not(testing::Contains("-3 sheds 20010004")));
  EXPECT_THAT(notes, IsSupersetOf({"-1 gets 20010004", "-1 sheds 20010004", "-2 gets 20010004"}));
  EXPECT_THAT(notes, testing::Not(testing::Contains("-2 sheds 20010004")));
}

// Strikes come in turn until one is missing; the numbers of the duel itself come last, and it dies only once.
TEST_F(Casts, ADuel) {
  // Three strikes against two answers. They alternate 11, 21, 12, 22, 13, and the duel stops there
  // because a third answer is missing. The five strikes must take longer than 5 times 0.7 seconds.
  auto duel = args(skill("10200044_1", "special=\"duel\""), {{-1, {{25, {11, 12, 13}, {21, 22}}}}});
  duel.targetAfter[0].hp = 0;
  play(std::move(duel));
  EXPECT_TRUE(hurried);
  EXPECT_GT(wait(), 5 * 0.7);
  // Keeps only the losses, so the order of strikes can be compared without the actions and effects
  // between them.
  std::erase_if(notes, [](auto& note) { return note.find("loses") == note.npos; });
  EXPECT_THAT(notes, ElementsAre("-1 loses 11", "2 loses 21", "-1 loses 12", "2 loses 22", "-1 loses 13"));
  EXPECT_FALSE(hurried);
  EXPECT_EQ(cards[-1]->deaths, 1);
  EXPECT_EQ(cards[2]->state, (CardState{5, 900, 1000}));
  EXPECT_EQ(cardLayer.children().size(), 12u) << "the darkness is gone";
}

// The driver may learn of the end before run() returns; the next cast then begins inside it.
TEST_F(Casts, NothingToWaitFor) {
  auto none = args(skill("10200005_0"), {{1, {}}});
  none.show = false;
  play(none);
  // Checked without a wait(), so the end has to come from within play(). The count isn't reset,
  // which is why the second cast brings it to 2.
  EXPECT_EQ(ends, 1);
  play(args(skill("10200005_0"), {{-1, {{3, {4}, {}}, {1, {50}, {}}}}}));
  EXPECT_EQ(ends, 2);
  EXPECT_THAT(notes, ElementsAre("-1 sheds 20010002"));
  EXPECT_EQ(cards[-1]->state.hp, 101);
}

// The same card again while it is still on its way home: it comes back to its own place, not to where it was met.
TEST_F(Casts, TheWayHome) {
  const Row row = skill("5_0", "skill_attacker_action=9");
  cast = createSkill(*this, args(row, {{-1, {{1, {5}, {}}}}}));
  cast->run([] {});
  // 0.52 seconds, at which point the card has to be away from its place. The assertion after it
  // makes sure that the test really meets this moment.
  for (int i = 0; i < 26; ++i) director.step(0.02);
  ASSERT_NE(cards[2]->node().position(), slots::positionOf(2));
  // The first cast is destroyed before the second begins, while the card is still under way. The
  // second must take the home position from the slot; the card's current position would be wrong
  // and would stay so.
  auto first = std::move(cast);
  first.reset();
  play(args(row, {{-1, kHit}}));
  wait();
  for (int i = 0; i < 40; ++i) director.step(0.05);
  EXPECT_EQ(cards[2]->node().position(), slots::positionOf(2));
}

// A fight that is left at any moment of a cast: no word, no timer, no picture stays.
TEST_F(Casts, LeavingInTheMiddle) {
  director.step(0.1);
  // The baseline for every case below. Each round has to come back to exactly these counts.
  const auto before = director.counts();
  struct Case {
    const char *id, *more;
    std::vector<HurtResult> results;
  };
  for (auto& c : {Case{"5_0", "skill_attacker_action=11 skill_attacker_effect=2", kHit},
                  {"5_0", "skill_attacker_action=7", kHit},
                  {"5_1", "skill_attacker_bomb=1 skill_attacker_bomb_moveact=7", kHit},
                  {"5_0", "skill_attacker_bomb=3 skill_attacker_bomb_moveact=5", kHit},
                  {"10200009_1", "special=\"mark\" skill_beattacker_buff=2", kHit},
                  {"10200044_1", "special=\"duel\"", {{25, {5, 6}, {5}}}}})
    for (int frames = 0; frames < 90; frames += 9) {
      play(args(skill(c.id, c.more), {{-3, c.results}}));
      for (int i = 0; i < frames && !ends; ++i) director.step(1 / 30.);
      // The cast ended by itself before it could be broken off. Longer waits would only repeat
      // that, so the next case follows, with the count of ends back at 0 for it.
      if (std::exchange(ends, 0)) break;
      cast->abort();
      cast.reset();
      EXPECT_TRUE(topLayer.children().empty());
      EXPECT_EQ(cards[2]->node().position(), slots::positionOf(2));
      EXPECT_TRUE(cards[2]->node().visible() && cards[2]->blood);
      // Movements of the cards themselves aren't the cast's to stop, but they would be included in
      // the counts.
      for (auto& [slot, card] : cards) card->node().stopAllActions();  // its own movements
      for (int i = 0; i < 14; ++i) director.step(0.25);                // until its sheets have left
      EXPECT_EQ(director.counts(), before) << c.id << " " << c.more << " after " << frames;
      // A cast that was aborted must not report its end later either, as the fight that waited for
      // it may be gone.
      EXPECT_EQ(ends, 0);
    }
}

// Whatever the record and the tables hold: each cast ends once, in time, with the record's numbers on every card.
TEST_F(Casts, EveryCastEnds) {
  std::mt19937 dice(7);
  // Picks one of the choices evenly, so a choice that is written more than once comes up more
  // often: true, true, true, false is false one time in four.
  auto any = [&](auto... choices) {
    const std::common_type_t<decltype(choices)...> all[] = {choices...};
    return all[dice() % sizeof...(choices)];
  };
  constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
  // No value, one, two of mixed sign, and both limits of int, which overflow if they are negated
  // or added up carelessly.
  const std::vector<int> values[] = {{}, {5}, {-5, 6}, {lowest}, {highest, 1}};
  for (int round = 0; round < 600; ++round) {
    const std::string id = any("5_0", "5_1", "10200044_1", "");
    const auto special = any("", "", "heal", "cleanse", "chain", "plane", "mark", "duel");
    const auto more = fmt::format(
        "skill_attacker_action={} skill_attacker_effect={} skill_attacker_bomb={} skill_attacker_bomb_moveact={} "
        "skill_beattacker_effect={} skill_beattacker_buff={} special=\"{}\"",
        any(1, 3, 6, 7, 9, 10, 11, 13, 14, 16, -5, 99), any(-1, 1, 2, 3, 4, 99), any(-1, 1, 2, 3, 4, 99), dice() % 30,
        any(-1, 1, 2, 3, 4, 99), any(-1, 2, 99), special);
    CastArgs args{.row = skill(id, more), .show = any(true, true, true, false), .after = {1, 500, 600}};
    if (any(true, true, true, false)) args.attacker = cards[any(2, -2, 6)].get();
    // Describes the random case in words, since a failed assertion would otherwise give no hint of
    // what was played.
    std::string what = fmt::format("{} {} by {}:", id, more, args.attacker ? args.attacker->slot() : 0);
    for (int targets = int(dice() % 8); targets > 0; --targets) {
      // Slots may repeat, may be on the attacker's own side and may be the attacker itself.
      args.targets.push_back(cards[any(1, 2, 3, 6, -1, -2, -4, -6)].get());
      std::vector<HurtResult> results;
      for (int n = int(dice() % 5); n > 0; --n)
        results.push_back(
            {any(1, 1, 2, 3, 4, 7, 8, 9, 12, 18, 19, 25, 0, -3, 77), values[dice() % std::size(values)], {3}});
      what += fmt::format(" {}({})", args.targets.back()->slot(), results.size());
      args.hurts.push_back(std::move(results));
      // `targets` counts down, so each entry gets hit points of its own: three targets have 703,
      // 702 and 701. That shows which entry a card ended with when it was listed twice.
      args.targetAfter.push_back({2, 700 + targets, 800});
    }
    // In one case of four the last list of results is missing, so there are fewer hurts than
    // targets. The cast must still end and give that target its final state.
    if (any(false, false, false, true) && !args.hurts.empty()) args.hurts.pop_back();
    // Kept for the comparison, as play() is given the original by move.
    auto wanted = args;
    ends = 0;
    play(std::move(args));
    // A negative result means that the cast did not end within 25 seconds. The half second after
    // it would reveal a second end or a picture that stays.
    ASSERT_GE(wait(25), 0) << what;
    for (int i = 0; i < 5; ++i) director.step(0.1);
    ASSERT_EQ(ends, 1) << what;
    ASSERT_TRUE(topLayer.children().empty()) << what;
    for (size_t i = 0; i < wanted.targets.size(); ++i) {
      const auto* card = static_cast<NotedCard*>(wanted.targets[i]);
      // Only the last entry of a card that was hit several times is its final state. The attacker
      // is left out because its state comes from `after` and not from the targets.
      const auto later = std::find(wanted.targets.begin() + long(i) + 1, wanted.targets.end(), card);
      if (later != wanted.targets.end() || card == wanted.attacker) continue;
      ASSERT_EQ(card->state, wanted.targetAfter[i]) << what;
    }
    cast.reset();
    rows.clear();
    notes.clear();
  }
}

}  // namespace
