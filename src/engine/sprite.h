// Pictures on the screen.
#pragma once
#include "canvas.h"
#include "node.h"

// One picture. The content size follows the frame.
class Sprite : public Node {
 public:
  Sprite() = default;                       // empty, to be filled later or by an animation
  explicit Sprite(std::string_view frame);  // an unknown name gives an empty sprite, logged once
  static std::shared_ptr<Sprite> fromFile(const std::string& path);

  // A frame that isn't loaded leaves the sprite as it is: false.
  bool setFrame(std::string_view name);
  void setFrame(std::shared_ptr<const Frame> frame);
  const std::shared_ptr<const Frame>& frame() const { return frame_; }
  std::string frameName() const { return frame_ ? frame_->name : ""; }
  void setFlip(bool x, bool y = false) {
    flipX_ = x;
    flipY_ = y;
  }
  void setGrey(bool on) { grey_ = on; }  // this picture alone, not its children
  bool grey() const { return grey_; }
  void setBlend(Blend b) { blend_ = b; }
  Blend blend() const { return blend_; }
  void draw(Painter&) override;

 protected:
  std::shared_ptr<const Frame> frame_;
  bool flipX_ = false, flipY_ = false, grey_ = false;
  bool sized_ = false;  // has a size of its own, which a new frame leaves alone
  Blend blend_ = Blend::normal;
};

// A picture drawn at its content size: corners keep their size, edges and middle stretch.
class NineSlice : public Sprite {
 public:
  explicit NineSlice(std::string_view frame = "", Size size = {});  // without a size: the frame's own
  void setSize(Size size) override;
  void draw(Painter&) override;
};

// Fills from the left, 0 to 100; a new value shows at once.
class Bar : public Sprite {
 public:
  using Sprite::Sprite;
  float percent() const { return percent_; }
  void setPercent(float p) { percent_ = std::isfinite(p) ? std::clamp(p, 0.f, 100.f) : 0; }
  void draw(Painter&) override;

 private:
  float percent_ = 100;
};

// Children show only where the mask's frame is opaque. A frame that is one plain rectangle clips as a rectangle.
// The mask has position, anchor and scale of its own: mask().setScale(...).
class Clip : public Node {
 public:
  explicit Clip(std::string_view maskFrame = "");
  Sprite& mask() { return *mask_; }
  void setInverted(bool on) { inverted_ = on; }
  void visit(Painter&) override;

 private:
  std::shared_ptr<Sprite> mask_;
  std::shared_ptr<const Frame> checked_;  // the frame that `plain_` was found out for
  bool inverted_ = false, plain_ = false;
};
