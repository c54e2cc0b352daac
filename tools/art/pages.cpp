/*
 * Turns finished pictures into files: packed pages in QOI format, JPEGs for pictures with a file
 * of their own, and sheets that tell where each picture is. writePages sorts the pictures by sheet
 * and by page group, writeGroup packs and saves a group page by page, and writeSheet then looks up
 * where everything went. The places map ties these steps together, so photos and groups must have
 * filled it before a sheet is written. Its keys are addresses of the caller's pictures, which must
 * not move meanwhile.
 */
#include "pages.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <stdexcept>

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

namespace {

// A screen that shows one picture of a page reads all of it: pages are only as large as makes few of them.
constexpr int pageSize = 1024, largestPage = 2048;
constexpr int edge = 2;  // pixels of repeated edge around each picture, and as many of the next one's

struct Place {
  std::string page;
  int x = 0, y = 0;
};

struct Page {
  int w = 0, h = 0;
  std::vector<unsigned char> bytes;
};

// QOI: as small as a quickly packed PNG and loaded several times faster.
void writeQoi(const std::string& path, const Page& page) {
  struct Colour {
    unsigned char r = 0, g = 0, b = 0, a = 255;
    bool operator==(const Colour&) const = default;
    // The QOI format prescribes this hash: a decoder fills the same table, so any other formula
    // would make it fetch wrong colours.
    int slot() const { return (r * 3 + g * 5 + b * 7 + a * 11) % 64; }
  };
  std::vector<unsigned char> out;
  out.reserve(page.bytes.size() / 2);
  const auto put = [&](auto... b) { (out.push_back((unsigned char)(b)), ...); };
  put('q', 'o', 'i', 'f');
  for (int n : {page.w, page.h}) put(n >> 24, n >> 16, n >> 8, n);
  put(4, 0);
  // A decoder starts with opaque black as the last colour and a table of all zeros, so this has to
  // start alike.
  Colour seen[64], last;
  for (auto& c : seen) c.a = 0;
  int run = 0;
  const size_t count = page.bytes.size() / 4;
  for (size_t i = 0; i < count; ++i) {
    Colour c;
    std::memcpy(&c, &page.bytes[i * 4], 4);
    if (c == last) {
      // A run of 63 would give 0xfe, which marks a full colour, so 62 is the longest. The last
      // pixel also closes a run, as no other colour comes to end it.
      if (++run == 62 || i + 1 == count) {
        put(0xc0 | (run - 1));
        run = 0;
      }
      continue;
    }
    if (run) {
      put(0xc0 | (run - 1));
      run = 0;
    }
    // Differences wrap at a byte, as the decoder's sums do: from 255 to 1 counts as 2.
    const int r = (signed char)(c.r - last.r), g = (signed char)(c.g - last.g), b = (signed char)(c.b - last.b);
    const auto within = [](int v, int reach) { return v >= -reach && v < reach; };
    // Shorter forms are tried first where alpha allows: the ones with differences can't carry a
    // change of it. From 10,10,10 to 11,9,10 the differences are 1, -1 and 0, which fit the single
    // byte 0x76.
    if (seen[c.slot()] == c) put(c.slot());
    else if (c.a != last.a) put(0xff, c.r, c.g, c.b, c.a);
    else if (within(r, 2) && within(g, 2) && within(b, 2)) put(0x40 | (r + 2) << 4 | (g + 2) << 2 | (b + 2));
    else if (within(g, 32) && within(r - g, 8) && within(b - g, 8))
      put(0x80 | (g + 32), (r - g + 8) << 4 | (b - g + 8));
    else put(0xfe, c.r, c.g, c.b);
    seen[c.slot()] = last = c;
  }
  put(0, 0, 0, 0, 0, 0, 0, 1);
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(out.data()), std::streamsize(out.size()));
  if (!file) throw std::runtime_error("can't write " + path);
}

