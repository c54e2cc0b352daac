// What a draw brought: a thing on its rays, a hero as he arrives, or several that fly out of a chest one after the
// other. The layout holds the part <drawn> with its places. The screens of the chests, the diggers and the club say
// what may be done next.
#pragma once
#include "game_ui.h"
#include "gear/show_hero.h"
#include "hero_poster.h"
#include "views.h"

class DrawnScreen : public BasePanel, public Arriving {
 public:
  HeroPoster& poster() override { return poster_; }
  bool closesAtOnce() const override { return true; }

 protected:
  DrawnScreen(Layout& layout, int places);
  // Shows these things and stops an earlier reveal. They come out of a chest, unless it is a single thing and `several`
  // is false.
  void reveal(std::vector<AwardView> items, bool several);
  struct Again {
    std::string text;  // "": no other one
    int diamonds = 0;  // what it takes; 0: see the note
    std::string note;
  };
  void offer(const Again& again);
  void note(const std::string& text) { ui.get<Label>("xblhavecountBTF").setText(text); }
  static std::string stockOf(int thing);  // how many the player has
  virtual void onChouka() = 0;            // another one

 private:
  void showOne(const AwardView& item);
  void showAll();
  void playDrawCard(int i, bool showHero);
  void land(int i);
  void onChakan();
  Node& of(const char* what, int i) { return ui.get<Node>(fmt::format("{}{}Nod", what, i + 1)); }
  // Wraps a later step of this reveal. The step does nothing if another reveal has begun meanwhile.
  template <class F> auto inTurn(F fn) {
    return whileAlive([this, turn = turn_, fn = std::move(fn)] {
      if (turn == turn_) fn();
    });
  }

  const int places_;
  int turn_ = 0;
  std::vector<AwardView> items_;
  HeroPoster poster_{*this};
  Node& tenMeu = outlet("tenMeu");
  Node& tenNod = outlet("tenNod");
};
