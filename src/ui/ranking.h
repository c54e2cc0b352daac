// A ranking: the first three stand on the podium, the others in rows, and the player's own place is lit at the bottom.
// Its layout is the part <ranking>.
//   Ranking ranking{*this};
//   ranking.show(lines);                          // one Ranker each; the player's own has `me`
//   ranking.show(lines, {.name = guild, ...});    // who is shown at the bottom when no line is his
//   ranking.clear();                              // nobody, not even him: what it shows isn't known yet
#pragma once
#include "rows.h"

struct Ranker {
  int64_t rank = 0;  // 0: not ranked
  std::string name;
  int level = 0;
  std::string from;            // a guild, a sea; "": none
  std::string score, unit;     // "18210", "伤害"
  int head = 0, honorID = 0;   // the card on the portrait, the honour item that colours its ring
  std::optional<int> emblem;   // a guild's, in place of the portrait
  std::string sign, figure;    // pictures in place of the portrait and of who stands on the podium
  int country = 0;             // its badge at the portrait's foot
  std::string badge;           // a picture before the score
  std::function<void()> look;  // his line-up; a row has room for this button where it has no score
  std::function<void()> meet;  // a tap on his picture
  bool me = false;             // the player's own row is lit
};

Ranker ownRank(int64_t rank = 0);  // the player himself, for a list in which he doesn't stand

struct RankerCell : Piece {
  static constexpr auto layout = "RankerCell";
  explicit RankerCell(Layout& layout);
  void show(const Ranker& one);

 private:
  std::function<void()> look_;
};

// The record of one stage, whether of the story, an exploration or the guild's dungeon. The answer opens it.
void askStageRecord(int map, int stage);

class Ranking {
 public:
  explicit Ranking(Piece& screen);
  void show(const std::vector<Ranker>& lines, std::optional<Ranker> unranked = {});
  void clear();

 private:
  static constexpr int kPodium = 3;
  void stand(int place, const Ranker& one);

  Piece& screen_;
  Rows<RankerCell> others_;
  std::optional<Rows<RankerCell>> mine_;
};
