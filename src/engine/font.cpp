#include "font.h"

#include <SDL_ttf.h>

#include "files.h"
#include "log.h"

namespace {
constexpr float measured = 1000;   // widths are taken at this size, where whole pixels are fine enough
constexpr size_t mostOpen = 24;

struct Open {
  bool bold;
  int size;                        // in 72nds of a pixel
  std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)> font;
};

std::string path(bool bold) {
  const std::string name = bold ? "LXGWWenKai-Bold.ttf" : "LXGWWenKai-Regular.ttf";
  if (auto own = files().find("fonts/" + name); !own.empty()) return own;
  return "/usr/share/fonts/truetype/lxgw-wenkai/" + name;
}

// Opened fonts keep the glyphs they have drawn; the one not used for longest goes first.
TTF_Font* open(bool bold, float size) {
  static std::vector<Open> all;
  const int exact = std::clamp(int(std::lround(size * 72)), 72, 72 * 2000);
  auto found = std::find_if(all.begin(), all.end(), [&](const Open& o) { return o.bold == bold && o.size == exact; });
  if (found != all.end()) {
    std::rotate(found, found + 1, all.end());
    return all.back().font.get();
  }
  if (!TTF_WasInit()) TTF_Init();
  // One point at so many dots per inch: the only way to a size between whole pixels.
  auto* font = TTF_OpenFontDPI(path(bold).c_str(), 1, exact, exact);
  if (!font) {
    warnOnce("font {}: {}", path(bold), TTF_GetError());
    return nullptr;
  }
  TTF_SetFontHinting(font, TTF_HINTING_NONE);
  TTF_SetFontKerning(font, 0);
  if (all.size() == mostOpen) all.erase(all.begin());
  all.push_back({bold, exact, {font, TTF_CloseFont}});
  return font;
}

struct Cut {
  float ascent = 0.9f, height = 1.2f;
  std::unordered_map<char32_t, float> advances;
};

Cut& cut(bool bold) {
  static std::array<std::optional<Cut>, 2> cuts;
  auto& c = cuts[bold];
  if (c) return *c;
  c.emplace();
  if (auto* font = open(bold, measured))
    c->ascent = float(TTF_FontAscent(font)) / measured, c->height = float(TTF_FontHeight(font)) / measured;
  return *c;
}
}  // namespace

float font::ascent(bool bold) { return cut(bold).ascent; }
float font::lineHeight(bool bold) { return cut(bold).height; }

float font::advance(char32_t character, bool bold) {
  auto& known = cut(bold).advances;
  if (auto found = known.find(character); found != known.end()) return found->second;
  int advance = character < 0x1100 ? int(measured / 2) : int(measured);
  if (auto* font = open(bold, measured)) TTF_GlyphMetrics32(font, character, nullptr, nullptr, nullptr, nullptr, &advance);
  return known[character] = float(advance) / measured;
}

SDL_Surface* font::line(const std::string& utf8, bool bold, float size) {
  auto* font = utf8.empty() ? nullptr : open(bold, size);
  return font ? TTF_RenderUTF8_Blended(font, utf8.c_str(), {255, 255, 255, 255}) : nullptr;
}

char32_t font::next(std::string_view& utf8) {
  const auto first = uint8_t(utf8[0]);
  const size_t length = first < 0x80 ? 1 : first >= 0xc2 && first < 0xe0 ? 2 : first >= 0xe0 && first < 0xf0 ? 3 : first >= 0xf0 && first < 0xf5 ? 4 : 0;
  char32_t c = length == 1 ? first : first & (0x7f >> length);
  size_t read = 1;
  while (read < length && read < utf8.size() && (uint8_t(utf8[read]) & 0xc0) == 0x80) c = c << 6 | (uint8_t(utf8[read++]) & 0x3f);
  utf8.remove_prefix(read);
  const bool tooLong = (length == 3 && c < 0x800) || (length == 4 && c < 0x10000);
  return length == 0 || read < length || tooLong || (c >= 0xd800 && c < 0xe000) || c > 0x10ffff ? 0xfffd : c;
}

void font::append(std::string& utf8, char32_t c) {
  if (c < 0x80) utf8 += char(c);
  else if (c < 0x800) utf8 += char(0xc0 | c >> 6), utf8 += char(0x80 | (c & 0x3f));
  else if (c < 0x10000) utf8 += char(0xe0 | c >> 12), utf8 += char(0x80 | (c >> 6 & 0x3f)), utf8 += char(0x80 | (c & 0x3f));
  else {
    utf8 += char(0xf0 | c >> 18), utf8 += char(0x80 | (c >> 12 & 0x3f));
    utf8 += char(0x80 | (c >> 6 & 0x3f)), utf8 += char(0x80 | (c & 0x3f));
  }
}
