// What the dialogs share in which gear grows.
#pragma once
#include "gains.h"
#include "game_ui.h"
#include "icons.h"
#include "model_fwd.h"
#include "rows.h"

// Any of them, opened for one piece.
struct GrowDialog {
  virtual void show(const std::shared_ptr<EquipItem>& piece) = 0;

 protected:
  ~GrowDialog() = default;
};

// The part <grown_piece>: the piece itself, its kind, and whom it is bound to.
void showPiece(Layout& ui, const EquipItem& piece, int largestType, int quality = 0);

// A line for each attribute, before and after.
struct GrowthLine {
  std::string name, before, after, step;
};
std::vector<GrowthLine> grownByLevels(const EquipItem& piece, int more);
std::vector<GrowthLine> grownByQuality(const Row& gear, int level, int color);  // wings take the next colour
std::vector<GrowthLine> grownUp(const Row& gear, const Row& next, int level);   // a pet becomes another

struct GrowthCell : Piece {
  static constexpr auto layout = "GrowthCell";
  using Piece::Piece;
  void show(const GrowthLine& growth);
};

// Four places for what a piece eats or a gem is made of. A tap on any of them chooses.
class FoodSlots {
 public:
  static constexpr size_t count = 4;
  FoodSlots(Piece& screen, const std::function<void()>& choose);
  void show(const std::vector<Icon>& icons);  // the rest of the places shows a "+"

 private:
  std::array<Node*, count> icons_, plus_;
};

// The part <material>: how much there is of what is needed. A tap on its icon tells where to get more.
class MaterialBar {
 public:
  explicit MaterialBar(Piece& screen);
  void show(int item, int need);
  void show(const Icon& icon, int have, int need);
  bool enough() const { return have_ >= need_; }

 private:
  Piece& screen_;
  int have_ = 0, need_ = 1;
};

void grownSound(Piece& screen);  // with the light of its layout's "actionTL"
