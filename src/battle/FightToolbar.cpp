#include "FightToolbar.h"

#include "battle_handler.h"
#include "build.h"
#include "channel.h"
#include "data_center.h"
#include "screen.h"
#include "sound_handler.h"

namespace {

constexpr int kUnpausable[] = {10720001, 10700001, 10700002};  // the first stages

int fastestSpeed() {
  if (dataCenter().vip() >= channel().topSpeedVip) return 3;
  return dataCenter().level() >= FightToolbar::kMaxLevelSpeed ? 2 : 1;
}

class Panel final : public BasePanel, public FightToolbar {
 public:
  static constexpr auto key = FightToolbar::key;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    layerTouch()->setVisible(false);
    pauseNod.setVisible(false);
    pauseNod.onTouch({});  // nothing below it is to be tapped
    beginNod.setVisible(false);
    limitTTF.setText(fmt::format("{}级开启2倍速，VIP{}开启3倍速", kMaxLevelSpeed, channel().topSpeedVip));
    limitTTF.setVisible(false);
    goldNod.setVisible(fight.id > 0);
    sound("ui_battle_begin");
    const bool guided = battleHandler().isInBattleGuide();
    topNod.setVisible(!guided);
    bottomNod.setVisible(!guided);
    setHuihe(0);
    setSpeed(std::min(std::max(1, dataCenter().gameSpeed()), fastestSpeed()));
    showPause();
  }

  void setHuihe(int round) override { huiheTTF.setText(fmt::format("{}/{}", round, fight.mode->rounds)); }
  void setTopNodeVisible(bool on) override { topNod.setVisible(on); }
  void setBeginNodeVisible(bool on) override {
    beginNod.setVisible(on);
    if (on) ui.run("beginTL");
    else soundHandler().playUISound("ui_battle_begin");
  }
  void addGold(int amount) override {
    if (fight.id > 0) goldTTF.setText(gold += amount);
  }
  void setStuck(bool on) override {
    showPause();
    if (!on) return;
    bottomNod.setVisible(true);
    pauseMBn.setVisible(true);
    endNod.setVisible(false);
    exitNod.setVisible(true);
  }

 private:
  void setSpeed(int choice) {
    speed = choice;
    speedMBn.setNormalFrame(fmt::format("tool_x{}.png", choice));
    battleHandler().setGameSpeed(choice);
  }
  void onSpeed() {
    const int fastest = fastestSpeed();
    if (fastest == 1) {
      limitTTF.setVisible(true);
      ui.run("limitTL");
    }
    setSpeed(speed + 1 > fastest ? 1 : speed + 1);
    dataCenter().setGameSpeed(speed);
  }
  void showPause() {
    const auto& mode = *fight.mode;
    const bool skips = mode.maySkip && mode.maySkip(), replay = battleHandler().battleIsReplay();
    const bool never = std::find(std::begin(kUnpausable), std::end(kUnpausable), fight.id) != std::end(kUnpausable);
    pauseMBn.setVisible(!never && (mode.pausesLive || replay || skips));
    endNod.setVisible(skips || mode.saysEnd);
    exitNod.setVisible(!endNod.visible());
  }
  void onPause() {
    if (!battleHandler().isOver()) battleHandler().pauseGame();  // else its result is on the way
    pauseNod.setVisible(true);
  }
  void onGoon() {
    battleHandler().resumeGame();
    pauseNod.setVisible(false);
  }
  void onReturn() {
    if (battleHandler().goBack()) pauseNod.setVisible(false);
  }

  const FightSetup& fight = battleHandler().setup();
  int speed = 1;
  int64_t gold = 0;
  Node& topNod = outlet("topNod");
  Node& bottomNod = outlet("bottomNod");
  Node& pauseNod = outlet("pauseNod");
  Node& beginNod = outlet("beginNod");
  Node& goldNod = outlet("goldNod");
  Node& exitNod = outlet("exitNod");
  Node& endNod = outlet("endNod");
  Label& huiheTTF = outlet("huiheTTF");
  Label& goldTTF = outlet("goldTTF");
  Label& limitTTF = outlet("limitTTF");
  Button& speedMBn = button("speedMBn", [this] { onSpeed(); });
  Button& pauseMBn = button("pauseMBn", [this] { onPause(); });
  Button& backMBn = button("backMBn", [this] { onReturn(); });
  Button& goonMBn = button("goonMBn", [this] { onGoon(); });
};

const RegisterScreen<Panel> registered;

}  // namespace