void writeJpeg(const std::string& path, const Cooked& picture) {
  auto* bytes = const_cast<unsigned char*>(picture.bytes.data());
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(bytes, picture.w, picture.h, 32, picture.w * 4, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  if (IMG_SaveJPG(surface.get(), path.c_str(), 92) != 0)
    throw std::runtime_error("can't write " + path + ": " + SDL_GetError());
}

// x and y are where the picture itself starts, so `edge` pixels must be free on every side of it.
// Clamping repeats the outermost pixels: a row of 3 is read as 0,0,0,1,2,2,2.
void copyWithEdge(Page& page, const Cooked& picture, int x, int y) {
  for (int v = -edge; v < picture.h + edge; ++v)
    for (int u = -edge; u < picture.w + edge; ++u) {
      const size_t from = size_t(std::clamp(v, 0, picture.h - 1)) * picture.w + std::clamp(u, 0, picture.w - 1);
      std::memcpy(&page.bytes[(size_t(y + v) * page.w + x + u) * 4], &picture.bytes[from * 4], 4);
    }
}

// As many of the rectangles as fit into a page this wide and at most `side` high; gives the height they take.
int pack(std::vector<stbrp_rect>& rects, int width, int side) {
  stbrp_context context;
  // With as many nodes as the page is wide, stb needn't round widths up.
  std::vector<stbrp_node> nodes(width);
  stbrp_init_target(&context, width, side, nodes.data(), width);
  stbrp_pack_rects(&context, rects.data(), int(rects.size()));
  int height = 0;
  for (const auto& r : rects)
    if (r.was_packed) height = std::max(height, r.y + r.h);
  return height;
}

// Tries widths in steps of 256 and keeps the least area that holds everything: 512x400 beats
// 256x900. If no width does, the widest page is taken with what fits, and was_packed tells the
// caller what is left over. `side` has to be a multiple of 256, or that last resort is never
// reached.
std::vector<stbrp_rect> smallestPage(const std::vector<stbrp_rect>& rects, int side, int& width, int& height) {
  std::vector<stbrp_rect> best;
  double least = 1e18;
  for (int w = 256; w <= side; w += 256) {
    auto tried = rects;
    const int h = pack(tried, w, side);
    const bool all = std::all_of(tried.begin(), tried.end(), [](const auto& r) { return r.was_packed; });
    const double area = double(w) * h;
    if ((all && area < least) || (w == side && best.empty())) {
      best = tried;
      width = w;
      height = h;
      least = area;
    }
  }
  return best;
}

// to_string gives six decimals: 0.500000 becomes 0.5, and 10.000000 becomes 10, where the point
// keeps the zero of the 10 from being cut too.
std::string attributeText(double value) {
  std::string text = std::to_string(value);
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

using Places = std::map<const Cooked*, Place>;

void writeSheet(const std::string& path, const std::vector<const Cooked*>& pictures, const Places& places) {
  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
  std::ofstream file(path);
  file << "<sheet>\n";
  for (const Cooked* c : pictures) {
    const Recipe& r = *c->recipe;
    const Place& at = places.at(c);
    file << "<f n=\"" << r.name << "\" t=\"" << at.page << "\" r=\"";
    file << at.x << ',' << at.y << ',' << c->w << ',' << c->h << '"';
    if (r.scale != 1) file << " s=\"" << attributeText(r.scale) << '"';
    if (r.edges != std::array<double, 4>{}) {
      file << " c=\"";
      // Edges are in design units, but a sheet counts in pixels.
      for (int i = 0; i < 4; ++i) file << (i ? "," : "") << attributeText(r.edges[i] * r.scale);
      file << '"';
    }
    file << "/>\n";
  }
  file << "</sheet>\n";
  if (!file) throw std::runtime_error("can't write " + path);
}

// Pictures that look the same share a place: gives for each the first one like it.
std::map<const Cooked*, const Cooked*> firstOfEach(const std::vector<const Cooked*>& pictures) {
  // Width and bytes are enough of a key: at four bytes a pixel the height follows from them. The
  // views copy nothing, so the pictures must outlive this map.
  std::map<std::pair<int, std::string_view>, const Cooked*> looks;
  std::map<const Cooked*, const Cooked*> first;
  for (const Cooked* c : pictures) {
    const std::string_view bytes(reinterpret_cast<const char*>(c->bytes.data()), c->bytes.size());
    first[c] = looks.emplace(std::pair(c->w, bytes), c).first->second;
  }
  return first;
}

// Packs a group into as few pages as it needs, named `name` and a number.
void writeGroup(const std::string& name, const std::vector<const Cooked*>& all, const std::string& out,
                Places& places) {
  const auto first = firstOfEach(all);
  std::vector<const Cooked*> members;
  for (const Cooked* c : all)
    if (first.at(c) == c) members.push_back(c);
  std::vector<stbrp_rect> left, usual;  // the large ones come first, among themselves
  for (int i = 0; i < int(members.size()); ++i) {
    // A picture 1020 wide takes 1024 with its edges and is still a usual one; from 1021 on it goes
    // to the larger pages.
    const int w = members[i]->w + 2 * edge, h = members[i]->h + 2 * edge;
    (std::max(w, h) > pageSize ? left : usual).push_back({i, w, h, 0, 0, 0});
  }
  int side = largestPage;
  for (int number = 1; !left.empty() || !usual.empty(); ++number) {
    if (left.empty()) {
      std::swap(left, usual);
      side = pageSize;
    }
    Page page;
    const auto packed = smallestPage(left, side, page.w, page.h);
    page.bytes.resize(size_t(page.w) * page.h * 4);
    const std::string file = "pages/" + name + std::to_string(number) + ".qoi";
    left.clear();
    for (const auto& r : packed) {
      if (!r.was_packed) {
        left.push_back({r.id, r.w, r.h, 0, 0, 0});
        continue;
      }
      copyWithEdge(page, *members[r.id], r.x + edge, r.y + edge);
      places[members[r.id]] = {file, r.x + edge, r.y + edge};
    }
    // A round that places nothing would repeat forever, so it ends here.
    if (left.size() == packed.size())
      throw std::runtime_error(members[left[0].id]->recipe->where + ": larger than a page");
    writeQoi(out + "/" + file, page);
  }
  for (const Cooked* c : all) places[c] = places.at(first.at(c));
}

}  // namespace

std::set<std::string> writePages(const std::string& room, const std::vector<Cooked>& pictures,
                                 const std::vector<std::string>& sheetNames, const std::string& out) {
  std::filesystem::create_directories(out + "/pages");
  Places places;
  std::map<std::string, std::vector<const Cooked*>> groups, sheets;
  for (const auto& sheet : sheetNames) sheets[sheet];
  for (const Cooked& c : pictures) {
    // A photo without bytes isn't written again, but it still gets a place and is named in the
    // result.
    if (!c.file.empty() && !c.bytes.empty()) writeJpeg(out + "/" + c.file, c);
    sheets[c.recipe->sheet].push_back(&c);
    if (c.recipe->photo) places[&c] = {c.file};
    else groups[c.recipe->pages].push_back(&c);
  }
  for (const auto& [group, members] : groups)
    writeGroup(group == room ? room : room + "-" + group, members, out, places);

  std::set<std::string> written;
  for (const auto& [picture, place] : places) written.insert(place.page);
  for (const auto& [sheet, members] : sheets) {
    writeSheet(out + "/" + sheet, members, places);
    written.insert(sheet);
  }
  return written;
}
