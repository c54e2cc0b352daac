// How fast the engine draws, against plain SDL drawing the same picture in the same run; and how soon and how small it
// starts. `drawing card` does the same on the graphics card, where there is one.
#include <SDL.h>
#include <SDL_image.h>

#include <fstream>

#include "director.h"
#include "files.h"
#include "label.h"
#include "painter.h"
#include "particles.h"
#include "platform.h"
#include "window.h"

namespace {
using SteadyClock = std::chrono::steady_clock;
double since(SteadyClock::time_point start) {
  return std::chrono::duration<double, std::milli>(SteadyClock::now() - start).count();
}

constexpr int width = 640, height = 960, cell = 48, cells = 8;

// A sheet of soft balls of many colours, with plain (not multiplied) colours as SDL wants them.
SDL_Surface* balls() {
  // One cell for each ball, 8 by 8 of them, so the sheet is 384 pixels square.
  auto* s = SDL_CreateRGBSurfaceWithFormat(0, cell * cells, cell * cells, 32, SDL_PIXELFORMAT_ARGB8888);
  for (int y = 0; y < s->h; ++y)
    for (int x = 0; x < s->w; ++x) {
      // 23.5 is the middle of a cell whose pixels are numbered 0 to 47.
      const float far = std::hypot(float(x % cell) - 23.5f, float(y % cell) - 23.5f);
      // Opaque up to 22 pixels from the middle, gone at 23, and linear between: at 22.5 the alpha
      // is 127. This soft edge makes both sides really blend.
      const auto alpha = uint32_t(std::clamp(23.f - far, 0.f, 1.f) * 255);
      // The column sets red and the row green, each from 40 to 250. Blue falls outwards, and even
      // in a cell's corner, 33.2 pixels away, it is still about 34, so the conversion to unsigned
      // never meets a negative number.
      const uint32_t color = (x / cell * 30 + 40) << 16 | (y / cell * 30 + 40) << 8 | uint32_t(200 - far * 5);
      // The pitch is in bytes and the pixels are four bytes each, hence the division.
      static_cast<uint32_t*>(s->pixels)[y * s->pitch / 4 + x] = alpha << 24 | color;
    }
  return s;
}

// Where the ball with this number is in this frame, in whole pixels, so that both draw the same.
Point place(int i, int frame) {
  // The remainders keep the whole ball on the screen. Ball 4 in frame 10 is at x = (148 + 20) %
  // 592 = 168 and y = (364 + 50) % 912 = 414, with y counted from the top.
  return {float((i * 37 + frame * (1 + i % 3)) % (width - cell)),
          float((i * 91 + frame * (1 + i % 5)) % (height - cell))};
}

// The least time of many rounds: what else the machine does only adds to it.
struct Best {
  // Starts above any time that will be measured, so the first round replaces it.
  double plain = 1e9, ours = 1e9;
};

// Holds the two contestants. On the processor, SDL draws into plain_ and the engine into ours_, so
// the pictures can be compared afterwards. On the card both share one renderer on a hidden window,
// and there is nothing to compare.
class Stage {
 public:
  explicit Stage(bool card) {
    if (card) {
      // SDL reads this hint when it creates the renderer, so it has to be set first. Gathered
      // draws are then pushed out by finish(), inside the timed part.
      SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
      window_ = SDL_CreateWindow("bench", 0, 0, width, height, SDL_WINDOW_HIDDEN);
      renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED);
      canvas_ = Canvas::on(renderer_);
    } else {
      plain_ = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
      ours_ = SDL_DuplicateSurface(plain_);
      renderer_ = SDL_CreateSoftwareRenderer(plain_);
      canvas_ = Canvas::on(ours_);
    }
    SDL_RendererInfo info;
    SDL_GetRendererInfo(renderer_, &info);
    fmt::print("SDL's renderer: {}\n\n", info.name);
    auto* pixels = balls();
    sheet_ = SDL_CreateTextureFromSurface(renderer_, pixels);
    SDL_SetTextureBlendMode(sheet_, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(sheet_, SDL_ScaleModeLinear);
    // The engine takes its sheet from a file, so the same pixels are written out for it, and
    // files() is pointed at the folder they went to. The destructor removes the file.
    IMG_SavePNG(pixels, "balls.png");
    SDL_FreeSurface(pixels);
    files().init(std::filesystem::current_path(), std::filesystem::current_path());
    texture_ = std::make_shared<Texture>("balls.png");
  }
  ~Stage() {
    // What was made on the renderer has to go before it does. SDL_DestroyRenderer also frees
    // sheet_, which is why that isn't destroyed here.
    canvas_.reset();
    Texture::forgetCards();
    SDL_DestroyRenderer(renderer_);
    if (window_) SDL_DestroyWindow(window_);
    // On the card both are null, which SDL_FreeSurface accepts.
    for (auto* s : {plain_, ours_}) SDL_FreeSurface(s);
    std::filesystem::remove("balls.png");
  }

