#pragma once
#include "image.h"
#include "values.h"

// Draws folder/name.svg, the inside of an SVG file. Its first line may give its values and their defaults:
// <!-- face=#1d3d58 rim=#c79a4b -->; w and h are its size in design units. What folder/defs.svg defines is at hand.
Image drawSvg(const std::string& folder, const std::string& name, Values values, double scale);
