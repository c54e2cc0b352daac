#include "picture.h"

#include <SDL_image.h>
#include <malloc.h>
#include <sys/mman.h>

#include "files.h"
#include "log.h"
#include "pixels.h"

namespace {
using pixels::row;

std::vector<SDL_Surface*>& spent() {
  static auto& all = *new std::vector<SDL_Surface*>;  // outlives every texture
  return all;
}

SDL_Surface* dullPixel() {
  auto* s = newSurface(1, 1);
  *row(s, 0) = pixels::solid(110, 60, 100, 140);
  return s;
}

// Small files may hold pictures that take all memory, so the size is read before the picture is, from its
// header.
std::optional<std::pair<int, int>> measured(std::string_view bytes) {
  const auto two = [&](size_t at) {
    return at + 2 <= bytes.size() ? uint8_t(bytes[at]) << 8 | uint8_t(bytes[at + 1]) : 0;
  };
  if (bytes.starts_with("\x89PNG") && !two(16) && !two(20)) return std::pair{two(18), two(22)};
  if (bytes.starts_with("qoif") && !two(4) && !two(8)) return std::pair{two(6), two(10)};
  if (!bytes.starts_with("\xff\xd8")) return {};
  for (size_t at = 2; two(at) >= 0xff01;) {
    const int mark = two(at) & 0xff;
    if (mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc)
      return std::pair{two(at + 7), two(at + 5)};
    at += mark == 0xff ? 1 : 2 + size_t(two(at + 2));  // bytes of 0xff may fill up
  }
  return {};
}

// Our own pages, the largest pictures: read in one go, in half the time and memory that a general reader takes.
SDL_Surface* readQoi(std::string_view bytes, int width, int height) {
  auto* picture = newSurface(width, height);
  if (!picture) return nullptr;
  struct Colour {
    uint8_t r = 0, g = 0, b = 0, a = 0;
  };
  Colour seen[64], c{.a = 255};
  uint32_t pixel = 0xff000000;
  size_t run = 0, at = 14;
  const auto next = [&] { return at < bytes.size() ? uint8_t(bytes[at++]) : uint8_t(0); };
  const auto read = [&](uint8_t tag) {
    if (tag >= 0xc0 && tag < 0xfe) {
      run = tag & 63;
    } else if (tag >= 0xfe) {
      c.r = next();
      c.g = next();
      c.b = next();
      if (tag == 0xff) c.a = next();
    } else if (tag >= 0x80) {
      const int green = (tag & 63) - 32, others = next();
      c.r += green - 8 + (others >> 4);
      c.g += green;
      c.b += green - 8 + (others & 15);
    } else if (tag >= 0x40) {
      c.r += (tag >> 4 & 3) - 2;
      c.g += (tag >> 2 & 3) - 2;
      c.b += (tag & 3) - 2;
    } else {
      c = seen[tag];
    }
    seen[(c.r * 3 + c.g * 5 + c.b * 7 + c.a * 11) % 64] = c;
    pixel = pixels::solid(c.r, c.g, c.b, c.a);
  };
  for (int y = 0; y < height; ++y)
    for (auto *out = row(picture, y), *end = out + width; out < end; ++out) {
      run ? void(--run) : read(next());
      *out = pixel;
    }
  return picture;
}

SDL_Surface* read(const std::string& name) {
  constexpr int kLargest = 8192;
  size_t length = 0;
  const std::unique_ptr<void, decltype(&SDL_free)> file(SDL_LoadFile(files().find(name).c_str(), &length), SDL_free);
  if (!file) {
    SDL_SetError("not found");
    return nullptr;
  }
  const std::string_view bytes(static_cast<const char*>(file.get()), length);
  const auto size = measured(bytes);
  if (!size) {
    SDL_SetError("neither PNG, JPEG nor QOI");
    return nullptr;
  }
  const auto [width, height] = *size;
  if (width > kLargest || height > kLargest) {
    SDL_SetError("%d x %d pixels", width, height);
    return nullptr;
  }
  if (bytes.starts_with("qoif")) return readQoi(bytes, width, height);
  SDL_Surface* as = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
  if (!as) return nullptr;
  auto* picture = SDL_ConvertSurfaceFormat(as, SDL_PIXELFORMAT_ARGB8888, 0);
  SDL_FreeSurface(as);
  for (int y = 0; picture && y < picture->h; ++y) pixels::premultiply(row(picture, y), picture->w);
  return picture;
}

// Memory comes from the system page by page as it is first written to. For a picture in small pages that takes longer
// than all the rest of reading it, so large blocks get large pages.
void* allocate(size_t bytes) {
  constexpr size_t kPage = 2 << 20;
  const size_t whole = (bytes + kPage - 1) / kPage * kPage;
  if (whole - bytes <= whole / 8) bytes = whole;
  if (bytes < kPage) return std::malloc(bytes);
  void* block = nullptr;
  if (posix_memalign(&block, kPage, bytes)) return nullptr;  // std::aligned_alloc takes only whole pages
  madvise(block, bytes, MADV_HUGEPAGE);
  return block;
}
}  // namespace

void freeLater(SDL_Surface* picture) {
  if (picture) spent().push_back(picture);
}

void freeSome() {
  constexpr size_t kBytes = 4 << 20;
  for (size_t freed = 0; freed < kBytes && !spent().empty(); spent().pop_back()) {
    auto* picture = spent().back();
    freed += size_t(picture->pitch) * size_t(picture->h);
    SDL_FreeSurface(picture);
  }
}

void returnLargeBlocks() {
  mallopt(M_MMAP_THRESHOLD, 128 << 10);
  mallopt(M_ARENA_MAX, 2);
  SDL_SetMemoryFunctions(allocate, std::calloc, std::realloc, std::free);
}

SDL_Surface* newSurface(int width, int height) {
  return SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
}

SDL_Surface* readPicture(const std::string& name) {
  static const int formats = IMG_Init(IMG_INIT_JPG | IMG_INIT_PNG);  // once, not by several threads
  (void)formats;
  if (auto* picture = read(name)) return picture;
  warnOnce("picture {}: {}", name, SDL_GetError());
  return dullPixel();
}
