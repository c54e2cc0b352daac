// A director whose screen is drawn into memory, to look at single pixels; and small pictures to draw.
#pragma once
#include <SDL.h>
#include <gtest/gtest.h>

#include "director.h"
#include "painter.h"

struct Easel : testing::Test {
  Director director{{640, 960}};
  std::shared_ptr<Scene> scene = std::make_shared<Scene>();
  SDL_Surface* surface = nullptr;
  std::unique_ptr<Canvas> canvas;

  Easel() {
    director.replaceScene(scene);
    resize(640, 960);
  }
  ~Easel() override { SDL_FreeSurface(surface); }
  void resize(int width, int height) {
    SDL_FreeSurface(surface);
    surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
    canvas = Canvas::on(surface);
  }
  void draw() { director.draw(*canvas); }
  static uint32_t& pixel(SDL_Surface* s, int x, int y) {
    return static_cast<uint32_t*>(s->pixels)[y * s->pitch / 4 + x];
  }
  // The colour at a place on the screen.
  uint32_t at(Point screen) const {
    const Point p = director.screenToPixels({float(surface->w), float(surface->h)}).apply(screen);
    return pixel(surface, int(p.x), int(p.y)) & 0xffffff;
  }
  static int redOf(uint32_t color) { return int(color >> 16 & 255); }
  static int blueOf(uint32_t color) { return int(color & 255); }

  // A picture made by a function of the pixel, which gives ARGB with its colours multiplied by the alpha.
  template <class F> static std::shared_ptr<Frame> frame(int width, int height, F color) {
    auto* s = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) pixel(s, x, y) = color(x, y);
    const Size size{float(width), float(height)};
    return std::make_shared<Frame>(Frame{"made", std::make_shared<Texture>(s), {0, 0, size.width, size.height}, size});
  }
  static std::shared_ptr<Frame> plain(int width, int height, uint32_t color) {
    return frame(width, height, [=](int, int) { return 0xff000000 | color; });
  }
  static std::shared_ptr<Frame> disc(int size) {
    return frame(size, size, [=](int x, int y) {
      const float middle = float(size) / 2;
      return std::hypot(float(x) + 0.5f - middle, float(y) + 0.5f - middle) < middle ? 0xffffffff : 0;
    });
  }
  template <class T = Sprite> T& put(std::shared_ptr<Frame> picture, Point place, Node* parent = nullptr) {
    T& node = (parent ? *parent : *scene).template add<T>();
    node.setFrame(std::move(picture));
    node.setPosition(place);
    return node;
  }
};
