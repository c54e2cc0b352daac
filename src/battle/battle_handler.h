// A fight, from the server's record to its end: it places the cards, plays one recorded cast after the other, fetches
// the next wave and opens what the fight ends on. It computes nothing.
//   no fight -> initBattleWithId -> setBattleInfo -> walk-in -> casts -> next wave or result -> leave -> no fight
#pragma once
#include "bag.h"
#include "battle_api.h"
#include "fight_setup.h"
#include "result.h"
#include "service.h"
#include "signal.h"

class Field;
struct FightToolbar;

class BattleHandler : public Service<BattleHandler>, private Owner {
 public:
  BattleHandler();
  ~BattleHandler();

  void initBattleWithId(int id);
  bool takesRecord() const { return state_ == State::setUp || state_ == State::waitWave; }
  void setBattleInfo(const FightRecordResult& record);       // the first one, or the next wave's
  bool isInBattle() const { return state_ != State::none; }  // also while its result screen is open
  bool isOver() const { return state_ == State::result; }
  bool battleIsReplay() const { return replay_; }
  const FightSetup& setup() const { return setup_; }

  // A talk before the fight goes on with these: the tutorial's with the walk-in, the others' with the rounds.
  void gotoFight();
  void start();

  void setGameSpeed(int choice);  // 1 to 3
  void pauseGame();
  void resumeGame();
  void skipGame();  // to the end, as the record has it
  bool waitsForServer() const { return state_ == State::waitWave || state_ == State::result; }
  bool goBack();  // the pause menu's button; true: the fight goes to its end

  // The last fight once more, from its stored records, under its own id or another one. Closes all screens.
  void playReplay(int id = kBattle_Null);
  void clear();  // the fight is gone, the screens stay
  void leave();  // to the main screen

  // Filled in by rooms.
  std::map<int, std::function<void()>> pages;  // of a mode, opened when its fight is left; 0: of the stages
  std::function<bool()> showFightGuide = [] { return false; };  // the tutorial fight's next talk; no: there is none
  std::function<bool()> isInBattleGuide = [] { return false; };
  std::function<bool(const Row& talk)> showTalk = [](auto&) { return false; };  // calls start() at its end

  // For tests and for the program's own replays.
  std::function<std::unique_ptr<SkillPlayer>(Battlefield&, CastArgs)> createCast = createSkill;
  std::function<void(const std::string& event)> trace;

 private:
  enum class State { none, setUp, loading, placed, walkIn, talk, banner, playing, waitWave, ending, result };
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
  bool ask();  // see FightDoor
  void askOrGoHome();
  void goHome(std::optional<int> page = {});  // to the main screen, and a page there: else the mode's own
  void await();                               // an answer, without which nothing goes on
  FightToolbar* toolbar() const;
  template <class... A> void note(fmt::format_string<A...> f, A&&... a) const {
    if (trace) trace(fmt::format(f, std::forward<A>(a)...));
  }

  State state_ = State::none;
  FightSetup setup_;
  FightRecord record_;
  std::shared_ptr<Field> field_;
  std::shared_ptr<SkillPlayer> cast_;
  CastArgs playing_;             // what the running cast got
  size_t round_ = 0, next_ = 0;  // the next cast to play
  int wave_ = 1, fallen_ = 0;    // fallen_: enemies
  int serial_ = 0;               // of the running cast; an old one's end is void
  bool guildStage_ = false;      // the last fight was one; its replays are, too
  bool replay_ = false, begun_ = false, paused_ = false, asked_ = false;
  bool advancing_ = false, again_ = false, owed_ = false;
  Timer delay_, limit_, patience_;
};
inline BattleHandler& battleHandler() { return BattleHandler::get(); }
