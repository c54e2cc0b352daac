// The moving layer: who strikes whom, what a hit does, what other clients may tell, and what is counted.
#include "../features/fixture.h"
#include "combat.h"
#include "fight_score.h"
#include "fight_sync.h"
#include "sprite.h"
#include "town.h"
#include "weather.h"

using namespace legacy;
using testing::ElementsAre;

namespace {

struct Even : Random {  // no luck, good or bad
  // The whole-number midpoint, so a roll from 1 to 2 gives 1. With luck fixed like this, the
  // damage expected below can be exact.
  int between(int low, int high) override { return (low + high) / 2; }
  double fraction() override { return 0.5; }
};

// A fighter that writes its callbacks down as text instead of playing them. At 1000 HP, one plain
// hit of 100 leaves 900, and no test kills by accident.
struct Noted : Fighter {
  std::vector<std::string> did;
  Noted(SpriteType type, std::string name, double x, double y = 100) {
    spriteType = type;
    uid = std::move(name);
    location = {x, y};
    HP = maxHP = 1000;
  }
  bool moveTo(Point p) override {
    // The location stays as it was, so a test sees that a move was asked for and not where it led.
    did.push_back(fmt::format("to {:.0f} {:.0f}", p.x, p.y));
    return moving = true;
  }
  void onHit() override { did.push_back("hit"); }
  void fire(const std::string& sign, int) override { did.push_back("fires " + sign); }
  void castSkill(const std::string& entry) override { did.push_back("casts " + entry); }
};

struct Link : SyncLink {
  int64_t now = 1000;
  std::vector<HurtInfo> hits;
  std::vector<SpriteMove> moves;
  std::vector<std::string> said;
  int64_t serverTime() const override { return now; }
  // Replaces the previous batch, while moves and said keep growing. The size of hits is therefore
  // the number of targets in the latest report.
  void send(const std::vector<HurtInfo>& all) override { hits = all; }
  void send(const SkillMessage& skill) override { said.push_back("skill " + skill.skillId); }
  void reqSpriteMove(const SpriteMove& move) override { moves.push_back(move); }
  void reqBattleGoOn(const std::string& uid, BattleGoOn type) override {
    said.push_back(fmt::format("{} {}", uid, int(type)));
  }
};

struct Moving : RoomTest {
  // All four stand at depth 100 and differ only in x. From me at 0, the crab at 60 and the whale
  // at 80 are near enough to strike, and the mate at 300 is well away from them.
  Noted me{kSprite_character, "me", 0}, mate{kSprite_character, "mate", 300}, crab{kSprite_monster, "crab", 60},
      whale{kSprite_monster, "whale", 80};
  // Declared after the fighters and before the handlers, because it keeps bare pointers to the
  // former and the latter are built from it.
  FightWorld world;
  Link link;
  AttackHandler attacks{world};
  HitSyncHandler hits{world, link};
  ComboText combo{gameUI().container()};
  DamageHandler damage{world, attacks, hits, &combo};
  Moving() {
    setRandomSource(std::make_shared<Even>());
    world.sprites = {&me, &mate, &crab, &whale};
    world.player = &me;
    me.isPlayer = true;
    me.fightInfo.physical_attack = 100;
    attacks.init(me);
    // The sync handler notices a kill but keeps no tally. This link passes it on to the damage
    // handler, whose count the tests read.
    hits.monsterKilled = [this] { damage.addMonsterKilledCount(); };
  }
  // The random source is shared by the whole program, so it is put back here or later tests would
  // inherit the fixed rolls.
  ~Moving() override { setRandomSource(nullptr); }
};

TEST_F(Moving, DamageFollowsTheNumbers) {
  // The rows build on one another. A defence of 4000 halves 1000 to 500. A sunder defence of 500
  // against an attack of 100 still lets 1 through, not 0 or less. A sunder attack of 7 is added
  // whole, giving 107. A crit rate of 10000 turns 100 into 250, and a deduct_crit of the same size
  // cancels it.
  const struct {
    FightInfo from, to;
    const char* skill;
    int damage;
  } cases[] = {{{.physical_attack = 1000}, {}, "common", 1000},
               {{.physical_attack = 1000}, {.physical_defense = 4000}, "common", 500},
               {{.physical_attack = 1000, .skill_attack = 300},
                {.physical_defense = 4000},
                "U",
                600},  // twice as strong at level 5
               {{.physical_attack = 100}, {.sunder_armor_defense = 500}, "common", 1},
               {{.physical_attack = 100, .sunder_armor_attack = 7}, {}, "common", 107},
               {{.physical_attack = 100, .crit = 10000, .crit_value = 50}, {}, "common", 250},
               {{.physical_attack = 100, .crit = 10000, .crit_value = 50}, {.deduct_crit = 10000}, "common", 100}};
  world.skills["U"] = {.attackValue = 1000, .addAttackValue = 200};
  // The numbers are written into the fixture's own fighters, so the last row is still in force
  // after the loop and the checks below rest on it.
  for (auto& c : cases) {
    me.fightInfo = c.from;
    crab.fightInfo = c.to;
    EXPECT_EQ(calculateDamage(me, crab, c.skill, 5, world).value, c.damage) << c.skill << c.from.crit;
  }
  // Both factors multiply the player's damage: 100 × 3 × 0.5 = 150. The mate has no attack set and
  // falls to the minimum of 1.
  world.myDamageFactor = 3;
  world.damageFactor = 0.5;
  EXPECT_EQ(calculateDamage(me, crab, "common", 5, world).value, 150);
  EXPECT_EQ(calculateDamage(mate, crab, "common", 5, world).value, 1);  // of nothing
}

TEST_F(Moving, AnAttackReachesWhoStandsNear) {
  // Each target loses 2 × 100, hence 800. The combo text runs one behind its additions, so "1"
  // stands for two additions and not for the four blows struck.
  EXPECT_EQ(damage.someoneAttack({.attacker = &me, .hits = 2}), 2);
  EXPECT_EQ(crab.HP, 800);
  EXPECT_EQ(me.MP, 4);  // two targets, two hits
  EXPECT_EQ(combo.shown(), "1");
  // The attacker is at depth 100, so 180 is exactly 80 off and misses, while 179 further down is
  // 79 off and hits. The whale has to be protected, or it would be struck in both attacks and
  // spoil the counts.
  crab.location.y = 180;
  whale.isInProtection = true;  // 80 away in depth is out of reach
  EXPECT_EQ(damage.someoneAttack({.attacker = &me}), 0);
  EXPECT_EQ(me.MP, 4);
  crab.location.y = 179;
  EXPECT_EQ(damage.someoneAttack({.attacker = &me}), 1);
  crab.fightInfo.physical_attack = 50;
  // The crab is to the right of the player and must face left to reach him. Its two hits of 50
  // take 100, yet they count as one hurt and call onHit once.
  crab.direction = -1;
  EXPECT_EQ(damage.someoneAttack({.attacker = &crab, .hits = 2}), 1);
  EXPECT_EQ(me.HP, 900);
  EXPECT_EQ(damage.playerHurtCount(), 1);
  EXPECT_THAT(me.did, ElementsAre("hit"));
}

// Damage and reaction are separate: the victim loses 100 HP in every case here, and what varies is
// whether the blow also changes its stance.
TEST_F(Moving, SomeAreHurtWithoutReacting) {
  const Attack push{.attacker = &me, .type = HIT_TYPE_CHANGE_SPEED_X, .stance = kStance_hurt, .data = {.speed0 = 9}};
  // Builds a fresh monster per case, lets the caller alter it, strikes it once and tells whether
  // its stance changed. The stance is noted after the alteration, so the alteration itself can't
  // pass for a reaction.
  const auto reacts = [&](const std::function<void(Noted&)>& make) {
    Noted one(kSprite_monster, "one", 60);
    make(one);
    const int before = one.stance;
    world.sprites = {&me, &one};
    EXPECT_EQ(damage.someoneAttack(push), 1);
    EXPECT_EQ(one.HP, 900);
    return one.stance != before;
  };
  EXPECT_TRUE(reacts([](Noted&) {}));
  // A default-built combo gives no cover. It takes one that names a skill, as in the next case, to
  // hold the stance.
  EXPECT_TRUE(reacts([](Noted& one) { one.combo = Fighter::Combo{}; }));
  EXPECT_FALSE(reacts([](Noted& one) { one.combo = Fighter::Combo{.skillId = "3"}; }));
  EXPECT_FALSE(reacts([](Noted& one) { one.isWorldBoss = true; }));
  EXPECT_FALSE(reacts([](Noted& one) { one.batiFlag = true; }));
  EXPECT_FALSE(reacts([](Noted& one) { one.isMovable = false; }));
  EXPECT_FALSE(reacts([](Noted& one) { one.transform = HIT_TYPE_GRAVITY; }));
  // The answer depends on the skill the player is busy with: during "U" he can't be struck, during
  // "J1" he can.
  me.currentSkill = "U";
  EXPECT_FALSE(attacks.canBeAttack());
  me.currentSkill = "J1";
  EXPECT_TRUE(attacks.canBeAttack());
}

TEST_F(Moving, EachClientReckonsItsOwn) {
  Noted pet(kSprite_partner, "pet", 0), theirs(kSprite_partner, "theirs", 0);
  pet.isMine = true;
  theirs.ownerUid = "mate";
  world.sprites.insert(world.sprites.end(), {&pet, &theirs});
  // Outside PK, a monster's blow is reckoned by the client that owns the victim, pets included,
  // and a blow on a monster by the attacker's client. In PK the attacker's side reckons. The last
  // column looks at the target alone, which is why the mate may report on the crab even in the row
  // where we strike it.
  const struct {
    bool pk;
    Fighter *from, *to;
    bool ours, matesReport;
  } cases[] = {{false, &crab, &me, true, false},  {false, &crab, &mate, false, true},
               {false, &crab, &pet, true, false}, {false, &crab, &theirs, false, true},
               {false, &me, &crab, true, true},   {false, &mate, &crab, false, true},
               {true, &me, &mate, true, false},   {true, &mate, &me, false, true},
               {true, &pet, &mate, true, false},  {true, &theirs, &me, false, true}};
  EXPECT_TRUE(hits.shouldSyncHurtBetween(mate, crab));  // alone we reckon all
  EXPECT_FALSE(hits.mayReport("mate", crab));
  world.needSync = true;
  for (auto& c : cases) {
    world.isPK = c.pk;
    EXPECT_EQ(hits.shouldSyncHurtBetween(*c.from, *c.to), c.ours) << c.from->uid << " " << c.to->uid;
    EXPECT_EQ(hits.mayReport("mate", *c.to), c.matesReport) << c.to->uid;
  }
  // No sprite of that name is in the world, so the report is refused even for a monster.
  EXPECT_FALSE(hits.mayReport("stranger", crab));
}

TEST_F(Moving, AHitIsToldAndAppliedElsewhere) {
  world.needSync = true;
  // Fractions are chosen to show the rounding in the report: the place is cut down to 60 and 100,
  // while the speed of 10.2 goes up to 11. The delay of 0.08 seconds travels as 80 milliseconds.
  crab.location = {60.7, 100.2};
  const Attack up{.attacker = &me,
                  .type = HIT_TYPE_GRAVITY,
                  .stance = kStance_down01,
                  .delay = 0.08,
                  .data = {.speedX = 10.2, .speedZ = 20}};
  damage.someoneAttack(up);
  ASSERT_EQ(link.hits.size(), 2u);  // one report for the whole attack
  const HurtInfo told = link.hits[0];
  EXPECT_EQ(told, (HurtInfo{.sysTime = 1000,
                            .spriteId = "crab",
                            .hurt = 100,
                            .stance = kStance_down01,
                            .sx = 60,
                            .sy = 100,
                            .hitDir = 1,
                            .hitDelay = 80,
                            .hitType = HIT_TYPE_GRAVITY,
                            .param1 = 11,
                            .param2 = 20}));
  crab.stance = kStance_idle;
  crab.HP = 150;
  // The crab's state is now newer than the report stamped 1000. The stance is left alone, but the
  // damage must still count or the clients' HP would drift apart: 150 - 100 = 50.
  crab.syncTime = 2000;
  hits.onReceiveHitInfoList({told}, "mate");  // late: only hurt
  EXPECT_EQ(crab.stance, kStance_idle);
  EXPECT_EQ(crab.HP, 50);
  // With the stamp cleared the report is no longer late. A stranger's copy changes nothing, and
  // the mate's takes the last 50 HP and sets the stance too.
  crab.syncTime = 0;
  hits.onReceiveHitInfoList({told}, "stranger");
  EXPECT_EQ(crab.HP, 50);
  hits.onReceiveHitInfoList({told}, "mate");
  EXPECT_EQ(crab.stance, kStance_down01);
  EXPECT_TRUE(crab.isDead);
  EXPECT_EQ(damage.monsterKilledCount(), 0);  // it was the mate's
}

// In a team fight, a blow that should kill leaves the monster standing until a known fighter
// reports its death, so the members agree on when it fell.
TEST_F(Moving, ATeamsMonsterWaitsForItsDeath) {
  world.needSync = world.isTeam = true;
  whale.isInProtection = true;
  crab.HP = 10;
  damage.someoneAttack({.attacker = &me});
  EXPECT_FALSE(crab.isDead);
  hits.onReceiveSpriteDie("crab", {}, "stranger");
  EXPECT_FALSE(crab.isDead);
  hits.onReceiveSpriteDie("crab", {}, "mate");
  EXPECT_TRUE(crab.isDead);
}

TEST_F(Moving, MovesAreToldAndFollowed) {
  PlayerSyncSender sender(me, link, world);
  sender.onStartMoving({1, 0});
  EXPECT_TRUE(link.moves.empty());  // a fight of one's own
  world.needSync = true;
  sender.onStartMoving({1, 0});
  ASSERT_EQ(link.moves.size(), 1u);
  SpriteMove start{.x = 50, .y = 60, .dx = 3, .dy = 4, .action = ACTION_MOVE_START, .time = 5};
  // The start message is stamped 5 and therefore stale. The player's handler drops it whole, while
  // the monster's still takes the place, x = 50, but doesn't set it walking.
  mate.syncTime = crab.syncTime = 9;  // both have moved on since
  receivePlayerAction(mate, start, world);
  receiveMonsterAction(crab, start);
  EXPECT_EQ(mate.location.x, 300);
  EXPECT_EQ(crab.location.x, 50);
  EXPECT_FALSE(crab.moving);
  start.time = 10;
  receivePlayerAction(mate, start, world);
  // The direction is brought to length one: (3, 4) has length 5, so y becomes 4 / 5 = 0.8.
  EXPECT_FLOAT_EQ(mate.moveDirection.y, 0.8f);
  receiveMonsterAction(crab, {.x = 1, .action = ACTION_BATI_STATE});
  EXPECT_TRUE(crab.batiFlag);
}

TEST_F(Moving, SkillsAreCastElsewhere) {
  whale.isWorldBoss = true;
  whale.linkedResId = "9";
  // For a world boss the entry with the "world" prefix is preferred. Skill 1 becomes world1, skill
  // 2 has no such entry and stays 2, and skill 3 has no entry at all and is not cast.
  SkillSyncHandler skills(world, link, Json::parse(R"({"9":{"1":{},"world1":{},"2":{}}})").value());
  const auto cast = [&](const char* who, const char* skill, SyncAction act) {
    skills.onReceiveSkillMsg({.skillId = skill, .spriteId = who, .sx = 7, .act = act, .mx = -1, .sysTime = 5});
  };
  cast("whale", "1", ACTION_MOB_SKILL);
  cast("whale", "2", ACTION_MOB_SKILL);
  cast("whale", "3", ACTION_MOB_SKILL);
  EXPECT_THAT(whale.did, ElementsAre("casts world1", "casts 2"));
  // Of these three only the first fires: the second names no sprite in the world, and the third
  // carries a skill but its action is a jump. The mate's direction comes from mx.
  cast("mate", "U", ACTION_SKILL);
  cast("nobody", "U", ACTION_SKILL);
  cast("mate", "U", ACTION_JUMP);
  EXPECT_THAT(mate.did, ElementsAre("fires U"));
  EXPECT_EQ(mate.direction, -1);
  skills.reqFireSkill(me, 1, "I");
  EXPECT_THAT(link.said, ElementsAre("skill I"));
}

TEST_F(Moving, TheServersTimeRunsOn) {
  SyncLink told;
  pass(2);
  const int64_t before = told.serverTime();
  // The leading billion is dropped, leaving before + 500. One second of play then adds 1000, which
  // gives before + 1500.
  told.setServerTime(1'000'000'000 + before + 500);
  pass(1);
  EXPECT_EQ(told.serverTime(), before + 1500);
}

TEST_F(Moving, WhoIsRemovedOrHiddenTakesNoPart) {
  struct Seen : Noted {
    using Noted::Noted;
    bool visible = true;
    // Noted down because hiding must reach the guest, another player's character, and pass over
    // the shark, a monster.
    void setVisible(bool on) override { visible = on; }
  } guest{kSprite_character, "guest", 0}, shark{kSprite_monster, "shark", 0};
  world.sprites = {&me, &guest, &shark};
  world.setIsHideOtherPlayers(true);
  EXPECT_FALSE(guest.visible);
  EXPECT_TRUE(shark.visible);
  // Removal waits one second. Until then the guest can still be found and dies with the others,
  // and at 1.1 seconds he is gone.
  world.removeCard("guest", 1);
  world.makeCardsDie();
  EXPECT_TRUE(me.isDead && guest.isDead && shark.isDead);
  EXPECT_TRUE(world.spriteWithId("guest"));
  pass(1.1);
  EXPECT_FALSE(world.spriteWithId("guest"));
}

TEST_F(Moving, ATeamBeginsTogether) {
  struct Team : TeamFight {
    int ready = 0, sections = 0;
    bool master = false;
    bool isMaster() const override { return master; }
    void onMemberReady() override { ++ready; }
    void gotoNextSection() override { ++sections; }
  } team;
  BattleSyncHandler sync(world, link, team, "me");
  // The mate is ready first, but the team isn't told until our own side is ready as well, so the
  // order of arrival doesn't matter.
  sync.onReceiveBattleMsg(TYPE_BATTLE_READY, "mate");
  EXPECT_EQ(team.ready, 0);
  sync.checkTeamMemberReady();
  EXPECT_EQ(team.ready, 1);
  world.isTeam = true;
  // Without being master the request moves nothing here, and the same call by the master goes on
  // to the next section. Three calls of ours lead to just two messages.
  sync.reqGoToNextSection();
  EXPECT_EQ(team.sections, 0);
  team.master = true;
  sync.reqGoToNextSection();
  EXPECT_EQ(team.sections, 1);
  EXPECT_THAT(link.said, ElementsAre("me 1", "me 2"));
}

TEST_F(Moving, ACombosHitsFollowWithinTwoSeconds) {
  // The first hit shows nothing, since a combo begins with the second. The text is therefore one
  // less than the number of hits in the run.
  combo.add();
  EXPECT_EQ(combo.shown(), "");
  combo.add();
  EXPECT_EQ(combo.shown(), "1");
  pass(1.5);
  combo.add();
  EXPECT_EQ(combo.shown(), "2");
  // The gap is longer than two seconds, so the run ends and the next hit starts afresh with no
  // text. The total of 2 outlives the reset.
  pass(3.3);
  EXPECT_EQ(combo.shown(), "");
  combo.add();
  EXPECT_EQ(combo.shown(), "");
  EXPECT_EQ(combo.totalCount(), 2);
}

TEST(Grades, FollowTheCounts) {
  // The awards are listed best first, and the letter follows from the first row whose min_score is
  // reached: 32000 misses 33000 but passes 25000, hence B. The bound itself counts, as 15000 still
  // earns C.
  const Json awards =
      Json::parse(R"([{"min_score":33000,"max_score":38000},{"min_score":25000},{"min_score":15000}])").value();
  const struct {
    FightCounts fight;
    int total;
    char level;
  } cases[] = {{{.hurts = 30, .kills = 20, .combo = 151, .seconds = 120}, 32000, 'B'},
               {{.hurts = 0, .kills = 30, .combo = 251, .seconds = 60}, 38000, 'A'},
               {{.hurts = 51, .kills = 0, .combo = 0, .seconds = 181}, 15000, 'C'}};
  for (auto& c : cases) {
    const auto score = calculate(c.fight, awards);
    EXPECT_EQ(score.total, c.total);
    EXPECT_EQ(score.level, c.level);
  }
  const struct {
    double share;
    int hp;
  } sea[] = {{1, 10000}, {2. / 3, 6000}, {1. / 3, 6000}, {0.3, 3000}};
  // Both ends of the middle band belong to it: two thirds and one third of the HP each give 6000,
  // and 0.3 falls to 3000.
  for (auto& c : sea) EXPECT_EQ(calculateSea({.hpShare = c.share}).hp, c.hp) << c.share;
}

TEST(Plots, AreReadLineByLine) {
  struct Box : PlotBox {
    // A reference to a list outside the box, so the lines read remain after the handler has let
    // the box go.
    std::vector<std::string>& read;
    explicit Box(std::vector<std::string>& read) : read(read) {}
    bool setData(const PlotLine& line) override {
      read.push_back(line.name + ": " + line.content);
      return true;
    }
    bool isCanGoNext() const override { return true; }
    bool getDuihuaFlag() const override { return false; }
  };
  std::vector<std::string> read;
  int done = 0;
  PlotHandler plot([&] { return std::make_unique<Box>(read); });
  // Lines with time_id 0 are told before the fight and those with 1 after it. The mark [%role%] is
  // replaced by the name passed to init.
  plot.init(Json::parse(
                R"([{"time_id":0,"speak_name":"[%role%]","content":"谁？"},
    {"time_id":1,"speak_name":"海怪","content":"我。"}])")
                .value(),
            "船长");
  EXPECT_TRUE(plot.getStartFlag());
  // The callback waits until the reader asks for more and no line is left. Here that is the first
  // showNextPlot, as the opening has one line.
  plot.showStartPlot([&] { done = 1; });
  EXPECT_EQ(done, 0);
  plot.showNextPlot();
  EXPECT_EQ(done, 1);
  plot.showEndPlot([&] { done = 2; });
  plot.showNextPlot();
  EXPECT_EQ(done, 2);
  EXPECT_THAT(read, ElementsAre("船长: 谁？", "海怪: 我。"));
}

TEST_F(Moving, TheStoryBoxShowsTheRestAtATouch) {
  int taps = 0;
  const auto box = openPlotBox([&] { ++taps; });
  EXPECT_TRUE(box->setData({.type = 2, .resId = "10000003", .name = "老盐", .content = "起风了，收帆！"}));
  // After a tenth of a second the name is there in full, while the text is still being spelled
  // out.
  pass(0.1);
  EXPECT_TRUE(shown("老盐"));
  EXPECT_FALSE(shown("起风了，收帆！"));
  EXPECT_TRUE(box->getDuihuaFlag());
  // A call during the spelling only completes the current line. It returns false, and the new line
  // isn't taken, so the caller has to offer it again.
  EXPECT_FALSE(box->setData({.content = "下一句"}));
  EXPECT_TRUE(shown("起风了，收帆！"));
  EXPECT_FALSE(box->getDuihuaFlag());
  tap(Point{300, 500});
  EXPECT_EQ(taps, 1);
}

TEST_F(Moving, RainWaitsAndFollowsTheView) {
  Node& layer = gameUI().container().add<Node>();
  const WeatherMap map{.layerChara = layer, .particles = [](auto&) { return std::make_shared<Node>(); }};
  EXPECT_FALSE(WEBase::createByName("weather_hail", map));
  // The returned pointer is what keeps the weather going. Dropped here, it leaves the layer empty
  // even after three seconds.
  WEBase::createByName("weather_rain01", map);  // released at once: it never falls
  pass(3);
  EXPECT_TRUE(layer.children().empty());
  // Held this time, so drops appear after a while. With the view at 300 they fall between 300 and
  // 957, moving with the camera instead of staying at the layer's start.
  const auto rain = WEBase::createByName("weather_rain01", map);
  rain->onSetCameraPositionX(300);
  pass(2.5);
  EXPECT_GT(layer.children().size(), 10u);
  for (auto& drop : layer.children()) EXPECT_TRUE(drop->x() >= 300 && drop->x() <= 957) << drop->x();
  const auto snow = WEBase::createByName("weather_snow01", map);
  snow->onSetCameraPositionX(100);
  // The fixed rolls make the place exact: 320 beyond the view's 100. No time has passed since the
  // snow was made, so its first node is there at once.
  EXPECT_EQ(layer.children().back()->x(), 420);
}

}  // namespace
