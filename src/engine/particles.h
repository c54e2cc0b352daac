// Many small pictures that come, drift and fade: rain, sparks, the tail of a star. A file says how:
//   <particles frame="glow.png" size="3,40" colour="#bfe4ff" opacity="150" blend="add"   the picture
//     rate="120" life="1.2"         how many a second, and how long each stays
//     area="700,0"                  where they come, around the node's place
//     speed="-40,-900" scatter="30" units a second, and how far they differ from it/>
#pragma once
#include "sprite.h"

// Those under way keep their place when the node moves. They are drawn in one batch.
class Particles : public Node {
 public:
  explicit Particles(const std::string& file);  // a missing one is named once and gives none
  size_t count() const { return all_.size(); }
  void update(double dt);
  void draw(Painter& painter) override;
  void entered() override;
  void left() override { stopAction(std::exchange(running_, 0)); }

 private:
  struct Particle {
    Point at, speed;
    double age;
  };
  std::shared_ptr<const Frame> frame_;
  Size picture_, area_;
  Blend blend_ = Blend::normal;
  double rate_ = 0, life_ = 0, due_ = 0;
  Point speed_, origin_, last_;  // origin_: the node's place in its content box, which holds all that they reach
  float scatter_ = 0;
  std::vector<Particle> all_;  // the oldest first
  int running_ = 0;
};
