// Reads the pictures that a fight needs while the loading screen is up: one that is read when it is first seen is felt.
// They stay as long as it does.
#pragma once
#include "node.h"
#include "record.h"

struct FightSetup;

class PictureReader : public Node {
 public:
  PictureReader(const FightRecord& record, const FightSetup& setup);  // loads the sheets of all casts
  void draw(Painter&) override;                                       // goes on by a few
  bool isBusy() { return std::exchange(busy_, false); }  // the last drawn frame left some; without drawing, never

 private:
  void expect(int cardID);
  void expectEffect(int id);
  std::vector<std::string> names_;
  std::vector<std::shared_ptr<Texture>> begun_;
  size_t done_ = 0;
  bool busy_ = false;
};

// What a card shows of itself and in its casts.
std::vector<std::string> sheetsOf(int cardID);
