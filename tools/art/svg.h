#pragma once
#include "image.h"
#include "values.h"

// Draws one of our own drawings, the inside of an SVG file. Its first line may give its values and their defaults:
// <!-- face=#1d3d58 rim=#c79a4b -->; w and h are its size in design units. What stands in defs.svg beside it is at hand.
Image drawSvg(const std::string& file, Values values, double scale);
