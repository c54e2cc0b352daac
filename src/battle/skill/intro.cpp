/*
 * Darkens the field, puts an empty stage node over it and lets one of two variants fill that stage
 * with the caster's picture and the skill's name. The build's GAME_NUM picks the variant; both
 * take the same arguments and report their end through the same callback. That callback fades the
 * darkness out, takes the stage away and only then tells the caller, so whatever follows starts
 * without the intro's pictures.
 */
#include "intro.h"

#include "action.h"
#include "card.h"
#include "channel.h"
#include "config.h"
#include "director.h"
#include "sound_handler.h"

namespace {

constexpr double kFade = 0.1;
// From a figure's middle to the edges of its skill's name.
constexpr float kHeight = 210, kWidth = 212;
constexpr double kSlide = 0.15;

// The opening sound plays for every hero; a missing config row or an empty voice only leaves out
// the second one.
void voices(const Row& hero) {
  soundHandler().playSkillSound("gj_qianyao");
  const Row skill = config().table("clientSkillConfig")[fmt::format("{:03}_1", hero.num("skillID"))];
  if (!skill) return;
  if (auto voice = skill.text("skill_voice"); !voice.empty()) soundHandler().playUISound(voice);
}

// The card itself grows, with its picture and the skill's name on the figure's bones.
void figure(Node& stage, CastLayer& layer, BattleCard& card, const Row& hero, const std::string& skillName,
            std::function<void()> done) {
  auto& body = stage.add<Skeleton>("jinengshifaqian");
  const Point at = layer.at(card);
  // The figure starts at the card and slides sideways only as far as the name needs: on a layer
  // 640 wide, a card at x = 100 ends at 212, one at 600 at 428.
  const float y = std::min(at.y, layer.size().height - kHeight);
  body.setPosition(at.x, y);
  body.run(act::moveTo(kSlide, {std::clamp(at.x, kWidth, layer.size().width - kWidth), y}));
  auto dress = [&body](const std::string& frame, std::initializer_list<const char*> bones) {
    if (!frames().has(frame)) return warnOnce("an intro has no picture {}", frame);
    for (auto* bone : bones) body.setBoneFrame(bone, frame);
  };
  dress(fmt::format("fight_{}.png", hero.text("resourceID")),
        {"playerBone", "playerBone_Copy3", "playerBone_Copy4", "playerBone_Copy5"});
  dress(fmt::format("kuang_{}.png", card.info().color), {"Layer4"});
  dress("nuqi_h.png", {"nuqiudian01", "nuqiudian02", "nuqiudian03", "nuqiudian04", "nuqiudian05"});
  if (!skillName.empty())
    dress(skillName + ".png", {"skillBone_Copy14", "skillBone_Copy15", "skillBone_Copy2", "skillBone"});
  showRace(body, hero.num("raceID"));
  body.play("jinengshifanqian02", [done](const std::string& event) {
    if (event == "over") done();
  });
}

// The intro of the other edition: the hero slides in over a moving ground, the skill's name from the other side.
void slides(Node& stage, CastLayer& layer, BattleCard& card, const Row& hero, const std::string& skillName,
            std::function<void()> done) {
  constexpr double kPace = 0.8;
  const Row skill = config().table("clientSkillConfig")[fmt::format("{:03}_1", hero.num("skillID"))];
  const Point centre{layer.size().width / 2, layer.size().height / 2};
  // Turns every sideways offset and movement round for an enemy's card.
  const float side = card.own() ? 1 : -1;
  auto put = [&](const std::string& frame, float scale, Point at) -> Sprite& {
    auto& sprite = stage.add<Sprite>(frame);
    sprite.setScale(scale);
    sprite.setPosition(centre + at);
    return sprite;
  };
  layer.sheet(fmt::format("card/card/{}.plist", hero.text("resourceID")));
  const auto stem = skill.text("skill_effect_type");
  auto& ground = put(fmt::format("{}_1.png", skill.text("skill_effect_bg")), 1, {});
  auto& light = put(stem + "_1.png", 1, {});
  auto& hero_ = put(fmt::format("card_{}.png", hero.text("resourceID")), 1.2f, {-130 * side, -ground.height() / 2});
  hero_.setAnchor(anchor::bottom);  // his cut edge lies on the ground's
  ground.run(act::moveBy(11 * kPace, {200 * side, 0}));
  hero_.run(act::moveBy(11 * kPace, {-200 * side, 0}));
  if (!skillName.empty()) {
    auto& name = put(skillName + ".png", 2, {130 * side, 90});
    name.run(act::sequence(act::fadeIn(0.5 * kPace), act::scaleTo(0.5 * kPace, 1)));
  }
  FrameAnimation film{.delay = 0.2 * kPace};
  // Numbers without a picture are skipped, so a gap doesn't end the film. Each frame stays 0.16
  // seconds, and the film's end is the end of this intro.
  for (int i = 1; i < 100; ++i)
    if (auto frame = fmt::format("{}_{}.png", stem, i); frames().has(frame)) film.frames.push_back(std::move(frame));
  light.run(act::frames(std::move(film), std::move(done)));
}

}  // namespace

void playIntro(CastLayer& layer, BattleCard& card, const std::string& skillName, std::function<void()> done) {
  const Row hero = config().cardinfo()[card.info().cardID];
  auto dark = layer.darkness();
  // The target opacity is read here, before the next line sets it to zero; the other way round the
  // fade would end at zero and the field would stay bright.
  dark->run(act::fadeTo(kFade, dark->opacity()));
  dark->setOpacity(0);
  layer.node().addChild(dark, CastLayer::intro);
  auto stage = std::make_shared<Node>();
  layer.node().addChild(stage, CastLayer::intro);
  voices(hero);
  // The local flag hides the function of the same name, hence the :: in the call. The callback
  // holds a plain pointer to the stage because it is kept by the stage's own child, and a shared
  // one could keep the stage alive through itself.
  const bool slides = build().GAME_NUM == GAME_NUM_VESTRIN;
  (slides ? ::slides : figure)(*stage, layer, card, hero, skillName, [dark, stage = stage.get(), done] {
    dark->run(act::sequence(act::fadeTo(kFade, 0), act::hide()));
    stage->removeFromParent();
    done();
  });
}
