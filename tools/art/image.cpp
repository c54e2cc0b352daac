#include "image.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace {

// For each pixel of a line: which source pixels it takes, and how much of each.
struct Weights {
  int first = 0;
  std::vector<float> of;
};

double lanczos(double x) {
  constexpr double lobes = 3;
  if (x == 0) return 1;
  if (std::abs(x) >= lobes) return 0;
  const double p = M_PI * x;
  return lobes * std::sin(p) * std::sin(p / lobes) / (p * p);
}

std::vector<Weights> weights(double start, double length, int size, int limit) {
  const double step = length / size, spread = std::max(1.0, step);
  std::vector<Weights> all(size);
  for (int i = 0; i < size; ++i) {
    const double centre = start + (i + 0.5) * step;
    const int from = int(std::floor(centre - 3 * spread)), to = int(std::ceil(centre + 3 * spread));
    double sum = 0;
    for (int k = from; k < to; ++k) sum += lanczos((k + 0.5 - centre) / spread);
    all[i].first = std::clamp(from, 0, limit);
    for (int k = std::max(0, from); k < std::min(limit, to); ++k)
      all[i].of.push_back(float(lanczos((k + 0.5 - centre) / spread) / sum));
  }
  return all;
}

void add(Pixel& to, const Pixel& from, float weight) {
  to.r += from.r * weight;
  to.g += from.g * weight;
  to.b += from.b * weight;
  to.a += from.a * weight;
}

}  // namespace

