#include "frames.h"

#include <SDL.h>

#include <charconv>
#include <pugixml.hpp>

#include "canvas.h"
#include "director.h"
#include "files.h"
#include "label.h"
#include "painter.h"
#include "picture.h"
#include "pixels.h"

namespace {
using pixels::row;

std::unordered_set<Texture*>& textures() {
  static auto& all = *new std::unordered_set<Texture*>;  // outlives every texture
  return all;
}

SDL_Surface* halved(SDL_Surface* from) {
  using namespace pixels;
  auto* to = newSurface((from->w + 1) / 2, (from->h + 1) / 2);
  for (int y = 0; y < to->h; ++y) {
    const uint32_t *a = row(from, 2 * y), *b = row(from, std::min(2 * y + 1, from->h - 1));
    uint32_t* out = row(to, y);
    for (int x = 0; x < to->w; ++x) {
      const int x0 = 2 * x, x1 = std::min(x0 + 1, from->w - 1);
      const uint32_t quad[4] = {a[x0], a[x1], b[x0], b[x1]};
      const Bytes four = load(quad);
      const Words pair = low(four) + high(four);
      const Words all = (pair + __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 0, 1, 2, 3) + 2) >> 2;
      uint32_t pixel[4];
      store(pixel, pack(all, all));
      out[x] = pixel[0];
    }
  }
  return to;
}

SDL_Surface* greyed(SDL_Surface* from) {
  auto* to = SDL_DuplicateSurface(from);
  for (int y = 0; y < to->h; ++y) pixels::grey(row(to, y), to->w);
  return to;
}

// "2,2,200,200"
std::optional<std::array<float, 4>> fourNumbers(const char* text) {
  std::array<float, 4> all;
  const char* end = text + std::strlen(text);
  for (size_t i = 0; i < 4; ++i) {
    const auto [next, error] = std::from_chars(text, end, all[i]);
    if (error != std::errc() || !std::isfinite(all[i]) || (i < 3 ? *next != ',' : next != end)) return std::nullopt;
    text = next + 1;
  }
  return all;
}

// A picture may have a sheet of its own beside its name ("ground/deck.jpg"): it needs no loading, and goes with its
// last user.
std::string sheetBeside(std::string_view picture) {
  return std::string(picture.substr(0, picture.rfind('.'))) + ".plist";
}
}  // namespace

Texture::Texture() {
  static uint64_t last = 0;
  number_ = ++last;
  textures().insert(this);
}

Texture::~Texture() {
  textures().erase(this);
  if (reading_.valid()) SDL_FreeSurface(reading_.get());
  for (auto* s : levels_) freeLater(s);
  for (auto& [key, card] : cards_) SDL_DestroyTexture(card);
}

size_t Texture::alive() { return textures().size(); }

void Texture::logTexture() {
  size_t texts = 0;
  for (const auto* texture : textures()) {
    const size_t bytes = texture->bytes();
    if (texture->path_.empty()) texts += bytes;
    else if (bytes) print("{:8} kB {}", bytes / 1024, texture->path_);
  }
  print("{:8} kB of texts", texts / 1024);
}

size_t Texture::bytes() const {
  size_t sum = 0;
  for (auto* s : levels_) sum += size_t(s->pitch) * s->h;
  return sum;
}

void Texture::forgetCards() {
  for (auto* t : textures()) {
    for (auto& [key, card] : t->cards_) SDL_DestroyTexture(card);
    t->cards_.clear();
  }
}

Size Texture::size() {
  const auto* whole = pixels();
  return {float(whole->w), float(whole->h)};
}

void Texture::read() {
  if (!levels_.empty() || reading_.valid()) return;
  reading_ = std::async(std::launch::async, [path = path_] {
    auto* picture = readPicture(path);
    SDL_TLSCleanup();  // its word on a broken picture
    return picture;
  });
}

SDL_Surface* Texture::pixels(int level) {
  if (levels_.empty()) director().readWith(*this);
  if (levels_.empty()) levels_ = {reading_.valid() ? reading_.get() : readPicture(path_)};
  while (int(levels_.size()) <= level) levels_.push_back(halved(levels_.back()));
  return levels_[level];
}

SDL_Texture* Texture::card(SDL_Renderer* renderer, int level, bool grey) {
  auto& card = cards_[{level, grey}];
  if (card) return card;
  auto* from = pixels(level);
  auto* colourless = grey ? greyed(from) : nullptr;
  card = SDL_CreateTextureFromSurface(renderer, grey ? colourless : from);
  SDL_FreeSurface(colourless);
  return card;
}

std::shared_ptr<Texture> Frames::texture(const std::string& path) {
  auto& known = textures_[path];
  auto texture = known.lock();
  if (!texture) known = texture = std::make_shared<Texture>(path);
  return texture;
}

