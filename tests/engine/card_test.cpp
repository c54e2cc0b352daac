#include "easel.h"
#include "label.h"

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/lsan_interface.h>
#endif

namespace {
// OpenGL without a screen. Its drivers keep memory to the end of the process, which isn't ours to judge.
struct Card {
#if defined(__SANITIZE_ADDRESS__)
  __lsan::ScopedDisabler quiet;
#endif
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  Card() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return;
    window = SDL_CreateWindow("", 0, 0, 640, 960, SDL_WINDOW_HIDDEN);
    if (window) renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
  }
  ~Card() {
    Texture::forgetCards();
    if (renderer) SDL_DestroyRenderer(renderer);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

// A graphics card gives the same picture as the processor.
TEST_F(Easel, DrawsAlikeOnACard) {
  Card card;
  if (!card.renderer) GTEST_SKIP() << "no OpenGL: " << SDL_GetError();
  auto shades =
      frame(80, 80, [](int x, int y) { return 0xff000000 | uint32_t(x * 3) << 16 | uint32_t(y * 3) << 8 | 0x40; });
  shades->left = shades->top = shades->right = shades->bottom = 20;
  put(shades, {100, 100});
  put(shades, {220, 100}).setScale(0.4f);
  put(shades, {320, 100}).setOpacity(100);
  put(shades, {420, 100}).setGrey(true);
  put(shades, {520, 100}).setFlip(true);
  put(plain(100, 60, 0x303030), {100, 140}).setBlend(Blend::add);
  put<NineSlice>(shades, {300, 300}).setSize({400, 130});
  scene->add<ColorLayer>(Size{640, 100}, Color{0, 80, 200}, 90).setPosition(0, 250);
  scene->add<Label>("深海女王", TextStyle{.size = 40, .outline = Color{255, 0, 0}}).setPosition(300, 420);
  for (int i = 0; i < 4; ++i) {
    auto& clip = scene->add<Clip>("");
    clip.mask().setFrame(disc(90));
    clip.setPosition(float(100 + i * 140), 600);
    clip.setInverted(i % 2);
    clip.setRotation(i > 1 ? 30 : 0);
    put(shades, {0, 0}, &clip);
    auto& inner = clip.add<Clip>("");
    inner.mask().setFrame(disc(40));
    put(plain(60, 60, 0xffffff), {10, 0}, &inner);
  }
  const auto cardCanvas = Canvas::on(card.renderer);
  auto* other = SDL_DuplicateSurface(surface);
  for (float moved : {0.f, 60.f}) {
    scene->setPosition(0, moved);
    for (int pass = 0; pass < 2; ++pass) draw();  // texts are sharp now
    director.draw(*cardCanvas);
    SDL_RenderReadPixels(card.renderer, nullptr, other->format->format, other->pixels, other->pitch);
    int different = 0;
    for (int y = 0; y < 960; ++y)
      for (int x = 0; x < 640; ++x) {
        const uint32_t a = pixel(surface, x, y), b = pixel(other, x, y);
        if (std::abs(redOf(a) - redOf(b)) > 12 || std::abs(blueOf(a) - blueOf(b)) > 12) ++different;
      }
    EXPECT_LT(different, 640 * 960 / 500) << "only the edges of what is turned are softer";
    director.draw(*cardCanvas);
    EXPECT_TRUE(cardCanvas->changed().empty()) << "the screen shows it already";
  }
  SDL_FreeSurface(other);
}
}  // namespace
