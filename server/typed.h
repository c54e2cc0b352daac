// What players type and others read: names, a guild's notice, what the horn tells.
#pragma once
#include "pch.h"

namespace practice {

// One line without blanks at its ends. A bracket becomes one of Chinese width: it can't open a tag in a coloured text.
std::string tidy(std::string_view typed);

}  // namespace practice
