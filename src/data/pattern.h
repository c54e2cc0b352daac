// The patterns of the word list: mostly plain words, but "." is any byte, "%d" a digit, "[a-z]" a set, and "*", "+",
// "-" and "?" repeat the item before them.
#pragma once
#include "pch.h"

bool containsPattern(std::string_view text, std::string_view pattern);  // false, and said once, for a malformed one
