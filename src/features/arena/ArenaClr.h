// The arena: the ways into a challenge, and the answers that lead back from one.
#pragma once
#include "clr.h"

class ArenaClr : public Clr {
 public:
  ArenaClr();
  void challenge(const std::string& playerUID);  // by way of the line-up
};

class Sprite;
std::string arenaBadge(int rank);               // its picture; "" when no badge belongs to the rank
void showArenaBadge(Sprite& sprite, int rank);  // stays as it is when no badge belongs to the rank
