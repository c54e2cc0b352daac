/*
 * Builds small scene effects and moves or blinks nodes over time. The functions in effects hand
 * back nodes that the caller adds to a scene; their actions then run by themselves, and some
 * remove the node at the end. SpecialEffect instead drives nodes it doesn't own from one shared
 * timer that runs while there is something to blink. The particle classes place their node once,
 * then move it on every tick as long as the object lives, so their owner decides when the motion
 * ends.
 */
#include "effects.h"

#include "action.h"
#include "control.h"
#include "director.h"
#include "label.h"
#include "log.h"
#include "sprite.h"

namespace legacy {
namespace {

// The frames field is a prefix to which create() adds a number from 1 and ".png". A film that
// loops has no end, so removeAtEnd is of use just with loop false.
struct FilmRow {
  effects::Film film;
  std::string_view frames;
  int count;
  double frameTime;
  Point at;
  bool loop, removeAtEnd, blend = false;
  float scale = 1;
};
using effects::Film;
// Rows are found by their film, so their order is free, but each Film needs one: create() uses the
// search result without a check.
constexpr FilmRow kFilms[] = {
    {Film::LevelUp, "effect_levelup", 10, 0.1, {546, 177}, false, true, true, 1.6f},
    {Film::Xunlu, "effect_xunlu", 6, 0.2, {120, 36}, true, false},
    {Film::QuestAccept, "effect_quest_accept", 18, 0.06, {150, 73}, false, true},
    {Film::QuestComplete, "effect_quest_complete", 18, 0.06, {150, 73}, false, true},
    {Film::GOGOGO, "gogogo", 12, 0.1, {225, 92}, false, true},
    {Film::CDOver, "icon_cd_over", 6, 0.06, {101, 88}, false, true, true},
    {Film::OpenFuncEffect, "open_func_effect", 8, 0.06, {40, 40}, true, false, true},
    {Film::GuideArrow, "arrow_guide", 4, 0.2, {210, 170}, true, false, true},
    {Film::GiftNoticeEffect, "gift_notice_effect", 8, 0.1, {50, 50}, true, false, true},
    {Film::BaoshiButtonEffect, "baoshi_button", 22, 0.05, {78, 47}, true, false, true},
    {Film::BaoshiIconEffect, "baoshi_icon", 11, 0.05, {95, 107}, false, true, true},
    {Film::PresentIconEffect, "present_icon_effect", 8, 0.08, {50, 53}, true, false, true, 1.2f},
};

void showCount(Label& label, int number, const std::function<void()>& over) {
  // At 0 the label is left as it was, with the 1 still on it, so taking it away is up to the
  // caller or to over, which may be empty.
  if (!number) return over ? over() : void();
  label.setText(number);
  label.setOpacity(128);
  label.setScale(3);
  // Shrinking in takes 0.3 seconds and the pause 0.7, one second for a number. The last step
  // starts the next number on the same label.
  label.run(act::sequence(act::parallel(act::fadeTo(0.3, 255), act::scaleTo(0.3, 1)), act::delay(0.7),
                          act::call([&label, number, over] { showCount(label, number - 1, over); })));
}

}  // namespace

std::shared_ptr<Node> effects::createBattleCountingDown(std::function<void()> over) {
  auto label = std::make_shared<Label>("", TextStyle{.font = "bold", .size = 96});
  showCount(*label, 3, over);
  return label;
}

std::shared_ptr<Node> effects::createTownName(int town) {
  // Town 3 uses txt_town_03.png. The name starts invisible, and is gone after 0.8 + 0.6 + 1 = 2.4
  // seconds.
  auto name = std::make_shared<Sprite>(fmt::format("txt_town_{:02}.png", town));
  name->setOpacity(0);
  name->setY(100);
  name->run(act::sequence(act::fadeIn(0.8), act::delay(0.6), act::fadeOut(1), act::removeSelf()));
  return name;
}

std::shared_ptr<Node> effects::createLoginButton() {
  const auto button = Button::nineSlice("button_gold.png", {240, 66});
  button->setPressedFrame("button_gold_down.png");
  button->caption().setStyle(textStyle("button"));
  button->setCaption("进入游戏");
  button->setPosition(display().width / 2, 60 * display().UIScale);
  return button;
}

std::shared_ptr<Sprite> effects::create(Film film) {
  const FilmRow& row = *std::ranges::find(kFilms, film, &FilmRow::film);
  FrameAnimation pictures{.delay = row.frameTime, .loop = row.loop};
  // For GOGOGO this lists gogogo1.png to gogogo12.png, which at 0.1 seconds each play for 1.2.
  for (int i = 1; i <= row.count; ++i) pictures.frames.push_back(fmt::format("{}{}.png", row.frames, i));
  auto sprite = std::make_shared<Sprite>();
  sprite->setPosition(row.at);
  sprite->setScale(row.scale);
  if (row.blend) sprite->setBlend(Blend::add);
  if (row.removeAtEnd) sprite->run(act::sequence(act::frames(pictures), act::removeSelf()));
  else sprite->run(act::frames(pictures));
  return sprite;
}

void SpecialEffect::addBlinkEffectTo(std::weak_ptr<Node> sprite) {
  printB("addBlinkEffectTo");
  const auto one = sprite.lock();
  // A picture is listed once; a second entry would have a phase of its own and fight the first
  // over the opacity.
  if (!one || std::ranges::any_of(blinking_, [&](auto& blink) { return blink.sprite.lock() == one; })) return;
  blinking_.push_back({std::move(sprite)});
  if (!timer_.running()) timer_ = timers_.every(0.1, [this] { tick(); });
}

void SpecialEffect::tick() {
  // Pictures that have gone must leave the list first, since the loop below uses lock() without a
  // check.
  std::erase_if(blinking_, [](auto& blink) { return blink.sprite.expired(); });
  for (auto& blink : blinking_) {
    blink.bright = !blink.bright;
    blink.sprite.lock()->setOpacity(blink.bright ? 255 : 128);
  }
  // Removing a picture doesn't stop the timer; the next tick finds the list empty and does so.
  // Adding one starts it again.
  if (blinking_.empty()) timer_.stop();
}

void SpecialEffect::removeBlinkEffectFrom(const std::shared_ptr<Node>& sprite) {
  printB("removeBlinkEffectFrom");
  // It may be taken out in its dim phase, so full opacity is restored, but not for a picture that
  // wasn't blinking here.
  if (std::erase_if(blinking_, [&](auto& blink) { return blink.sprite.lock() == sprite; })) sprite->setOpacity(255);
}

ParticleAnimater::~ParticleAnimater() { particle_->removeFromParent(); }

ParticleRotater::ParticleRotater(std::shared_ptr<Node> particle, Point centre, float radius, double speed)
    : ParticleAnimater(std::move(particle)), centre_(centre), radius_(radius), speed_(speed) {
  place();
  // Started here and not in the base constructor, so that no tick can come before the fields that
  // update() reads are set.
  start();
}

void ParticleRotater::place() {
  // The angle is kept in degrees. At 0 the particle is right of the centre by the radius; at 90
  // with radius 10 it is at centre + (0, 10).
  const double a = angle_ * M_PI / 180;
  particle().setPosition(centre_ + Point{float(std::cos(a)), float(std::sin(a))} * radius_);
}

void ParticleRotater::update(double dt) {
  angle_ += speed_ * dt;
  place();
}

ParticleRotaterRect::ParticleRotaterRect(std::shared_ptr<Node> particle, double speed, Point origin,
                                         std::vector<Point> path)
    : ParticleAnimater(std::move(particle)),
      speed_(speed),
      origin_(origin),
      path_(std::move(path)),
      corner_(path_.size()) {
  // One point makes no edge, and the speed is a divisor in nextCorner().
  assert(path_.size() > 1 && speed > 0);
  // corner_ starts at path_.size(), one past the end, so this first call wraps round to corner 0.
  nextCorner();
  start();
}

void ParticleRotaterRect::nextCorner() {
  corner_ = corner_ + 1 < path_.size() ? corner_ + 1 : 0;
  from_ = path_[corner_];
  const Point edge = path_[(corner_ + 1) % path_.size()] - from_;
  const float length = edge.length();
  duration_ = length / speed_;
  passed_ = 0;
  // Two equal corners in a row give an edge of length 0; a zero direction avoids the division, and
  // the next tick with time in it moves on.
  direction_ = length > 0 ? edge * (1 / length) : Point{};
  particle().setPosition(origin_ + from_);
}

void ParticleRotaterRect::update(double dt) {
  passed_ += dt;
  // Time beyond the edge's end is dropped and the particle set exactly on the corner, so it can't
  // overshoot after a long frame.
  if (passed_ > duration_) return nextCorner();
  particle().setPosition(origin_ + from_ + direction_ * float(speed_ * passed_));
}

std::unique_ptr<ParticleRotaterRect> createIconRing(std::shared_ptr<Node> particle) {
  // The origin shifts the corners to (0, 76), (76, 76), (76, 0) and (0, 0). A side of 76 at speed
  // 150 takes about 0.51 seconds.
  return std::make_unique<ParticleRotaterRect>(std::move(particle), 150, Point{38, 38},
                                               std::vector<Point>{{-38, 38}, {38, 38}, {38, -38}, {-38, -38}});
}

}  // namespace legacy