Image readImage(const std::string& path) {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> file(IMG_Load(path.c_str()), SDL_FreeSurface);
  if (!file) throw std::runtime_error("can't read " + path + ": " + IMG_GetError());
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> s(
      SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  Image image(s->w, s->h);
  for (int y = 0; y < s->h; ++y) {
    const auto* in = static_cast<const unsigned char*>(s->pixels) + size_t(y) * s->pitch;
    for (int x = 0; x < s->w; ++x, in += 4) {
      const float a = in[3] / 255.f;
      image.at(x, y) = {in[0] / 255.f * a, in[1] / 255.f * a, in[2] / 255.f * a, a};
    }
  }
  return image;
}

Cut opaquePart(const Image& image) {
  int left = image.w, top = image.h, right = -1, bottom = -1;
  for (int y = 0; y < image.h; ++y)
    for (int x = 0; x < image.w; ++x)
      if (image.at(x, y).a > 0.02f) {
        left = std::min(left, x);
        right = std::max(right, x);
        top = std::min(top, y);
        bottom = std::max(bottom, y);
      }
  if (right < 0) return {0, 0, double(image.w), double(image.h)};
  return {double(left), double(top), double(right - left + 1), double(bottom - top + 1)};
}

bool isOpaque(const Image& image) {
  return std::all_of(image.pixels.begin(), image.pixels.end(), [](const Pixel& p) { return p.a > 0.99f; });
}

Image scaled(const Image& image, Cut cut, int w, int h) {
  const auto across = weights(cut.x, cut.w, w, image.w), down = weights(cut.y, cut.h, h, image.h);
  Image narrow(w, image.h), result(w, h);
  for (int y = 0; y < image.h; ++y)
    for (int x = 0; x < w; ++x)
      for (size_t k = 0; k < across[x].of.size(); ++k)
        add(narrow.at(x, y), image.at(across[x].first + int(k), y), across[x].of[k]);
  for (int y = 0; y < h; ++y)
    for (size_t k = 0; k < down[y].of.size(); ++k)
      for (int x = 0; x < w; ++x) add(result.at(x, y), narrow.at(x, down[y].first + int(k)), down[y].of[k]);
  for (auto& p : result.pixels) {
    p.a = std::clamp(p.a, 0.f, 1.f);
    p.r = std::clamp(p.r, 0.f, p.a);
    p.g = std::clamp(p.g, 0.f, p.a);
    p.b = std::clamp(p.b, 0.f, p.a);
  }
  return result;
}

void drawOver(Image& below, const Image& above) {
  for (size_t i = 0; i < below.pixels.size(); ++i) {
    Pixel p = above.pixels[i];
    add(p, below.pixels[i], 1 - p.a);
    below.pixels[i] = p;
  }
}

void clearBlack(Image& image) {
  for (Pixel& p : image.pixels) p.a = std::min(p.a, std::max({p.r, p.g, p.b}) * 4);
}

void maskWith(Image& image, const Image& mask) {
  for (size_t i = 0; i < image.pixels.size(); ++i) {
    Pixel p;
    add(p, image.pixels[i], mask.pixels[i].a);
    image.pixels[i] = p;
  }
}

static Image blurred(const Image& image, float radius) {
  const int reach = std::max(1, int(std::ceil(radius * 2)));
  std::vector<float> bell(2 * reach + 1);
  float sum = 0;
  for (int i = -reach; i <= reach; ++i) sum += bell[i + reach] = std::exp(-float(i * i) / (radius * radius));
  Image half(image.w, image.h), result(image.w, image.h);
  for (int y = 0; y < image.h; ++y)
    for (int x = 0; x < image.w; ++x)
      for (int i = std::max(-reach, -x); i <= std::min(reach, image.w - 1 - x); ++i)
        add(half.at(x, y), image.at(x + i, y), bell[i + reach] / sum);
  for (int y = 0; y < image.h; ++y)
    for (int i = std::max(-reach, -y); i <= std::min(reach, image.h - 1 - y); ++i)
      for (int x = 0; x < image.w; ++x) add(result.at(x, y), half.at(x, y + i), bell[i + reach] / sum);
  return result;
}

void sharpen(Image& image, float strength) {
  const auto light = [](const Pixel& p) { return 0.3f * p.r + 0.6f * p.g + 0.1f * p.b + 0.7f * p.a; };
  const Image soft = blurred(image, 1), before = image;
  for (int y = 1; y + 1 < image.h; ++y)
    for (int x = 1; x + 1 < image.w; ++x) {
      const Pixel* around[] = {&before.at(x - 1, y), &before.at(x + 1, y), &before.at(x, y - 1), &before.at(x, y + 1)};
      const float across = light(soft.at(x - 1, y)) + light(soft.at(x + 1, y));
      const float bend = across + light(soft.at(x, y - 1)) + light(soft.at(x, y + 1)) - 4 * light(soft.at(x, y));
      const Pixel* best = &before.at(x, y);
      for (const Pixel* p : around)
        if (bend < 0 ? light(*p) > light(*best) : light(*p) < light(*best)) best = p;
      const float share = strength * std::min(1.f, std::abs(bend) * 40);
      Pixel mixed;
      add(mixed, before.at(x, y), 1 - share);
      add(mixed, *best, share);
      image.at(x, y) = mixed;
    }
}

std::vector<unsigned char> toBytes(const Image& image) {
  std::vector<Pixel> out(image.pixels.size());
  std::vector<char> known(out.size());
  for (size_t i = 0; i < out.size(); ++i) {
    const Pixel& p = image.pixels[i];
    known[i] = p.a > 0.5f / 255;
    if (known[i]) out[i] = {p.r / p.a, p.g / p.a, p.b / p.a, p.a};
  }
  for (int pass = 0; pass < 3; ++pass) {  // colour spreads a pixel further in each
    const auto before = known;
    for (int y = 0; y < image.h; ++y)
      for (int x = 0; x < image.w; ++x) {
        const size_t i = size_t(y) * image.w + x;
        if (before[i]) continue;
        Pixel sum;
        int count = 0;
        for (int v = std::max(0, y - 1); v <= std::min(image.h - 1, y + 1); ++v)
          for (int u = std::max(0, x - 1); u <= std::min(image.w - 1, x + 1); ++u)
            if (const size_t k = size_t(v) * image.w + u; before[k]) {
              add(sum, out[k], 1);
              ++count;
            }
        if (!count) continue;
        out[i] = {sum.r / count, sum.g / count, sum.b / count, 0};
        known[i] = 1;
      }
  }
  std::vector<unsigned char> bytes(out.size() * 4);
  const auto byte = [](float v) { return (unsigned char)(std::clamp(v, 0.f, 1.f) * 255 + 0.5f); };
  for (size_t i = 0; i < out.size(); ++i) {
    bytes[i * 4] = byte(out[i].r);
    bytes[i * 4 + 1] = byte(out[i].g);
    bytes[i * 4 + 2] = byte(out[i].b);
    bytes[i * 4 + 3] = byte(out[i].a);
  }
  return bytes;
}
