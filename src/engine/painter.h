// Draws nodes. Neighbouring quads of one texture become one draw; what lies off the screen costs nothing.
#pragma once
#include "sprite.h"

class Painter {
 public:
  // `toPixels`: screen units to the canvas's pixels (y down there).
  Painter(Canvas& canvas, const Transform& toPixels);
  ~Painter() { flush(); }
  Painter(const Painter&) = delete;

  // For Node::visit.
  void push(const Node& node);  // enter the node's content box: place, opacity, colour
  void pop() { states_.pop_back(); }
  bool culled(const Rect& local) const;
  void pushClip(const Rect& local);
  void popClip();
  // Everything drawn until endMask shows only where the mask's frame is opaque (or isn't, when inverted).
  void beginMask(const Sprite& mask, bool inverted);
  void endMask();

  // For Node::draw, in the node's own units.
  struct Quad {
    Rect to;    // own units
    Rect from;  // pixels of the texture, origin top left
    Color color;
    int opacity = 255;
    Blend blend = Blend::normal;
    bool flipX = false, flipY = false, grey = false;
    int level = -1;       // which of the texture's shrunk copies; -1: the one that fits
    bool joined = false;  // a part of a larger picture: its edges meet others
  };
  void draw(const std::shared_ptr<Texture>& texture, const Quad& quad);
  void fill(const Rect& to, Color color, int opacity);

  float pixelScale() const;  // pixels per own unit
  bool upright() const { return states_.back().toPixels.b == 0 && states_.back().toPixels.c == 0; }
  Point toPixels(Point own) const { return states_.back().toPixels.apply(own); }
  static int levelFor(float pixelsPerTexel);
  void flush();
  int draws() const { return draws_; }  // draw calls so far

 private:
  struct State {
    Transform toPixels;
    int opacity = 255, passed = 255;  // what the parents leave of the node's own picture, and of its children
    Color tint, passedTint;
  };
  struct Mask {
    Brush brush;
    Stamp stamp;
    bool inverted;
  };
  Stamp stamp(Texture* texture, const Quad& quad, Brush& brush) const;
  void add(const Brush& brush, const Stamp& stamp);
  void setClip(const Area& area);

  Canvas& canvas_;
  std::vector<State> states_;
  std::vector<Area> clips_;
  std::vector<Mask> masks_;
  Brush brush_;
  int draws_ = 0;
};
