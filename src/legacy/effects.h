// Ready-made effects of the scene: what counts down, blinks, announces a town, and what circles around an icon. Their
// pictures lie in the sheet scene/effects.plist, which must be loaded.
#pragma once
#include "particles.h"
#include "scheduler.h"
#include "tick_handler.h"

namespace legacy {
namespace effects {

std::shared_ptr<Node> createBattleCountingDown(std::function<void()> over);  // 3, 2, 1, a second each
std::shared_ptr<Node> createTownName(int town);                              // comes, stays, and goes
std::shared_ptr<Node> createLoginButton();                                   // at the bottom of the screen

// Series of pictures, played where they are put.
enum class Film {
  LevelUp,
  Xunlu,
  QuestAccept,
  QuestComplete,
  GOGOGO,
  CDOver,
  OpenFuncEffect,
  GuideArrow,
  GiftNoticeEffect,
  BaoshiButtonEffect,
  BaoshiIconEffect,
  PresentIconEffect
};
std::shared_ptr<Sprite> create(Film film);

}  // namespace effects

// Dims and lights a picture ten times a second.
class SpecialEffect {
 public:
  void addBlinkEffectTo(std::weak_ptr<Node> sprite);
  void removeBlinkEffectFrom(const std::shared_ptr<Node>& sprite);
  size_t count() const { return blinking_.size(); }

 private:
  struct Blink {
    std::weak_ptr<Node> sprite;
    bool bright = true;
  };
  void tick();
  std::vector<Blink> blinking_;
  Owner timers_;
  Timer timer_;
};

// Moves what it is given, a trail of particles say, until it ends; then that leaves its parent.
class ParticleAnimater {
 public:
  explicit ParticleAnimater(std::shared_ptr<Node> particle) : particle_(std::move(particle)) {}
  virtual ~ParticleAnimater();
  Node& particle() const { return *particle_; }
  virtual void update(double) {}

 protected:
  void start() {
    frame_ = tickHandler().addFunc([this](double dt) { update(dt); });
  }

 private:
  std::shared_ptr<Node> particle_;
  Connection frame_;
};

class ParticleRotater : public ParticleAnimater {
 public:
  ParticleRotater(std::shared_ptr<Node> particle, Point centre, float radius, double degreesPerSecond);
  void update(double dt) override;

 private:
  void place();
  Point centre_;
  float radius_;
  double speed_, angle_ = 0;
};

// Along a closed path, from corner to corner; on each it rests for a frame.
class ParticleRotaterRect : public ParticleAnimater {
 public:
  ParticleRotaterRect(std::shared_ptr<Node> particle, double speed, Point origin, std::vector<Point> path);
  void update(double dt) override;

 private:
  void nextCorner();
  double speed_, passed_ = 0, duration_ = 0;
  Point origin_, from_, direction_;
  std::vector<Point> path_;
  size_t corner_ = 0;
};
std::unique_ptr<ParticleRotaterRect> createIconRing(  // around an icon of 76
    std::shared_ptr<Node> particle = std::make_shared<Particles>("common/yellow_star_tail.plist"));

}  // namespace legacy