  // Each sprite has a frame of its own but shares the one texture, as SDL's copies share one
  // sheet.
  void sprites(int count) {
    auto& layer = scene().add<Node>();
    std::vector<Sprite*> all;
    for (int i = 0; i < count; ++i) {
      Frame frame{"", texture_, from(i), {cell, cell}};
      all.push_back(&layer.add<Sprite>());
      all.back()->setFrame(std::make_shared<Frame>(frame));
      // Positions then mean a corner, as they do in SDL's rectangles, and not the middle of the
      // ball.
      all.back()->setAnchor(anchor::bottomLeft);
    }
    const Best best = race(
        [&](int frame) {
          for (int i = 0; i < count; ++i) {
            const Point p = place(i, frame);
            const Rect f = from(i);
            const SDL_Rect source{int(f.x), int(f.y), cell, cell};
            const SDL_FRect to{p.x, p.y, cell, cell};
            SDL_RenderCopyF(renderer_, sheet_, &source, &to);
          }
        },
        [&](int frame) {
          for (int i = 0; i < count; ++i) {
            const Point p = place(i, frame);
            // The engine counts y from the bottom and SDL from the top: a ball whose top is at 0
            // gets its lower edge at 960 - 48 = 912.
            all[i]->setPosition(p.x, height - cell - p.y);
          }
        });
    // Both sides drew round 39 last, so the pixels compared are of the same moment.
    fmt::print(
        "{:6} moving sprites: {:6.2f} ms, plain SDL {:6.2f} ms, ratio {:.2f} (at most 1.25), draws {}, differing "
        "pixels {}\n",
        count, best.ours, best.plain, best.ours / best.plain, draws(), difference());
  }

  void labels(int count) {
    auto& root = scene();
    for (int i = 0; i < count; ++i) {
      auto& label = root.add<Label>(fmt::format("战力 {}", 1000 + i));
      // Eight in a row, 80 apart, with rows 20 apart: label 9 is at 120, 40.
      label.setPosition(float(i % 8 * 80 + 40), float(i / 8 * 20 + 20));
    }
    // These frames let the labels be rendered before the count is taken, so the number printed is
    // only of those rendered again while nothing changed.
    frame();
    frame();
    const size_t before = Label::rendered();
    double best = 1e9;
    for (int i = 0; i < 50; ++i) best = std::min(best, frame());
    fmt::print("{:6} labels: {:.2f} ms a frame, rendered again: {}\n", count, best, Label::rendered() - before);
  }

