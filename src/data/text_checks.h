// Checks and codings of texts that the player types.
#pragma once
#include "pch.h"

bool checkString(std::string_view text);       // false, and a notice, if it has a word of the list maskDict
std::string encodeURI(std::string_view text);  // for forms: a space becomes "+"
// Scrambles an account field the way the account service expects it; twice gives the text back. No protection.
std::string encrypt(std::string text);
