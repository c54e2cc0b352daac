// A town that the captain walks through: tap and hold to move, people to talk to, the portal to the stages. And how his
// skills cool down, in town and in fights of the moving layer.
#pragma once
#include "combat.h"
#include "local_notices.h"
#include "models.h"
#include "npc_tasks.h"
#include "scene_touch.h"
#include "store_managers.h"

namespace legacy {

struct TownNPC {
  std::string uid;
  int id = 0, resId = 0;
  std::string name;
  Point at;
  int taskState = 0;
  bool portal = false;
  Json info;  // his row in the table
};

struct MoveType {
  enum Start { touch = 1, automatic = 2 } s = touch;
  enum Target { none = 0, NPC = 10, map = 20 } t = none;
};

// What the town shows and asks. Its pictures, markers and screens aren't this layer's.
struct TownStage {
  virtual ~TownStage() = default;
  virtual Point positionFromScreen(Point p) const { return p; }
  virtual void showPathMarker(bool) {}
  virtual void showTouchMarker(Point) {}
  virtual void openStagePortal() {}
  virtual void reqTalkList(const TownNPC&) {}
  virtual void showWorldMap(int /*town*/) {}
  virtual bool hasPendingAttack() const { return false; }  // of the attack button
  virtual void showLoading(const std::string&) {}
  virtual void load(const std::vector<std::string>& /*sheets*/, std::function<void()> loaded) { loaded(); }
  virtual void showTownName(int /*chapter*/) {}
  virtual void addCharacter(const Json&, bool /*player*/) {}
  virtual void addNPC(const TownNPC&) {}
  virtual void clearTown() {}
  virtual void showUpdateNotice() {}
  virtual void showActivityNotice() {}
  virtual void reqPrison() {}
};

class TownHandler : Owner {
 public:
  TownHandler(const OldTables& tables, TownStage& stage) : tables_(tables), stage_(stage) {}
  void initOnlyOnce(Node& scene, SceneTouchLayer& touches, const PayAddresses& addresses);  // before the first town
  LocalNoticeManager notices;
  SwitchManager switches;
  // The server then tells of the hero and of the people, in any order; with them the town is loaded.
  void initTownWithId(int town, bool fromBattle = false);
  void setHeroInfo(const Json& hero);
  void setNPCInfoList(const std::vector<Json>& list);
  void addCharacterInfoList(const std::vector<Json>& list);  // other captains
  void clear();
  int town() const { return town_; }  // 0: none
  int townOfChapter(int chapter) const;
  bool isLoaded() const { return loaded_; }
  bool isFromBattle() const { return fromBattle_; }
  const std::vector<TownNPC>& people() const { return people_; }
  bool isUpdated = false;     // the game has been, and the first town says so
  bool isFromJianyu = false;  // he comes out of prison: the next town asks how that stands
  Signal<> onTownLoaded;

 private:
  void collect();
  void stepDone();
  void place();
  void greet();
  const OldTables& tables_;
  TownStage& stage_;
  int town_ = 0, chapter_ = 0, steps_ = 0;
  bool loaded_ = false, fromBattle_ = false, greeted_ = false;
  std::vector<std::string> sheets_;
  std::string music_;
  Json hero_;
  std::vector<TownNPC> people_;
  std::vector<Json> others_;
  Timer soon_;
};

class PlayerHandler : public SceneToucher, Owner {
 public:
  PlayerHandler(FightWorld& world, AttackHandler& attacks, SceneTouchLayer& touches, Input& input, TownHandler& town,
                TownStage& stage)
      : world_(world), attacks_(attacks), touches_(touches), input_(input), town_(town), stage_(stage) {}
  ~PlayerHandler() override { clear(); }
  Fighter* player() const { return world_.player; }
  void initPlayer(Fighter& character);
  void clear();

  bool canMove() const { return player() && (!world_.isBattle || canPlayerMove(*player())); }
  static bool canPlayerMove(const Fighter& one);
  bool canJump() const;
  bool isJumping() const { return player() && player()->stance == kStance_jump; }
  void movePlayerTo(Point to, MoveType type, bool noMarker = false);
  void onPlayerMoveEnd();
  void moveToChapterNPC(int npc);
  void moveToChapterPortal(int chapter);
  void moveToNPC(int npc);
  void moveToPortal();
  void checkToResumeAction();

  TaskData* tasks = nullptr;  // hears whom he talks to

  // Of a shared fight: who drives the monsters.
  bool isMaster() const { return true; }
  const std::string& masterId() const { return master_; }
  void setMasterId(const std::string& uid);

  bool onTouchBegan(Point p) override;
  void onTouchMoved(Point p) override { finger_ = p; }
  void onTouchEnded(Point) override { hold_.stop(); }

 private:
  void goTo(const TownNPC& npc);
  void whenIn(int town, std::function<void()> then);
  FightWorld& world_;
  AttackHandler& attacks_;
  SceneTouchLayer& touches_;
  Input& input_;
  TownHandler& town_;
  TownStage& stage_;
  MoveType move_;
  std::optional<TownNPC> target_;
  bool marked_ = false;
  Point finger_;
  Timer hold_;
  Connection arrival_;
  std::string master_;
};

// Magic points come back, and skills cool down.
class SkillTickHandler : Owner {
 public:
  explicit SkillTickHandler(const FightWorld& world) : world_(world) {}
  void init();
  void clear();
  void addPlayer(const std::string& uid) { players_.push_back(uid); }
  void markColding(const std::string& character, const std::string& skill);
  bool isColding(const std::string& character, const std::string& skill);
  double getSkillCD(const std::string& skill) const;
  std::function<void(const Fighter&)> refreshSkillButtons = [](auto&) {};

 private:
  struct Colding {
    double start = 0, cd = 0;
  };
  void regenerate();
  const FightWorld& world_;
  std::vector<std::string> players_;
  std::map<std::pair<std::string, std::string>, Colding> colding_;
  Timer timer_;
};

}  // namespace legacy
