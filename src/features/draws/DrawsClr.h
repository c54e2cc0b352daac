// Draws from the two chests: with search orders, and for diamonds.
#pragma once
#include "clr.h"

class DrawsClr : public Clr {
 public:
  DrawsClr();
  void ChoukaDaojuChooseRequest();
  void ChoukaDiamondChooseRequest();
  void ChoukaDiamondChooseTenRequest();

  // The tutorial's next step is at the chests: the way home leads to it. Filled in by its room.
  std::function<bool()> goesOnHere = [] { return false; };
};

inline constexpr int kXunbaoling = 10300003;  // a search order: opens the wooden chest once
inline constexpr int kGoldBox = 10300051, kFashionBox = 10310051;
constexpr int boxOf(int type) { return type == 1 ? kFashionBox : kGoldBox; }  // as requests count them
