// The end of a fight, won or lost. The sounds, the experience bar, the replay, the damage statistics and the ways out
// are alike on all result screens; each says in one row how it differs, and fills its own labels:
//
//   class PvpResultPanel final : public ResultScreen, public FightResult {     // battle_handler.h
//    public:
//     static constexpr auto key = kCCB_PvpResultPanel;
//     explicit PvpResultPanel(Layout& layout) : ResultScreen(layout, {.fight = kBattle_Pvp, .mission = "竞技场"}) {}
//     void setData(const FightEnd& end) override {
//       auto result = std::dynamic_pointer_cast<ArenaFightOverResultMessage>(end.result);
//       over(result, result->success());
//       ...
//     }
//    private:
//     void confirm() override { room<PvpClr>().ArenaQueryRequest(); }     // the answer calls returnToHub
//   };
#pragma once
#include "rewards.h"
#include "screen.h"

struct ResultKind {
  int fight = 0;                   // what a replay is played as: a fight mode or a stage
  std::string mission;             // its name for analytics; "": none
  bool stored = true;              // the end of a replay shows this result again
  bool replayLost = false;         // a lost fight can be replayed, too
};

// The part <result> has the outlets: winNod ttfNod | loseNod, lvBTF, progressSpr with currentexpTTF, replayMBn with
// huifangBTF, dataMBn, sureMBn, and a loser's shortcuts yxjjMBn yxsjMBn (heroes), zbqhMBn (equipment), zhyxMBn (draws).
// Those that a layout lacks are left out.
class ResultScreen : public BasePanel {
 protected:
  ResultScreen(Layout& layout, ResultKind fight);
  void over(std::shared_ptr<google::protobuf::Message> result, bool won);
  void showExperience(int exp);                 // within the level; over() shows the player's own
  // mainNod opens, the stars land one by one, the light goes on, then the rewards appear.
  void celebrate(int stars, std::vector<std::shared_ptr<Node>> rewards = {});
  void shine();                                 // the light alone
  virtual void confirm() = 0;                   // where sureMBn leads. The screen stays until it is closed
  void leaveTo(std::function<void()> place);    // leaves the fight for a place over the main screen
  ResultKind kind;

 private:
  void bind(const std::string& name, std::function<void()> fn);
  void land(int star, int stars, std::vector<std::shared_ptr<Node>> rewards);
  void reveal(const std::vector<std::shared_ptr<Node>>& rewards);
  bool celebrated_ = false;
};

// The fight is over for good: no replay, no last result, the main screen is back.
void leaveFight();
// The answer to a confirmed result: closes it, leaves the fight and opens the feature's page, with a log on top.
void returnToHub(Key result, Key hub, Key log = "");

// Filled in by the battle floor.
struct FightDoor {
  std::function<void()> quit = [] {};           // clears the field
  std::function<void(int fight)> replay = [](int) {};   // the last record once more; closes all screens
  std::function<void()> statistics = [] {};     // the damage of the last fight
};
FightDoor& fightDoor();
