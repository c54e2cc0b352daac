// Draws from the two chests: with search orders, and for diamonds.
#pragma once
#include "clr.h"

class DrawsClr : public Clr {
 public:
  DrawsClr();
  void ChoukaDaojuChooseRequest();
  void ChoukaDiamondChooseRequest();
  void ChoukaDiamondChooseTenRequest();
};

inline constexpr int kXunbaoling = 10300003;  // a search order: opens the wooden chest once
