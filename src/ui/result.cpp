#include "result.h"

#include "account.pb.h"
#include "action.h"
#include "common.h"
#include "data_center.h"
#include "game_ui.h"
#include "page.h"
#include "platform.h"
#include "sound_handler.h"

namespace {
constexpr double kButtonsBack = 3;   // after a request without an answer

void openEquipment() {
  onBeibao();
  if (auto* bag = dynamic_cast<Tabbed*>(gameUI().get(kCCB_BeibaoItem))) bag->onChangeTag(kType_ZB);
}
}  // namespace

FightDoor& fightDoor() {
  static FightDoor door;
  return door;
}

ResultScreen::ResultScreen(Layout& layout, ResultKind fight) : BasePanel(layout), kind(std::move(fight)) {
  sound("ui_battle_win");
  sound("ui_battle_failed");
  bind("sureMBn", [this] { confirm(); });
  bind("replayMBn", [this] { fightDoor().replay(kind.fight); });
  if (auto* data = find<Button>("dataMBn")) wire(*data, [] { fightDoor().statistics(); });
  bind("yxjjMBn", [this] { leaveTo(onCardsBag); });
  bind("yxsjMBn", [this] { leaveTo(onCardsBag); });
  bind("zbqhMBn", [this] { leaveTo(openEquipment); });
  bind("zhyxMBn", [this] { leaveTo(onDrawCard); });
}

// Each acts once.
void ResultScreen::bind(const std::string& name, std::function<void()> fn) {
  auto* button = find<Button>(name);
  if (!button) return;
  wire(*button, [this, fn = std::move(fn)] {
    setAllButtonEnabled(false);
    after(kButtonsBack, [this] { setAllButtonEnabled(true); });
    fn();
  });
}

void ResultScreen::over(std::shared_ptr<google::protobuf::Message> result, bool won) {
  if (kind.stored) dataCenter().setLastResult(std::move(result));
  if (!kind.mission.empty()) {
    if (won) platform().report("TDCCMission.onCompleted", {{"mission", kind.mission}});
    else platform().report("TDCCMission.onFailed", {{"mission", kind.mission}, {"cause", "打败了"}});
  }
  soundHandler().playUISound(won ? "ui_battle_win" : "ui_battle_failed");
  soundHandler().pauseMusicFor(won ? 5 : 8, *this);
  const auto show = [this](std::initializer_list<const char*> names, bool on) {
    for (auto* name : names)
      if (auto* node = find(name)) node->setVisible(on);
  };
  show({"winNod", "ttfNod", "currentexpTTF", "starNod"}, won);
  show({"loseNod"}, !won);
  show({"replayMBn", "huifangBTF"}, won || kind.replayLost);
  if (auto* level = find<Label>("lvBTF")) level->setText(dataCenter().level());
  if (auto& role = dataCenter().roleBaseInfo()) showExperience(role->exp());
}

void ResultScreen::showExperience(int exp) {
  auto* bar = find<Bar>("progressSpr");
  if (!bar) return;
  const int level = dataCenter().level();
  bar->setPercent(experiencePercent(level, exp));
  if (auto* text = find<Label>("currentexpTTF")) text->setText(experienceText(level, exp));
}

void ResultScreen::celebrate(int stars, std::vector<std::shared_ptr<Node>> rewards) {
  if (std::exchange(celebrated_, true)) return;   // a second answer only refills the screen
  for (auto& reward : rewards) reward->setVisible(false);
  const auto all = outlets<Sprite>("xjS", 1, 3, "Spr");
  stars = std::clamp(stars, 0, int(all.size()));
  for (int i = 0; i < int(all.size()); ++i) {
    all[size_t(i)]->setVisible(false);
    all[size_t(i)]->moveBy(float(3 - stars) * all[size_t(i)]->width() * all[size_t(i)]->scale() / 2, 0);
  }
  auto& main = ui.get<Node>("mainNod");
  main.setScale(0.3f);
  main.run(act::sequence(act::scaleTo(0.2, 1), act::call([=, this] { land(0, stars, rewards); })));
}

void ResultScreen::land(int star, int stars, std::vector<std::shared_ptr<Node>> rewards) {
  if (star > 0) {
    if (layerTouch()) layerTouch()->setScale(1.5f);   // its edges stay out of sight
    gameUI().shake();
  }
  if (star == stars) {
    shine();
    return reveal(rewards);
  }
  Sprite& sprite = *outlets<Sprite>("xjS", 1, 3, "Spr")[size_t(star)];
  const float scale = sprite.scale();
  sprite.setVisible(true);
  sprite.setScale(scale * 3);
  sprite.run(act::sequence(act::parallel(act::fadeIn(0.4), act::scaleTo(0.4, scale)),
                           act::call([=, this] { land(star + 1, stars, rewards); })));
}

void ResultScreen::shine() {
  auto* light = find("light1Spr");
  if (!light || light->visible()) return;
  light->setVisible(true);
  light->run(act::forever(act::rotateBy(12, 360)));
}

void ResultScreen::reveal(const std::vector<std::shared_ptr<Node>>& rewards) {
  double delay = 0;
  for (auto& reward : rewards) after(std::exchange(delay, delay + 0.3), [reward] { reward->setVisible(true); });
}

void ResultScreen::leaveTo(std::function<void()> place) {
  const Key key = this->key();
  leaveFight();
  place();
  gameUI().remove(key);
}

void leaveFight() {
  dataCenter().setIsReplay(false);
  fightDoor().quit();
  dataCenter().setLastResult(nullptr);
  if (gameUI().canOpen(kCCB_MainPanel)) gameUI().showUI(kCCB_MainPanel, kUIDepth_low - 1);
}

void returnToHub(Key result, Key hub, Key log) {
  gameUI().remove(result);
  leaveFight();
  gameUI().openOrGet(hub);
  if (!log.empty()) gameUI().openOrGet(log);
}
