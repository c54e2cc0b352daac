// One decorative animation on a screen, from "ui_effect/NAME/NAME": a series of frames or a skeletal animation.
// Played once it goes by itself; a looping one stays until it is stopped or its parent goes.
#pragma once
#include "animation.h"
#include "skeleton.h"

struct EffectOptions {
  enum Kind { frames, skeletal } kind = frames;
  bool loop = false;
  double frameTime = 0.1;             // seconds per frame
  std::string action = "Animation1";  // of a skeletal animation
  float scale = 1;
  Point anchor = anchor::centre;
  int z = 1;
  bool hidden = false;
  std::function<void()> over;  // at each end of the animation
};

class UIEffect : public std::enable_shared_from_this<UIEffect> {
 public:
  static std::shared_ptr<UIEffect> play(const std::string& name, Node& parent, Point at,
                                        const EffectOptions& options = {});
  ~UIEffect();
  void playAgain();  // from the start: for skeletal ones that are to repeat
  void stop();       // releases it; all later calls do nothing
  bool stopped() const { return node_.expired(); }
  Node* node() const { return node_.lock().get(); }
  void changeSpr(const std::string& bone, const std::string& frame);  // dresses a bone, frame without ".png"

 private:
  void ended();
  std::string path_;
  EffectOptions options_;
  std::weak_ptr<Node> node_;  // whose callbacks hold this effect, so that it lives as long as it is seen
  bool loaded_ = false;
  FrameAnimation animation_;
};
