// Draws nodes with SDL. Neighbouring quads of one texture become one draw; what lies off the screen costs nothing.
#pragma once
#include "frames.h"
#include "node.h"
#include "sprite.h"

struct SDL_Renderer;

class Painter {
 public:
  // `toPixels`: screen units to the renderer's pixels (y down there).
  Painter(SDL_Renderer* renderer, const Transform& toPixels, Size pixels);
  ~Painter();

  // For Node::visit.
  void push(const Node& node);        // enter the node's content box: place, opacity, colour
  void pop();
  bool culled(const Rect& local) const;
  void pushClip(const Rect& local);
  void popClip();
  // Everything drawn until endMask shows only where the mask's frame is opaque (or isn't, when inverted).
  void beginMask();
  void endMask(const Sprite& mask, bool inverted);

  // For Node::draw, in the node's own units.
  struct Quad {
    Rect to;                          // own units
    Rect from;                        // pixels of the texture, origin top left
    Color color;
    int opacity = 255;
    Blend blend = Blend::normal;
    bool flipX = false, flipY = false, grey = false, smooth = true;
  };
  void draw(const std::shared_ptr<Texture>& texture, const Quad& quad);
  void fill(const Rect& to, Color color, int opacity);

  int opacity() const;                // what parents that pass it on leave of it
  Color tint() const;
  float pixelScale() const;           // pixels per own unit
  void flush();
  int draws() const;                  // draw calls so far, for the benchmarks

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
