// The player's way through the chapters. The model holds the maps he has reached, each with its stages, stars and
// chests; whatever the server tells of them is kept here, with the chapter map open or not.
#pragma once
#include "clr.h"
#include "config.h"
#include "fb_fwd.h"
#include "model_fwd.h"

enum class StageKind { normal, branch, middle, boss, hiddenEnemy };  // as the tables count them
inline StageKind kindOf(const Row& stage) { return StageKind(stage.num("fbType")); }

enum class Chest { early, ready, claimed };  // as the server counts them

class StagesClr : public Clr {
 public:
  StagesClr();

  static std::shared_ptr<FBMapInfo> map(int id);   // nothing: not reached yet
  static int newestMap();                          // 0: none
  static Chest chest(int map, int n);              // of its three, from 1
  static bool chestWaits(int from, int to);        // on one of these maps
  static bool calls(int from, int to);             // there, or somebody hides, or the journey goes on
  static std::shared_ptr<FBItem> hidden(int map);  // the hidden stage that is open there
  static FBItem* stage(int id);                    // hidden ones, too; nothing: not reached yet
  static bool isOnce(const Row& stage);            // one entry a day; all others have five
  static bool isCurrent(const Row& stage);         // the next on the way

  void openMap();  // the chapters' page, at most once a second
  // Opens the stage's page. If no skill can be cast there the player is asked first.
  void open(int stage);
  // Offers a hidden enemy and the black market that have turned up, once, on the chapters' page.
  void tellEncounters(double later = 0);

  int justOpened = 0;                             // a map that the player hasn't seen yet
  std::map<int, std::shared_ptr<FBItem>> hideFb;  // the hidden stages that are open, by map
  Signal<> hiddenGone;                            // one or more: their time was over

 private:
  void keepMap(const FBInfoResultMessage& map);
  void keepStage(const FBItem& stage);
  void meet(const FBItem& hidden, bool market);
  void offerEncounters();
  void closeHidden();
  void stageOver(const FBOverResultMessage& over);
  void openNext(const Row& stage, FBMapInfo& map);
  int64_t counted_ = 0;       // until when the hidden stages' seconds are counted
  int64_t marketLeaves_ = 0;  // one that has turned up and that the player hasn't been asked about
  double opened_ = -1;        // when the chapters' page was last opened
};
