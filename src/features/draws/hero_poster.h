// A hero as he arrives, on a screen whose layout holds the part <hero_poster>: his card turns, his name lands, then his
// stars, one by one, and whether he is new.
#pragma once
#include "arrival.h"
#include "screen.h"

class HeroPoster {
 public:
  explicit HeroPoster(Piece& screen);
  void show(const Arrival& arrival);
  void clear() { arrival_ = {}; }  // nobody arrives here
  void turn();                     // the card, in the last of the burst's light
  void land();                     // name and stars, once it is over
  int hero() const { return arrival_.hero.id; }
  void view(std::function<void()> closed);  // his page

 private:
  void tellOwned();
  void landStar(int star);
  Piece& screen_;
  Layout& ui_;
  Arrival arrival_;
  int stars_ = 0;
  bool owned_ = false;  // as good or weaker: there is something to say about it
  Timer hide_;
};

// Screens on which a hero arrives under the burst.
struct Arriving {
  virtual HeroPoster& poster() = 0;

 protected:
  ~Arriving() = default;
};
void burst();  // plays it anew, above them
