// Walking through a town, skills that cool down, and those who fight by themselves.
#include "../features/fixture.h"
#include "../ui/http_service.h"
#include "fight_ai.h"
#include "old_login.h"
#include "sdk.h"
#include "town.h"

using namespace legacy;
using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

struct Walker : Fighter {
  std::vector<std::string> did;
  bool refuses = false;
  Walker(SpriteType type, std::string name, double x, double y = 200) {
    spriteType = type;
    uid = std::move(name);
    location = {x, y};
  }
  bool moveTo(Point p) override {
    if (refuses) return false;
    did.push_back("goes");
    goal = p;
    return moving = true;
  }
  bool attack() override {
    did.push_back("strikes");
    return true;
  }
  bool setBatiFlag(bool on) override {
    did.push_back(on ? "armour on" : "armour off");
    return batiFlag = on;
  }
  void performCombo(bool) override { did.push_back("combo"); }
  void arrive() {
    location.x = goal.x;
    location.y = goal.y;
    moving = false;
    events.dispatch("moveEnd");
    events.dispatch("arrived");
  }
  Point goal;
};

struct Town : OldTables {
  const Json all = Json::parse(R"({
    "town": {"7": {"id": 7, "chapter": 4, "map_resid": "harbour", "anims": ["flag", "weather_rain01"]}},
    "clientSoundConfig": {"7": {"sound_name": "harbour"}},
    "npc": {"1003": {"resourse_name": "5", "name": "渔夫"}, "1004": {"resourse_name": "9", "portal": 1}},
    "seasoul": {"1": {"resId": 21}}
  })")
                       .value();
  const Json& table(std::string_view name) const override { return all[name]; }
};

struct Stage : TownStage {
  std::vector<std::string> did, sheets;
  void showPathMarker(bool on) override { did.push_back(on ? "marker" : "no marker"); }
  void openStagePortal() override { did.push_back("portal"); }
  void reqTalkList(const TownNPC& npc) override { did.push_back("talks to " + npc.name); }
  void showWorldMap(int town) override { did.push_back(fmt::format("map {}", town)); }
  void load(const std::vector<std::string>& all, std::function<void()> loaded) override {
    sheets = all;
    loaded();
  }
  void clearTown() override { did.push_back("cleared"); }
  void showUpdateNotice() override { did.push_back("update"); }
  void showActivityNotice() override { did.push_back("activities"); }
  void reqPrison() override { did.push_back("prison"); }
};

struct TownTest : RoomTest {
  struct Hand : Steered {
    bool canMove() const override { return true; }
    void setMoveDirection(Point) override {}
    void moveToward(Point) override {}
    void stopMoving() override {}
    void reqPlayerMove(Point) override {}
  } hand;
  const Town tables{};
  Stage stage;
  Walker me{kSprite_character, "me", 0, 0};
  FightWorld world;
  AttackHandler attacks{world};
  SceneTouchLayer touches;
  Input input{hand};
  TownHandler town{tables, stage};
  PlayerHandler player{world, attacks, touches, input, town, stage};

  void enter() {
    world.isBattle = false;
    town.initTownWithId(7);
    director.step(0.05);
    town.setHeroInfo(Json::object());
    town.setNPCInfoList(
        {Json::parse(R"({"tid":1003,"x":400,"y":0})").value(), Json::parse(R"({"tid":1004,"x":800,"y":0})").value()});
    player.initPlayer(me);
  }
};

TEST_F(TownTest, LoadsOnceAllIsTold) {
  town.clear();  // there is none yet
  EXPECT_TRUE(stage.did.empty());
  town.initTownWithId(7);
  town.setHeroInfo(Json::object());  // both may come before the first frame
  town.setNPCInfoList({Json::parse(R"({"tid":1003})").value()});
  EXPECT_FALSE(town.isLoaded());
  director.step(0.05);
  EXPECT_TRUE(town.isLoaded());
  EXPECT_THAT(stage.sheets, IsSupersetOf({"map/harbour/harbour", "map_anim/flag", "npc/body/5", "seasoul/21"}));
  EXPECT_FALSE(std::ranges::count(stage.sheets, "map_anim/weather_rain01"));
  town.clear();
  town.clear();
  EXPECT_THAT(stage.did, ElementsAre("cleared"));
  town.initTownWithId(8);
  director.step(0.05);
  EXPECT_TRUE(shown("错误的城镇地图ID:8"));
}

