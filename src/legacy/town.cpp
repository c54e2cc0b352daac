/*
 * Loads a town and fills it, leads the captain through it, and keeps the magic points and
 * cooldowns of skills. TownHandler waits for three things in whatever order they come: its own
 * tables, the hero and the NPCs. Then it loads the sheets, places everybody and fires
 * onTownLoaded. PlayerHandler turns touches and errands into walks and acts on arrival; an errand
 * to another town waits for that signal. In a fight it resumes attacks and walking instead, and
 * starts or stops the monsters' AI when the master changes.
 */
#include "town.h"

#include "alerts.h"
#include "data_center.h"
#include "fight_ai.h"
#include "sdk.h"
#include "sheet_registry.h"
#include "sound_handler.h"
#include "tick_handler.h"

namespace legacy {

constexpr double kHold = 0.3;  // seconds until a finger counts as held, and then between its steps
constexpr double kArrived = 20;
// The three steps are collect(), setHeroInfo() and setNPCInfoList(); each ends in stepDone().
constexpr int kSteps = 3, kNoticesFrom = 30;  // the player's level

// The town

void TownHandler::initOnlyOnce(Node& scene, SceneTouchLayer& touches, const PayAddresses& addresses) {
  soundHandler().init();
  touches.attachTo(scene);
  sheetRegistry().addPlistToCache("scene/effects.plist", false, SheetRegistry::keep);
  notices.init();
  switches.init(addresses);
  checkAndPostScoreWall(addresses);
}

void TownHandler::initTownWithId(int town, bool fromBattle) {
  if (switches.isOpenAd()) callSdk("AppController", "showAD", {int64_t(1)});
  town_ = town;
  fromBattle_ = fromBattle;
  loaded_ = false;
  // Everything from the town before is dropped here, ahead of the first step. The hero's and the
  // NPCs' data must therefore come after this call, or they would be lost or not counted.
  steps_ = 0;
  sheets_.clear();
  people_.clear();
  others_.clear();
  stage_.showLoading("收集城镇信息");
  // Put off so that this call returns first; clear() can still stop it.
  soon_ = after(0, [this] { collect(); });
}

void TownHandler::collect() {
  const Json row = tables_.row("town", std::to_string(town_));
  // An unknown town leaves the count one step short, so it is never loaded or placed.
  if (!row.isObject()) return addNotice(fmt::format("错误的城镇地图ID:{}", town_));
  chapter_ = row["chapter"].whole();
  const auto art = row["map_resid"].text();
  for (auto* sheet : {"ccbResources/common", "ccbResources/common_noc", "ccbResources/common2", "ccbResources/common3",
                      "scene/town_01"})
    sheets_.push_back(sheet);
  sheets_.push_back(fmt::format("map/{}/{}", art, art));
  for (auto& one : row["anims"].items())
    if (const auto name = one.text(); !name.starts_with("particle") && !name.starts_with("weather"))
      sheets_.push_back("map_anim/" + name);
  for (auto& soul : tables_.rows("seasoul")) sheets_.push_back("seasoul/" + soul["resId"].text());
  music_ = tables_.row("clientSoundConfig", std::to_string(town_))["sound_name"].text();
  stepDone();
}

void TownHandler::setHeroInfo(const Json& hero) {
  assert(town_ && "townHandler 尚未初始化");
  hero_ = hero;
  // Takes the sheets of all characters in the table, not just the hero's, as other players may
  // look like any of them.
  for (auto& id : tables_.rows("character"))
    for (auto* part : {"player/animation/{}_01", "player/body/{}", "player/head/{}"})
      sheets_.push_back(fmt::format(fmt::runtime(part), id["resId"].whole()));
  stepDone();
}

void TownHandler::setNPCInfoList(const std::vector<Json>& list) {
  assert(town_ && "townHandler 尚未初始化");
  people_.clear();
  for (auto& one : list) {
    const Json row = tables_.row("npc", one["tid"].text());
    const int res = row["resourse_name"].whole();
    for (auto* part : {"npc/animation/", "npc/body/", "npc/head/"}) sheets_.push_back(part + std::to_string(res));
    people_.push_back({.uid = one["spriteId"].text(),
                       .id = one["tid"].whole(),
                       .resId = res,
                       .name = row["name"].text(),
                       .at = {float(one["x"].num()), float(one["y"].num())},
                       .taskState = one["taskState"].whole(),
                       .portal = row["portal"].flag(),
                       .info = row});
  }
  stepDone();
}

void TownHandler::addCharacterInfoList(const std::vector<Json>& list) {
  assert(town_ && "townHandler 尚未初始化");
  // Others who arrive before the town stands are kept until place() brings them in.
  if (!loaded_) return void(others_.insert(others_.end(), list.begin(), list.end()));
  for (auto& one : list) stage_.addCharacter(one, false);
}

void TownHandler::stepDone() {
  // Only the third step starts the loading; a later one, such as a fresh NPC list, counts past it
  // and doesn't load again.
  if (++steps_ != kSteps) return;
  stage_.showLoading("加载城镇资源");
  stage_.load(sheets_, whileAlive([this, town = town_] {
                if (town == town_ && !loaded_) place();  // it may have been left meanwhile
              }));
}

void TownHandler::place() {
  if (!music_.empty()) soundHandler().playUIMusic(music_);
  if (!fromBattle_) stage_.showTownName(chapter_);
  stage_.addCharacter(hero_, true);
  for (auto& one : people_) stage_.addNPC(one);
  // Must be set before the next line, or the waiting characters would just be put back on the
  // waiting list.
  loaded_ = true;
  addCharacterInfoList(std::exchange(others_, {}));
  // Comes after the NPCs are placed, since an errand that waited for this town looks for its NPC
  // at once.
  onTownLoaded();
  greet();
}

void TownHandler::greet() {
  // The mark is set before the level is compared, so only the first town entered counts. Who is at
  // level 29 there gets no notices in later towns either.
  if (!std::exchange(greeted_, true) && dataCenter().level() >= kNoticesFrom) {
    if (std::exchange(isUpdated, false)) stage_.showUpdateNotice();
    stage_.showActivityNotice();
  }
  if (std::exchange(isFromJianyu, false)) stage_.reqPrison();
}

void TownHandler::clear() {
  // A second call finds no town and does nothing.
  if (!town_) return;
  town_ = 0;
  loaded_ = false;
  // Keeps a collect() that hasn't run yet from counting for a town that was left.
  soon_.stop();
  people_.clear();
  others_.clear();
  if (!std::exchange(music_, {}).empty()) soundHandler().stopMusic();
  stage_.clearTown();
}

// Gives the first town listed for the chapter, or 0 if it has none.
int TownHandler::townOfChapter(int chapter) const {
  for (auto& row : tables_.rows("town"))
    if (row["chapter"].whole() == chapter) return row["id"].whole();
  return 0;
}

// The captain

void PlayerHandler::initPlayer(Fighter& character) {
  // Takes the listeners off the character before, so only one is ever led from here.
  clear();
  world_.player = &character;
  character.isPlayer = true;
  const auto on = [&](const char* event, Events::Fn fn) {
    character.events.add(event, std::move(fn), "playerHandler");
  };
  if (!world_.isBattle) {
    isSwallowTouch = true;
    // This bucket is asked after kTouchPriority_standardLow, so things on the map that can be
    // tapped go before the ground.
    touches_.add(*this, kTouchPriority_low);
    return on("arrived", [this](auto&) { onPlayerMoveEnd(); });
  }
  attacks_.init(character);
  on("comboStoped", [this](auto&) { input_.checkToResumeMoving(); });
  on("onOneSkillOver", [this](const Event& event) {
    // any_cast on a pointer gives null when the event carries no string; that case resumes like
    // any skill not starting with J.
    const auto* skill = std::any_cast<std::string>(&event.data);
    if (skill && skill->starts_with('J')) input_.checkToResumeMoving();
    else checkToResumeAction();
  });
  for (auto* event : {"grounded", "onGetUp", "onHitOver"}) on(event, [this](auto&) { checkToResumeAction(); });
}

void PlayerHandler::clear() {
  touches_.remove(*this, kTouchPriority_low);
  hold_.stop();
  // Reaches into the character, so it must be called while that one still exists.
  if (auto* one = std::exchange(world_.player, nullptr))
    for (auto* event : {"arrived", "comboStoped", "onOneSkillOver", "grounded", "onGetUp", "onHitOver"})
      one->events.remove(event, "playerHandler");
  if (std::exchange(marked_, false)) stage_.showPathMarker(false);
}

void PlayerHandler::checkToResumeAction() {
  // An attack that is still wanted goes before walking on.
  if (stage_.hasPendingAttack()) attacks_.onAtkBtnDown();
  else input_.checkToResumeMoving();
}

bool PlayerHandler::canPlayerMove(const Fighter& one) {
  return !one.isInTheAir() && !AttackHandler::isPlayerAttacking(one) && CanStance2Run(one.stance);
}
bool PlayerHandler::canJump() const { return player() && !attacks_.isAttacking() && player()->stance < kStance_hurt; }

// Who holds the finger down leads him on.
bool PlayerHandler::onTouchBegan(Point p) {
  if (!player()) return false;
  finger_ = p;
  // Converts the finger's place anew at each step, because the same spot on the screen may by then
  // be another on the map.
  const auto go = [this] { movePlayerTo(stage_.positionFromScreen(finger_), {MoveType::touch, MoveType::map}); };
  go();
  // The first step is taken at once; after 0.3 seconds this timer is replaced by one that repeats.
  hold_ = after(kHold, [this, go] { hold_ = every(kHold, go); });
  return true;
}

void PlayerHandler::movePlayerTo(Point to, MoveType type, bool noMarker) {
  if (!player()) return;
  move_ = type;
  const bool finds = type.s == MoveType::automatic;
  // The path marker is only touched when it has to change: shown for walks to an NPC, hidden as
  // soon as a finger takes over.
  if (finds != std::exchange(marked_, finds)) stage_.showPathMarker(finds);
  // Someone 12 across and 16 up from the goal is exactly 20 away and has already arrived, so the
  // arrival is handled without a walk.
  if ((player()->location.point() - to).length() <= kArrived) return onPlayerMoveEnd();
  if (!noMarker) stage_.showTouchMarker(to);
  if (canMove()) player()->moveTo(to);
}

void PlayerHandler::onPlayerMoveEnd() {
  if (!player()) return;
  if (move_.s == MoveType::automatic && std::exchange(marked_, false)) stage_.showPathMarker(false);
  // Target and kind of walk are taken out before anything is called, so one arrival can't set off
  // a second talk. Arriving after a touch on the map forgets the target without talking.
  const auto target = std::exchange(target_, {});
  const bool talks = std::exchange(move_, {}).t == MoveType::NPC && target;
  if (!talks) return;
  if (target->portal) return stage_.openStagePortal();
  stage_.reqTalkList(*target);
  if (tasks) tasks->npcInfo = Json(target->info).set("uid", target->uid);
}

void PlayerHandler::goTo(const TownNPC& npc) {
  // Set before the walk, because movePlayerTo() may arrive at once and needs it. It is a copy, as
  // the town's list can change on the way.
  target_ = npc;
  movePlayerTo(npc.at, {MoveType::automatic, MoveType::NPC});
}

void PlayerHandler::moveToNPC(int npc) {
  if (!player()) return;
  const auto one = std::ranges::find(town_.people(), npc, &TownNPC::id);
  if (one == town_.people().end()) return print("playerHandler.moveToNPC() 没找到NPC");
  goTo(*one);
}
void PlayerHandler::moveToPortal() {
  const auto one = std::ranges::find(town_.people(), true, &TownNPC::portal);
  if (one == town_.people().end()) return print("playerHandler.moveToPortal() failed");
  goTo(*one);
}

// Somewhere else the player chooses the way there himself; the next town that loads settles it.
void PlayerHandler::whenIn(int town, std::function<void()> then) {
  if (town == town_.town()) return then();
  stage_.showWorldMap(town);
  arrival_ = town_.onTownLoaded.connect([this, town, then = std::move(then)] {
    // Stopping the connection may destroy this very function with what it captured, so both values
    // needed afterwards are copied to locals first.
    const auto once = then;
    const bool there = town == town_.town();
    arrival_.stop();
    if (there) once();
  });
}
void PlayerHandler::moveToChapterNPC(int npc) {
  // The fourth digit is the chapter: NPC 10235 belongs to chapter 3. Shorter numbers name none and
  // are ignored.
  const auto digits = std::to_string(npc);
  if (digits.size() < 4) return;
  whenIn(town_.townOfChapter(digits[3] - '0'), [this, npc] { moveToNPC(npc); });
}
void PlayerHandler::moveToChapterPortal(int chapter) {
  whenIn(town_.townOfChapter(chapter), [this] { moveToPortal(); });
}

void PlayerHandler::setMasterId(const std::string& uid) {
  const bool was = player() && master_ == player()->uid;
  master_ = uid;
  const bool is = player() && master_ == player()->uid;
  // Only a change in whether this player is the master matters; a change between two others leaves
  // the monsters alone.
  if (!world_.isBattle || was == is) return;
  for (auto* monster : world_.ofType(kSprite_monster)) {
    if (!is) {
      monster->ai.reset();
      monster->netType = RECEIVER;
    }
    // If the fight's AI hasn't begun, a new master leaves the monsters as they are here.
    if (is && world_.aiStarted) {
      startMonsterAI(world_, *monster);
      monster->netType = SENDER;
    }
  }
}

// Skills

void SkillTickHandler::init() {
  clear();
  timer_ = every(0.33, [this] { regenerate(); });
}
void SkillTickHandler::clear() {
  timer_.stop();
  players_.clear();
  colding_.clear();
}

void SkillTickHandler::regenerate() {
  // Those who have left go first, as the loop below relies on finding everyone.
  std::erase_if(players_, [this](auto& uid) { return !world_.spriteWithId(uid); });
  for (auto& uid : players_) {
    Fighter& one = *world_.spriteWithId(uid);
    if (one.MP >= PLAYER_MP_MAX) continue;
    // One point every 0.33 seconds makes about three a second, up to PLAYER_MP_MAX.
    one.setMP(one.MP + 1);
    refreshSkillButtons(one);
  }
}

double SkillTickHandler::getSkillCD(const std::string& skill) const {
  const auto row = world_.skills.find(skill);
  if (row == world_.skills.end()) warnOnce("没有找到技能的冷却时间{}", skill);
  // A skill without a row has no cooldown, so it can be used again at once.
  return row == world_.skills.end() ? 0 : row->second.cdTime;
}
void SkillTickHandler::markColding(const std::string& character, const std::string& skill) {
  // The length is looked up when the skill is used; using it again starts the time anew.
  colding_[{character, skill}] = {tickHandler().getTime(), getSkillCD(skill)};
}
bool SkillTickHandler::isColding(const std::string& character, const std::string& skill) {
  const auto one = colding_.find({character, skill});
  if (one == colding_.end()) return false;
  // A skill used at 10 with a cooldown of 5 is still cold at 14.9 and free at 15, when its entry
  // is dropped.
  if (tickHandler().getTime() - one->second.start < one->second.cd) return true;
  colding_.erase(one);
  return false;
}

}  // namespace legacy
