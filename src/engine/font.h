// The typeface: one family with Chinese characters for every font name, in a regular and a bold cut.
#pragma once
#include "pch.h"

struct SDL_Surface;

namespace font {
// In em, the same at every size, so that texts wrap alike in every window.
float advance(char32_t character, bool bold);
float lineHeight(bool bold);
// What is seen of a character: "*" in place of one that the typeface lacks, 0 for marks that draw nothing.
char32_t seen(char32_t character, bool bold = false);
// One line as white pixels that are more or less see-through, `size` pixels to the em; nullptr when there is nothing to
// see.
SDL_Surface* line(const std::string& utf8, bool bold, float size);

// The next character of a text from outside: broken bytes read as U+FFFD.
char32_t next(std::string_view& utf8);
void append(std::string& utf8, char32_t character);
}  // namespace font

std::string deleteEmoji(std::string_view text);  // as it is seen