TEST_F(TownTest, HasItsMusicAndTheFirstOneTheNews) {
  role.set_level(30);
  dataCenter().setRoleBaseInfo(role);
  town.isUpdated = town.isFromJianyu = true;
  enter();
  EXPECT_EQ(pack.sound->music, "ui_sound/harbour.mp3");
  EXPECT_THAT(std::exchange(stage.did, {}), ElementsAre("update", "activities", "prison"));
  town.clear();
  EXPECT_EQ(pack.sound->music, "");
  enter();
  EXPECT_THAT(stage.did, ElementsAre("cleared"));
}

TEST_F(TownTest, TheServersSwitchBringsAnAdvert) {
  struct Phone : ChannelSdk {
    std::vector<std::string> did;
    std::optional<int> call(const std::string& bridge, const std::string& method, const std::vector<Value>&) override {
      did.push_back(bridge + " " + method);
      return {};
    }
  };
  const auto phone = std::make_shared<Phone>();
  const auto web = std::make_shared<HttpService>();
  setChannelSdk(phone);
  setHttp(web);
  town.initOnlyOnce(gameUI().container(), touches, {.switches = "switches"});
  enter();
  EXPECT_TRUE(phone->did.empty());
  web->answer("switches", R"({"open_ad":1})");
  enter();
  EXPECT_THAT(phone->did, ElementsAre("AppController showAD"));
  director.touches.began({500, 10});  // the scene's touches are the town's now
  pass(0.8);
  EXPECT_EQ(me.goal.x, 500);
  setHttp(nullptr);
  setChannelSdk(nullptr);
}

TEST_F(TownTest, AFingerLeadsTheCaptain) {
  enter();
  EXPECT_TRUE(touches.began({15, 0}));  // he stands there
  EXPECT_TRUE(me.did.empty());
  touches.moved({500, 0});
  pass(0.5);
  EXPECT_TRUE(me.did.empty());  // not yet held
  pass(0.3);
  EXPECT_EQ(me.goal.x, 500);
  touches.ended({500, 0});
  me.did.clear();
  pass(1);
  EXPECT_TRUE(me.did.empty());
  player.clear();
  player.clear();
  EXPECT_FALSE(touches.began({500, 0}));
}

TEST_F(TownTest, HeGoesToPeopleAndTalks) {
  enter();
  player.moveToChapterNPC(1003);  // another chapter's: by way of the map
  EXPECT_THAT(std::exchange(stage.did, {}), ElementsAre("map 0"));
  TaskData tasks([] { return 1; });
  player.tasks = &tasks;
  player.moveToNPC(1003);
  me.arrive();
  EXPECT_EQ(tasks.npcInfo["name"].text(), "渔夫");
  player.moveToChapterPortal(4);
  me.arrive();
  EXPECT_THAT(stage.did, ElementsAre("marker", "no marker", "talks to 渔夫", "marker", "no marker", "portal"));
}

TEST_F(TownTest, AnotherServersFightTakesTheConnection) {
  connect();
  enter();
  client.screens.isLinkCaredFor = [] { return dataCenter().restartGameFlag; };
  Peer other;
  KuafuHandler way(town, "127.0.0.1", other.port);
  way.changeSocket();
  EXPECT_TRUE(sent<QuitGameRequestMessage>());
  EXPECT_TRUE(town.isLoaded());
  peer.hangUp();
  EXPECT_TRUE(until([&] {
    client.send(VersionRequestMessage());
    return other.next().has_value();
  }));
  EXPECT_FALSE(town.isLoaded());
  EXPECT_TRUE(told.empty());  // nobody was asked
}

TEST_F(TownTest, SkillsCoolDownAndMagicComesBack) {
  world.sprites = {&me};
  world.skills["U"] = {.cdTime = 2};
  SkillTickHandler skills(world);
  skills.init();
  skills.addPlayer("me");
  me.MP = 198;
  skills.markColding("me", "U");
  EXPECT_FALSE(skills.isColding("me", "I"));
  pass(1.9);
  EXPECT_TRUE(skills.isColding("me", "U"));
  pass(0.2);
  EXPECT_FALSE(skills.isColding("me", "U"));
  EXPECT_EQ(me.MP, 200);
}

TEST_F(TownTest, TheMasterDrivesTheMonsters) {
  Walker crab(kSprite_monster, "crab", 0), chest(kSprite_monster, "chest", 0);
  chest.monsterAI = kMonsterAIChest;
  world.sprites = {&me, &crab, &chest};
  world.aiStarted = true;
  player.initPlayer(me);
  player.setMasterId("me");
  EXPECT_TRUE(crab.ai);
  EXPECT_FALSE(chest.ai);
  EXPECT_EQ(crab.netType, SENDER);
  player.setMasterId("mate");
  EXPECT_FALSE(crab.ai);
  EXPECT_EQ(crab.netType, RECEIVER);
}

