// Plays a fight, from the first record to its end: it places the cards, plays one recorded cast after the other,
// fetches the next wave and opens what the fight ends on. It computes nothing.
//   set up -> setBattleInfo -> walk-in -> casts -> next wave or result
#pragma once
#include "battle_api.h"
#include "fight_setup.h"
#include "signal.h"

class Field;
struct FightToolbar;

class FightPlayer : private Owner {
 public:
  FightPlayer(std::shared_ptr<Fight> fight, bool replay);
  ~FightPlayer();
  void setUp();
  void close();  // all that belongs to the fight ends; the screens stay

  bool takesRecord() const { return state_ == State::setUp || state_ == State::waitWave; }
  void setBattleInfo(const FightRecordResult& record);     // the first one, or the next wave's
  bool isOver() const { return state_ == State::result; }  // its result is due or open
  void showResult();
  bool isTalking() const { return state_ == State::talk; }
  bool isReplay() const { return replay_; }
  const Fight& fight() const { return *fight_; }
  const FightSetup& setup() const { return setup_; }

  // The fight waits for a talk, which calls one of these at its end.
  void gotoFight();  // the tutorial's: the cards walk in
  void start();      // all others: the rounds begin

  void setGameSpeed(int choice);  // 1 to 3
  void pauseGame();
  void resumeGame();
  void skipGame();  // to the end, as the record has it
  bool goBack();    // the pause menu's button; true: the fight goes to its end
  bool ask();       // see BattleHandler

 private:
  enum class State { setUp, loading, placed, walkIn, talk, banner, playing, waitWave, ending, result, left };
  void queueAssets();
  void onAssetsLoaded();
  void placeCards();
  void walkedIn();

  void advance();
  bool startNextCast();
  std::optional<CastArgs> prepare(const CastRecord& cast) const;
  void run(CastArgs args);
  void onCastOver(int serial);
  void goOn(int serial);
  void endByForce();
  void retireCast();
  int waves() const;
  void recordOver();

  void endFight();
  void showEnd();
  void askOrGoHome();
  void await();  // an answer, without which nothing goes on
  void answered();
  FightToolbar* toolbar() const;

  const std::shared_ptr<Fight> fight_;
  const bool replay_;
  const FightSetup setup_;
  State state_ = State::setUp;
  FightRecord record_;
  std::shared_ptr<Field> field_;
  std::shared_ptr<SkillPlayer> cast_;
  CastArgs playing_;             // what the running cast got
  size_t round_ = 0, next_ = 0;  // where the next cast stands in the record
  int wave_ = 1;
  int serial_ = 0;  // of the running cast; an old one's end is void
  bool begun_ = false, paused_ = false, asked_ = false;
  bool stuck_ = false;  // an answer has been due for so long that the way out is open
  bool advancing_ = false, again_ = false, owed_ = false;
  Timer delay_, limit_, sign_, patience_;
};
