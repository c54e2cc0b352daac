// What the older line-up screens share: edits of the bag alone, which the server hears of with the next line-up that is
// kept, the board of six places, and heads to choose from.
#pragma once
#include "lineup/HeroFigure.h"
#include "lineup/lineups.h"
#include "rows.h"

namespace legacy {

using Hero = std::shared_ptr<OneCardItem>;

void putOnZhenrongRequest(int lineup, const std::string& cardUID, int place);
void putOffZhenrongRequest(int lineup, int place);
void zhenrongInnerChangeRequest(int lineup, int from, int to);  // whoever stands there changes places
int getNewIndex(int lineup);                                    // the first free place; 0: none
Records<OneCardItem> heroesInLineup(int lineup);                // by their places
void rangeDataByZhanLi(Records<OneCardItem>& cards);            // the weakest attack first
// Asks for the bag if it hasn't come yet.
bool cardBagLoaded();

// Puts a hero on the first free place or takes him off; what can't be done is said.
void toggleInLineup(int lineup, const Hero& card);
void takeOff(int lineup, const Hero& card);  // but never the last one

// What the hero has for the first free place that takes gear of this type.
void chooseGear(const Hero& hero, int type);
// A fight of these heroes against those, by the numbers of their cards.
void fightRecordRequest(const std::vector<int>& own, const std::vector<int>& others);

// The places item1Nod to item6Nod of a screen. A figure follows the finger and changes places where it is dropped.
class LineupBoard {
 public:
  using Health = std::function<std::optional<HealthView>(const OneCardItem&)>;
  explicit LineupBoard(Piece& screen, std::function<void(const Hero&)> tapped = {})
      : screen_(screen), tapped_(std::move(tapped)) {}
  void show(int lineup, const Health& health = {});
  void touchBegan(Point p);
  void touchMoved(Point p);
  void touchEnd(Point p);

 private:
  Node& slotAt(int place) const { return screen_.ui.get<Node>(fmt::format("item{}Nod", place)); }
  int placeUnder(Point p) const;
  Piece& screen_;
  std::function<void(const Hero&)> tapped_;
  std::array<std::shared_ptr<HeroFigure>, 6> figures_;
  Lineup heroes_;
  int lineup_ = 0, from_ = 0;
  Point start_;
};

// A head in a list, with his name and his attack.
struct HeroChoice {
  Hero card;
  bool chosen = false;
  std::optional<HealthView> health;
  std::string note;  // over the head
  Color noteColor;
  std::function<void()> tap;
};
struct HeroCell : Piece {
  static constexpr auto layout = "legacy/HeroCell";
  using Piece::Piece;
  void show(const HeroChoice& choice);
};

}  // namespace legacy