struct Chance : Random {
  double luck = 0.9;
  int between(int low, int high) override { return low + int(luck * (high - low)); }
  double fraction() override { return luck; }
};

struct AITest : RoomTest {
  std::shared_ptr<Chance> chance = std::make_shared<Chance>();
  Walker me{kSprite_character, "me", 300}, crab{kSprite_monster, "crab", 1000}, pet{kSprite_partner, "pet", 300};
  FightWorld world;
  SkillTickHandler skills{world};
  AITest() {
    setRandomSource(chance);
    world.sprites = {&me, &crab};
    world.player = &me;
  }
  ~AITest() override { setRandomSource(nullptr); }
};

TEST_F(AITest, ACommonMonsterComesStrikesAndLeaves) {
  runWithTarget<CommonMobAI>(world, crab);
  pass(1.2);  // it waits a second
  crab.did.clear();
  crab.events.dispatch("onHit");  // and then comes at once
  EXPECT_THAT(crab.did, ElementsAre("goes"));
  EXPECT_EQ(crab.goal.x, 300);
  crab.arrive();
  crab.did.clear();
  pass(0.2);
  EXPECT_THAT(std::exchange(crab.did, {}), ElementsAre("strikes"));
  pass(2);  // after another wait it goes away
  EXPECT_THAT(crab.did, ElementsAre("goes"));
  crab.ai.reset();
  crab.events.dispatch("onHit");
  EXPECT_THAT(crab.did, ElementsAre("goes"));
}

TEST_F(AITest, ItStrikesAfterFiveSecondsAnyway) {
  ACMoveToAttack attack(world, crab);
  attack.play();
  pass(4.8);
  EXPECT_FALSE(std::ranges::count(crab.did, "strikes"));
  pass(0.4);
  EXPECT_TRUE(std::ranges::count(crab.did, "strikes"));
  EXPECT_EQ(crab.direction, -1);
  pass(0.7);
  EXPECT_FALSE(attack.isPlaying());
  world.sprites = {&crab};
  int over = 0;
  const auto heard = attack.AIStepOver.connect([&] { ++over; });
  attack.play();  // nobody is there
  EXPECT_EQ(over, 1);
}

TEST_F(AITest, ABossWearsArmourForTwoSeconds) {
  chance->luck = 0;
  crab.isBoss = true;
  crab.bossBatiFrequence = 2;  // more than always
  runWithTarget<SmartMobAI>(world, crab);
  double on = 0;
  for (int i = 0; i < 160; ++i) {
    pass(0.05);
    on += crab.batiFlag && std::ranges::count(crab.did, "armour on") == 1 ? 0.05 : 0;
  }
  EXPECT_NEAR(on, 2, 0.11);
}

TEST_F(AITest, APartnerFollowsAndWaits) {
  world.sprites.push_back(&pet);
  pet.location.x = 600;
  auto& ai = runWithTarget<PartnerFollowAI>(world, pet, me);
  pass(0.2);
  EXPECT_EQ(pet.goal.x, 300);
  pet.location.x = 480;
  pet.did.clear();  // between 160 and 200 away it keeps doing what it does
  pass(0.3);
  EXPECT_TRUE(pet.did.empty());
  EXPECT_TRUE(pet.moving);
  pet.location.x = 400;
  pass(0.2);
  EXPECT_FALSE(pet.moving);
  const auto* idle = ai.crtAC();
  me.events.dispatch("startMoving");
  EXPECT_NE(ai.crtAC(), idle);
}

TEST_F(AITest, ACaptainFightsByHimselfAndDodgesBosses) {
  runWithTarget<PlayerPVPAI>(world, me, Fighters{&crab}, skills);
  pass(0.1);
  EXPECT_EQ(me.goal.x, 1000);
  crab.location.x = 550;  // 250 away is near enough
  me.did.clear();
  pass(0.1);
  EXPECT_TRUE(std::ranges::count(me.did, "combo"));

  runWithTarget<PlayerAutoAI>(world, me, Fighters{&crab}, skills);
  crab.isBoss = true;
  crab.combo = Fighter::Combo{};
  crab.location.y = 281;  // 81 from him: no threat
  me.did.clear();
  me.goal = {};
  pass(0.1);
  EXPECT_EQ(me.goal.y, 281);
  crab.location.y = 280;
  pass(0.1);
  EXPECT_EQ(me.goal.y, 40);
}

}  // namespace
