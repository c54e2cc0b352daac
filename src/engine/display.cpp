// The screen: how the game's units fit the frame, and pictures of it.
#include <SDL.h>
#include <SDL_image.h>

#include "director.h"
#include "painter.h"

Display Display::fit(Size frame) {
  const bool fits = frame.width > 0 && frame.width * 3 <= frame.height * 2 && frame.width * 9 >= frame.height * 5;
  if (!fits) frame = {640, 960};
  const float scale = frame.width / 640;
  return {.size = frame,
          .width = frame.width,
          .height = frame.height,
          .UIScale = scale,
          .PreferredUISize = frame * (1 / scale)};
}

void Director::setWindow(Size pixels) {
  if (pixels.width > 0 && pixels.height > 0) window_ = pixels;
}

// Fits the whole screen into the window, evenly scaled and in the middle.
Transform Director::screenToPixels(Size pixels) const {
  const float scale = std::min(pixels.width / display_.width, pixels.height / display_.height);
  const float left = std::round((pixels.width - display_.width * scale) / 2);
  const float top = std::round((pixels.height - display_.height * scale) / 2);
  return {scale, 0, 0, -scale, left, top + display_.height * scale};
}

Point Director::windowToScreen(Point pixels) const { return screenToPixels(window_).inverse().apply(pixels); }

namespace {
// Draws nothing: it only sees which pictures are needed.
class Reader : public Canvas {
 public:
  Reader(const Area& area, const Texture& first) : area_(area), first_(first) {}
  Area area() const override { return area_; }
  void start() override {}
  void setClip(const Area&) override {}
  void draw(const Brush& brush, std::span<const Stamp>) override {
    if (brush.texture && brush.texture != &first_) brush.texture->read();
  }
  void beginMask(const Area&, bool) override {}
  void endMask(const Brush& brush, const Stamp&, bool) override { draw(brush, {}); }
  void finish() override {}
  const std::vector<Area>& changed() const override { return none_; }

 private:
  Area area_;
  const Texture& first_;
  std::vector<Area> none_;
};
}  // namespace

void Director::visit(Canvas& canvas) {
  if (!scene_) return;
  const Area area = canvas.area();
  Painter painter(canvas, screenToPixels({float(area.width), float(area.height)}));
  painter.pushClip({0, 0, display_.width, display_.height});
  scene_->visit(painter);
  painter.popClip();
}

void Director::draw(Canvas& canvas) {
  canvas.start();
  drawing_ = &canvas;
  visit(canvas);
  canvas.finish();
  drawing_ = nullptr;
}

void Director::readWith(const Texture& first) {
  if (!drawing_) return;
  Reader reader(std::exchange(drawing_, nullptr)->area(), first);
  visit(reader);
}

bool Director::savePicture(const std::string& path, Size pixels) {
  if (pixels == Size{}) pixels = window_;
  auto* surface = SDL_CreateRGBSurfaceWithFormat(0, int(pixels.width), int(pixels.height), 32, SDL_PIXELFORMAT_RGB888);
  if (!surface) return false;
  const auto canvas = Canvas::on(surface);
  for (int pass = 0; pass < 2; ++pass) draw(*canvas);  // texts are at their sharpest when drawn twice at one scale
  const bool saved = IMG_SavePNG(surface, path.c_str()) == 0;
  if (!saved) warn("can't save {}: {}", path, SDL_GetError());
  SDL_FreeSurface(surface);
  return saved;
}
