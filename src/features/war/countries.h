// The six countries, and the wild one that has all other cities.
#pragma once
#include "sprite.h"

std::string countryName(int country);            // "野国" for the wild one
std::string castleFrame(int country, int type);  // 1: a capital
std::string isleFrame(int country, int look);    // 1 or 2
void showEmblem(Sprite& sprite, int country);    // of the sheet item/item/country
void showCoast(Sprite& sprite, int country);     // the painting of its shore
