// One text on the device that must not be readable in its file: sealed with a key that is made once per installation.
// Both files are the user's alone.
#pragma once
#include "pch.h"

bool writeProtected(std::string_view file, std::string_view text);
std::string readProtected(std::string_view file);  // "" when there is none, or it can't be opened, which is said once