  // What a frame costs more than that of an empty scene, with as many under way as ever will be.
  void particles() {
    const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    // This sets files() up anew for the game's content and nothing puts it back, so whatever
    // counts on the constructor's folder has to be measured earlier.
    files().init(build / "content", std::filesystem::current_path());
    if (!frames().load("newCcbResources/common3.plist")) return;
    const struct {
      const char* file;
      Point at;
    } kinds[] = {{"map_anim/particle_rain01.plist", {320, 1010}},   {"map_anim/particle_snow01.plist", {320, 1010}},
                 {"map_anim/particle_leaves01.plist", {320, 1010}}, {"map_anim/particle_fog01.plist", {640, 0}},
                 {"map_anim/particle_firefly01.plist", {320, 50}},  {"common/yellow_star_tail.plist", {320, 480}}};
    scene();
    // Steps as long as those of the measurement below, so the cost of stepping an empty scene is
    // subtracted too.
    const double empty = leastFrame(1. / 30);
    for (auto& [file, at] : kinds) {
      // A fresh scene for each kind, or the costs would add up.
      auto& node = scene().add<Particles>(file);
      node.setPosition(at);
      // Twenty seconds of play in 600 steps, untimed, so that the particles have built up before
      // they are measured.
      for (int i = 0; i < 20 * 30; ++i) director_.step(1. / 30);
      fmt::print("{:4} of {}: {:.2f} ms a frame (below 0.75)\n", node.count(), file, leastFrame(1. / 30) - empty);
    }
  }

  // What a frame costs more than that of an empty scene when there is nothing to see of so many sprites.
  void unseen(int count) {
    scene();
    const double empty = leastFrame();
    auto& layer = scene().add<Node>();
    for (int i = 0; i < count; ++i) {
      auto& sprite = layer.add<Sprite>();
      sprite.setFrame(std::make_shared<Frame>(Frame{"", texture_, from(i), {cell, cell}}));
    }
    // The sprites all sit at the layer's origin and are 48 wide, so 500 to the left puts every one
    // outside.
    layer.setPosition(-500, 0);
    const double off = leastFrame();
    layer.setPosition(0, 0);
    layer.setVisible(false);
    const double hidden = leastFrame();
    fmt::print("{:6} sprites that can't be seen: off the screen {:+.0f} us, hidden {:+.0f} us a frame\n", count,
               (off - empty) * 1000, (hidden - empty) * 1000);
  }

 private:
  // Cells are taken row by row and start over after 64: number 10 is column 2 of row 1, at 96, 48.
  static Rect from(int i) { return {float(i % cells * cell), float(i / cells % cells * cell), cell, cell}; }

  // Puts a new empty scene in place of the last one. The reference outlives this function only
  // because the director holds the scene, so it must not be used after the next call.
  Scene& scene() {
    auto fresh = std::make_shared<Scene>();
    director_.replaceScene(fresh);
    director_.step(0);
    return *fresh;
  }

  void finish() {
    SDL_RenderFlush(renderer_);
    uint32_t pixel;
    const SDL_Rect corner{0, 0, 1, 1};
    // Drawing on a card goes on after the calls return. Reading a pixel back can't finish before
    // the drawing has, so without it only the handing over of commands would be timed.
    if (window_) SDL_RenderReadPixels(renderer_, &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);  // waits for the card
  }

  // Draws without stepping, so nothing moves unless the caller moves it.
  double frame() {
    const auto start = SteadyClock::now();
    director_.draw(*canvas_);
    finish();
    return since(start);
  }

  // Of many, with what moves in that many seconds.
  double leastFrame(double seconds = 0) {
    double best = 1e9;
    for (int i = 0; i < 200; ++i) {
      // Has its own start, because frame() times only the drawing and the step belongs to the cost
      // here.
      const auto start = SteadyClock::now();
      if (seconds > 0) director_.step(seconds);
      frame();
      best = std::min(best, since(start));
    }
    return best;
  }

  // The two take turns within each round, so that a slow spell of the machine hits both. Moving
  // the sprites counts as the engine's time, just as working out the places counts as SDL's.
  template <class Plain, class Move> Best race(Plain plain, Move move) {
    Best best;
    for (int round = 0; round < 40; ++round) {
      auto start = SteadyClock::now();
      SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
      SDL_RenderClear(renderer_);
      plain(round);
      finish();
      best.plain = std::min(best.plain, since(start));
      start = SteadyClock::now();
      move(round);
      frame();
      best.ours = std::min(best.ours, since(start));
    }
    return best;
  }

