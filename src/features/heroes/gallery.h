// What the catalogues of heroes and of soldiers share: a tab for each race, and rows of four heads.
#pragma once
#include "icons.h"
#include "page.h"
#include "tabs.h"

// A head in a catalogue.
struct Portrait {
  CardView card;
  std::string name;  // also of a hero whom the player has in another shape
  int star = 0;
  bool grey = false;   // the player doesn't have him
  bool fresh = false;  // the player hasn't looked at him yet
  std::function<void()> look;
};

struct HeroShowCell : Piece {
  static constexpr auto layout = "HeroShowCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  void show(const Portrait& portrait);
};

class Gallery : public BaseItem {
 public:
  explicit Gallery(Layout& layout);
  void didFinishLaunching() override;

 protected:
  static constexpr std::array races{1, 5, 4, 2, 6, 3};  // by tab
  int race() const { return races[size_t(tabs_.selected())]; }
  virtual void showRace() = 0;
  void showRaceNews(int race, bool on);
  void begin() { tabs_.select(0); }

 private:
  Tabs tabs_;
};