std::vector<Frame> Frames::read(const std::string& sheet) {
  const auto text = files().read(sheet);
  pugi::xml_document document;
  const auto result = text ? document.load_buffer(text->data(), text->size()) : pugi::xml_parse_result{};
  if (!text || !result) {
    warnOnce("sheet {}: {}", sheet, text ? result.description() : "not found");
    return {};
  }
  std::vector<Frame> all;
  for (auto f : document.child("sheet").children("f")) {
    const auto r = fourNumbers(f.attribute("r").value());
    const float scale = f.attribute("s").as_float(1);
    if (!r || (*r)[0] < 0 || (*r)[1] < 0 || (*r)[2] <= 0 || (*r)[3] <= 0 || !(scale > 0)) {
      warnOnce("sheet {}: frame \"{}\" has no usable place", sheet, f.attribute("n").value());
      continue;
    }
    Frame frame{f.attribute("n").value(), texture(f.attribute("t").value()), {(*r)[0], (*r)[1], (*r)[2], (*r)[3]}};
    frame.size = {frame.pixels.width / scale, frame.pixels.height / scale};
    if (auto c = fourNumbers(f.attribute("c").value()))
      std::tie(frame.left, frame.top, frame.right, frame.bottom) = std::tie((*c)[0], (*c)[1], (*c)[2], (*c)[3]);
    all.push_back(std::move(frame));
  }
  return all;
}

bool Frames::load(const std::string& sheet) {
  if (loaded(sheet)) return true;
  auto all = read(sheet);
  if (all.empty()) return false;
  auto& names = sheets_[sheet];
  for (auto& frame : all) {
    auto& place = frames_[frame.name];
    if (place) {
      warnOnce("sheet {}: frame \"{}\" is in another sheet, too", sheet, frame.name);
      continue;
    }
    names.push_back(frame.name);
    place = std::make_shared<Frame>(std::move(frame));
  }
  return true;
}

void Frames::remove(const std::string& sheet) {
  const auto found = sheets_.find(sheet);
  if (found == sheets_.end()) return;
  for (auto& name : found->second) frames_.erase(name);
  sheets_.erase(found);
}

void Frames::removeUnused() {
  std::vector<std::string> unused;
  for (auto& [sheet, names] : sheets_)
    if (!seen(sheet)) unused.push_back(sheet);
  for (auto& sheet : unused) remove(sheet);
  std::erase_if(textures_, [](auto& t) { return t.second.expired(); });
  std::erase_if(files_, [](auto& f) { return f.second.expired(); });
  std::erase_if(placeholders_, [](auto& p) { return p.second.use_count() == 1; });
}

bool Frames::loaded(const std::string& sheet) const { return sheets_.contains(sheet); }

bool Frames::seen(const std::string& sheet) const {
  const auto found = sheets_.find(sheet);
  return found != sheets_.end() &&
         std::ranges::any_of(found->second, [this](auto& name) { return frames_.at(name).use_count() > 1; });
}

std::shared_ptr<const Frame> Frames::find(std::string_view name) const {
  const auto found = frames_.find(std::string(name));
  return found == frames_.end() ? nullptr : found->second;
}

std::shared_ptr<const Frame> Frames::orPlaceholder(std::string_view name) {
  if (auto frame = find(name)) return frame;
  if (files().exists(sheetBeside(name))) return file(std::string(name));
  warnOnce("frame \"{}\" isn't loaded", name);
  return placeholder(std::string(name));
}

std::shared_ptr<const Frame> Frames::placeholder(const std::string& name) {
  auto& known = placeholders_[name];
  if (known) return known;
  const Size size{96, 96};
  auto* surface = newSurface(int(size.width) * 2, int(size.height) * 2);
  auto plate = std::make_shared<ColorLayer>(size, Color::hex(0xc05a9a));
  plate->add<ColorLayer>(Size{92, 92}, Color::hex(0x3a2038)).setPosition(2, 2);
  auto& text = plate->add<Label>(name, TextStyle{.size = 13});
  text.setWrap(88);
  text.setPosition(48, 48);
  const auto canvas = Canvas::on(surface);
  canvas->start();
  {
    Painter painter(*canvas, {2, 0, 0, -2, 0, 2 * size.height});
    plate->visit(painter);
  }
  canvas->finish();
  Frame frame{name, std::make_shared<Texture>(surface), {0, 0, 2 * size.width, 2 * size.height}, size};
  return known = std::make_shared<Frame>(std::move(frame));
}

std::shared_ptr<const Frame> Frames::file(const std::string& path) {
  if (auto known = files_[path].lock()) return known;
  if (auto packed = find(path)) return packed;
  if (const auto sheet = sheetBeside(path); files().exists(sheet))
    for (auto& packed : read(sheet)) {
      if (packed.name != path) continue;
      auto frame = std::make_shared<const Frame>(std::move(packed));
      files_[path] = frame;
      return frame;
    }
  if (!files().exists(path)) {
    warnOnce("picture {}: not found", path);
    return placeholder(path);
  }
  auto picture = texture(path);
  const Size size = picture->size();
  auto frame = std::make_shared<const Frame>(Frame{path, picture, {0, 0, size.width, size.height}, size});
  files_[path] = frame;
  return frame;
}

int Frames::countIn(const std::string& sheet) {
  const auto found = sheets_.find(sheet);
  return int(found == sheets_.end() ? read(sheet).size() : found->second.size());
}

Frames& frames() { return director().frames; }
