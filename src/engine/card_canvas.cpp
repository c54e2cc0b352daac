// Pictures drawn by a graphics card.
#include <SDL.h>

#include "recording_canvas.h"

namespace {
SDL_BlendMode blendMode(SDL_BlendFactor source, SDL_BlendFactor below, SDL_BlendFactor sourceAlpha,
                        SDL_BlendFactor belowAlpha) {
  return SDL_ComposeCustomBlendMode(source, below, SDL_BLENDOPERATION_ADD, sourceAlpha, belowAlpha,
                                    SDL_BLENDOPERATION_ADD);
}
SDL_BlendMode over() {
  return blendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDFACTOR_ONE,
                   SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
}
SDL_BlendMode added() {
  return blendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE);
}
SDL_BlendMode cut(bool inverted) {
  const auto stays = inverted ? SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA : SDL_BLENDFACTOR_SRC_ALPHA;
  return blendMode(SDL_BLENDFACTOR_ZERO, stays, SDL_BLENDFACTOR_ZERO, stays);
}

SDL_Rect rect(const Area& a) { return {a.x, a.y, std::max(a.width, 0), std::max(a.height, 0)}; }

class CardCanvas : public RecordingCanvas {
 public:
  explicit CardCanvas(SDL_Renderer* renderer) : RecordingCanvas(output(renderer)), renderer_(renderer) {}
  ~CardCanvas() override {
    for (auto* layer : layers_) SDL_DestroyTexture(layer);
  }

  // What an inverted mask spares lies all around it.
  void beginMask(const Area& box, bool inverted) override {
    RecordingCanvas::beginMask(inverted ? clip_ : box, inverted);
  }

 private:
  // A frame like the last one is on the screen already. Any other is drawn whole: a card may lose what it has shown.
  std::vector<Area> drawChanges() override {
    if (frame_ && now_ == before_) return {};
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    for (const Step& step : now_.steps) {
      const std::span stamps = std::span(now_.stamps).subspan(step.first, step.count);
      if (step.kind == Step::mask) startLayer(step.clip);
      else if (step.kind == Step::endOfMask) layLayer(step, stamps.front());
      else drawPictures(step, stamps);
    }
    return {area()};
  }

  static Area output(SDL_Renderer* renderer) {
    Area all;
    SDL_GetRendererOutputSize(renderer, &all.width, &all.height);
    return all;
  }

  void drawPictures(const Step& step, std::span<const Stamp> stamps) {
    cutTo(step.clip);
    lay(step.brush, stamps, step.brush.blend == Blend::add ? added() : over());
  }

  void cutTo(const Area& clip) {
    const SDL_Rect r = rect(clip);
    SDL_RenderSetClipRect(renderer_, &r);
  }

  // What is to be masked is drawn on a layer of its own.
  void startLayer(const Area& area) {
    if (layers_.size() == depth_)
      layers_.push_back(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                                          this->area().width, this->area().height));
    SDL_SetRenderTarget(renderer_, layers_[depth_++]);
    cutTo(area);
    const SDL_Rect r = rect(area);
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 0);
    SDL_RenderFillRect(renderer_, &r);
  }

  void layLayer(const Step& step, const Stamp& mask) {
    cutTo(step.clip);
    lay(step.brush, {&mask, 1}, cut(step.inverted));
    if (!step.inverted) clearAround(mask, float(step.clip.width + step.clip.height));
    auto* layer = layers_[--depth_];
    SDL_SetRenderTarget(renderer_, depth_ ? layers_[depth_ - 1] : nullptr);
    cutTo(step.clip);
    const SDL_Rect r = rect(step.clip);
    SDL_SetTextureBlendMode(layer, over());
    SDL_RenderCopy(renderer_, layer, &r, &r);
  }

  void lay(const Brush& brush, std::span<const Stamp> stamps, SDL_BlendMode blend) {
    auto* texture = brush.texture ? brush.texture->card(renderer_, brush.level, brush.grey) : nullptr;
    if (brush.texture && !texture) return;
    float perX = 0, perY = 0;
    if (texture) {
      int width = 1, height = 1;
      SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
      perX = 1 / float(width);
      perY = 1 / float(height);
      SDL_SetTextureBlendMode(texture, blend);
      SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    } else {
      SDL_SetRenderDrawBlendMode(renderer_, blend);
    }
    corners_.resize(4 * stamps.size());
    auto* corner = corners_.data();
    for (const Stamp& s : stamps) {
      auto times = [&](uint8_t v) { return uint8_t((v * s.opacity + 127) / 255); };
      const SDL_Color color{times(s.color.r), times(s.color.g), times(s.color.b), s.opacity};
      const float left = s.from.x * perX, right = s.from.right() * perX, top = s.from.y * perY,
                  bottom = s.from.top() * perY;
      const Point b = s.at + s.across, c = s.at + s.down, d = b + s.down;
      *corner++ = {{s.at.x, s.at.y}, color, {left, top}};
      *corner++ = {{b.x, b.y}, color, {right, top}};
      *corner++ = {{c.x, c.y}, color, {left, bottom}};
      *corner++ = {{d.x, d.y}, color, {right, bottom}};
    }
    drawCorners(texture);
  }

  void drawCorners(SDL_Texture* texture) {
    const size_t quads = corners_.size() / 4;
    for (int i = int(order_.size() / 6); i < int(quads); ++i)
      for (int corner : {0, 1, 2, 2, 1, 3}) order_.push_back(4 * i + corner);
    SDL_RenderGeometry(renderer_, texture, corners_.data(), int(corners_.size()), order_.data(), int(6 * quads));
  }

  // A mask that isn't there cuts, too.
  void clearAround(const Stamp& mask, float reach) {
    const Point a = mask.at, b = a + mask.across, c = a + mask.down, d = b + mask.down;
    const Point x = mask.across * (reach / std::max(mask.across.length(), 1e-3f)),
                y = mask.down * (reach / std::max(mask.down.length(), 1e-3f));
    const std::array<Point, 4> inner{a, b, d, c}, outer{a - x - y, b + x - y, d + x + y, c - x + y};
    corners_.clear();
    for (size_t i = 0, next = 1; i < 4; ++i, next = (i + 1) % 4)
      for (Point p : {inner[i], inner[next], outer[i], outer[next]})
        corners_.push_back({{p.x, p.y}, {0, 0, 0, 0}, {0, 0}});
    SDL_SetRenderDrawBlendMode(renderer_, cut(false));
    drawCorners(nullptr);
  }

  SDL_Renderer* renderer_;
  std::vector<SDL_Texture*> layers_;  // as large as the canvas, one for each mask within a mask
  size_t depth_ = 0;                  // of the masks that what is drawn lies in
  std::vector<SDL_Vertex> corners_;
  std::vector<int> order_;
};
}  // namespace

std::unique_ptr<Canvas> Canvas::on(SDL_Renderer* renderer) { return std::make_unique<CardCanvas>(renderer); }
