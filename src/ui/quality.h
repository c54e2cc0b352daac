// How quality, stars, stage, race and type are shown. A picture that there isn't leaves the sprite as it is.
#pragma once
#include "layout.h"

enum class RectType { Fang = 1, Yuan = 2 };  // the rim of things, and that of heroes

// A name in its quality's colour, with an outline so that it can be read on parchment, too.
void showQuality(Label& name, int quality);
Color getColorByColorID(int quality);
std::string getColorName(int quality);  // "绿"; "" for none. A grade reads as it and the stage: "绿3"
void showIconBg(Sprite& back, Sprite& front, int quality, RectType kind = RectType::Yuan);

// `count` of the five stars of a row, in its middle; as often as needed. In the layout: <stars name="xjS" scale=".5"/>
void showStar(const Layout& ui, const std::string& name, int count, bool grey = false);

void showStageNum(Sprite& sprite, int stage);
void showStageBg(Sprite& sprite, int sparColor);
void showRaceIcon(Sprite& sprite, int raceID);
std::shared_ptr<Sprite> getRaceIcon(int raceID);  // nothing for no race
void showTypeIcon(Sprite& sprite, int typeID);
void setHonorColor(Sprite& ring, int honorID);  // a head's ring takes the quality of an honour item, from 4 up

// A number in picture digits ("rankNum/", "pvp_", "num/n"), in a row about its position, no wider than `room`.
std::shared_ptr<Node> digits(std::string_view prefix, int64_t number, float room = 1000);
// A place in a ranking: a medal for the first three, else its digits.
std::shared_ptr<Node> rankBadge(int64_t rank);
