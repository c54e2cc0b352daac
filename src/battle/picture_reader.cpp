#include "picture_reader.h"

#include "battle_map.h"
#include "config.h"
#include "director.h"
#include "fight_setup.h"
#include "sheet_registry.h"
#include "skill/effect_look.h"

namespace {

constexpr size_t kAhead = 6;      // pictures that are being read at one time
constexpr size_t kEachFrame = 2;  // pictures that one frame waits for
// One picture from each texture that all fights use: reading it reads the whole texture.
constexpr const char* kShared[] = {"intro_band.png",  "card_side_1.png",   "fight_won.png",     "card_burst_5.png",
                                   "fight_begin.png", "fight_lost.png",    "fight_clash_1.png", "fight_clash_2.png",
                                   "kuang_1.png",     "C_LB_Normal_0.png", "C_AB_Normal_0.png", "C_LB_Crit_0.png",
                                   "rays.png"};
constexpr const char* kEffects[] = {"skill_attacker_bomb", "skill_attacker_effect", "skill_beattacker_effect"};

void forEachSkill(int cardID, auto&& use) {
  for (int type : {0, 1})
    if (auto row = config().table(
            "clientSkillConfig")[fmt::format("{:03}_{}", config().cardinfo()[cardID].num("skillID"), type)])
      use(row);
}

}  // namespace

std::vector<std::string> sheetsOf(int cardID) {
  std::vector<std::string> all{fmt::format("card/fight/{}.plist", config().cardinfo()[cardID].text("resourceID"))};
  forEachSkill(cardID, [&all](const Row& skill) {
    if (auto name = skill.text("skill_name_res"); !name.empty())
      all.push_back(fmt::format("skill/skill_name/{}.plist", name));
    for (auto* effect : kEffects)
      for (auto& sheet : EffectLook::sheets(skill.num(effect))) all.push_back(sheet);
  });
  return all;
}

PictureReader::PictureReader(const FightRecord& record, const FightSetup& setup)
    : Node(display().size), names_(std::begin(kShared), std::end(kShared)) {
  setAnchor(anchor::bottomLeft);
  for (int piece : {0, 1}) names_.push_back(fmt::format("{}_{}.jpg", setup.ground, piece));
  if (const auto name = ambienceOf(setup.ground); !name.empty()) {
    const auto sheet = fmt::format("ui_effect/{0}/{0}.plist", name);
    sheetRegistry().addPlistToCache(sheet);
    for (int i = frames().countIn(sheet); i > 0; --i) names_.push_back(fmt::format("{}_{:02}.png", name, i));
  }
  for (auto* side : {&record.own, &record.enemy})
    for (auto& card : *side) expect(card.cardID);
  for (auto monster : setup.stage.rows("monsters")) expect(monster.num("monsterID"));  // of later waves
  for (int state = EffectLook::firstState; state <= EffectLook::lastState; ++state) expectEffect(state);
}

void PictureReader::expect(int cardID) {
  for (auto& sheet : sheetsOf(cardID)) sheetRegistry().addPlistToCache(sheet);
  names_.push_back(fmt::format("fight_{}.png", config().cardinfo()[cardID].text("resourceID")));
  forEachSkill(cardID, [this](const Row& skill) {
    names_.push_back(skill.text("skill_name_res") + ".png");
    for (auto* effect : kEffects) expectEffect(skill.num(effect));
  });
}

void PictureReader::expectEffect(int id) {
  const auto look = EffectLook::of(id);
  for (auto& film : look.films) names_.insert(names_.end(), film.frames.begin(), film.frames.end());
  if (look.kind != EffectLook::skeletal) return;
  addChild(look.make());
  names_.push_back(look.name + "_01.png");
}

void PictureReader::draw(Painter&) {
  for (auto& name : names_) {
    if (begun_.size() == done_ + kAhead) break;
    const auto frame = frames().find(name);  // nothing as long as its sheet isn't loaded
    if (!frame || std::ranges::find(begun_, frame->texture) != begun_.end()) continue;
    frame->texture->read();
    begun_.push_back(frame->texture);
  }
  for (size_t i = 0; i < kEachFrame && done_ < begun_.size(); ++i) begun_[done_++]->pixels(1);
  busy_ = done_ < begun_.size();
}
