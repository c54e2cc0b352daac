// What a piece of gear gives its wearer, for every list that tells of it. `gear` is its row of equipConfig.
//   for (auto& gain : otherGains(gear)) if (gain.value > 0) line(gain.name + ":", gain.text());
//   showMain(propTTF, valueTTF, gear, piece->level());
#pragma once
#include "layout.h"
#include "table.h"

struct Gain {
  std::string name;  // "攻击力"
  double value = 0;
  bool percent = false;
  int attribute = 0;           // two may have one name: a number, and a percentage
  std::string figure() const;  // "12%"
  std::string text() const;    // "+12%"; a loss reads "-3"
};
Gain gainOf(int attribute, double value);  // of sets, gems, bonds; without a name: no such attribute

// The main attribute at a level, 0 if there is none. `color` is the piece's own: wings gain by each step of theirs.
Gain mainGain(const Row& gear, int level, int color = 0);
// All others that aren't 0, in the attributes' order.
std::vector<Gain> otherGains(const Row& gear, int color = 0);

// The highest level that a piece of this type can have now. For pets it is fixed, for others it is the player's level.
int topLevel(int type);
// What wings of this colour need for the next colour, and what that adds. An empty row if they have the last one.
Row nextColour(int wings, int quality);

// A list's line: "攻击力:" and "+120", or "装备猫族额外加成" and nothing for what only a race gains from. The value
// stands right after the name.
void showMain(Label& name, Label& value, const Row& gear, int level, bool colon = true, int color = 0);
std::string raceGain(const Row& gear, std::string_view worn = "装备");

// Shows the type as a badge. Types above `largest` keep the layout's picture.
void typeBadge(Sprite& badge, int type, int largest = 20);