  // Visits the scene once more with a painter of its own, whose count can be asked for, and
  // flushes it first so that draws still gathered are counted.
  int draws() {
    Painter painter(*canvas_, director_.screenToPixels({width, height}));
    director_.scene()->visit(painter);
    painter.flush();
    return painter.draws();
  }

  // Pixels that differ by more than rounding between the two pictures.
  int difference() const {
    int count = 0;
    // Without plain_, on the card, the loop doesn't run and the result is 0.
    for (int i = 0; plain_ && i < width * height; ++i) {
      const uint32_t a = static_cast<uint32_t*>(plain_->pixels)[i], b = static_cast<uint32_t*>(ours_->pixels)[i];
      bool same = true;
      // Compares blue, green and red one by one and ignores the unused top byte. 200 against 208
      // still passes as rounding, 200 against 209 doesn't.
      for (int shift : {0, 8, 16}) same &= std::abs(int(a >> shift & 255) - int(b >> shift & 255)) <= 8;
      count += !same;
    }
    return count;
  }

  // Null unless the card draws, and finish() and the destructor go by that.
  SDL_Window* window_ = nullptr;
  SDL_Surface *plain_ = nullptr, *ours_ = nullptr;
  SDL_Renderer* renderer_ = nullptr;
  SDL_Texture* sheet_ = nullptr;
  std::unique_ptr<Canvas> canvas_;
  std::shared_ptr<Texture> texture_;
  Director director_{{width, height}};
};

// A program that opens a window with an empty scene, and says when its first frame has been shown.
void emptyScene() {
  Director director({540, 960});
  director.replaceScene(std::make_shared<Scene>());
  Window window({});
  int frames = 0;
  const auto frame = director.scheduler.eachFrame([&](double) {
    // On the second call the first frame has been through drawing, on the first call it hasn't.
    if (++frames < 2) return;
    std::ifstream memory("/proc/self/statm");
    long all = 0, resident = 0;
    // The kernel gives these in pages, the whole size first and then the resident part. With pages
    // of 4 KB, 15360 of them are 60 MB.
    memory >> all >> resident;
    fmt::print("{}\n", resident * 4 / 1024);
    platform().exit(0);
  });
  window.run();
}

// Starts this same program again with the word "empty" and waits for the number it prints. The
// time therefore includes the shell that popen starts. The least of five times is kept, but the
// memory is that of the last run.
void firstFrame(const char* self) {
  // The child inherits this setting, so it can run where there is no display.
  if (!Window::possible()) setenv("SDL_VIDEODRIVER", "dummy", 1);
  double best = 1e9;
  int memory = 0;
  for (int i = 0; i < 5; ++i) {
    const auto start = SteadyClock::now();
    FILE* child = popen(fmt::format("'{}' empty 2>/dev/null", self).c_str(), "r");
    if (!child || fscanf(child, "%d", &memory) != 1) return;
    best = std::min(best, since(start));
    // Waits for the child to end, after the time was taken, so its leaving isn't counted and
    // doesn't disturb the next start.
    pclose(child);
  }
  fmt::print(
      "\nFrom the program's start to the first frame of an empty scene: {:.0f} ms (at most 150), {} MB resident (below "
      "60)\n",
      best, memory);
}
}  // namespace

int main(int count, char** arguments) {
  const std::string_view what = count > 1 ? arguments[1] : "";
  // Has to come before the Stage is made, or the child's time and memory would include all that
  // the Stage sets up.
  if (what == "empty") {
    emptyScene();
    return 0;
  }
  Stage stage(what == "card");
  stage.sprites(1000);
  stage.sprites(10000);
  stage.labels(300);
  stage.unseen(10000);
  stage.particles();
  firstFrame(arguments[0]);
}
