#include "ProtectClr.h"
#include "action.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "help_panels.h"
#include "icons.h"
#include "page.h"
#include "protect.pb.h"
#include "shop/ShopClr.h"
#include "sound_handler.h"

namespace {

constexpr int kWaves = 16, kShown = 4, kPlaces = kShown + 1, kStockHead = 10001001;
constexpr double kAdvance = 2, kPulse = 0.3;
enum State { kMoving = -1, kChest = 1, kFinished = 3 };

// The road to the princess: who comes next, and who waits behind. Each time a chest is opened they all come nearer.
class ProtectPrincessPanelScreen final : public BaseItem, public ProtectPrincessPanel {
 public:
  using ProtectPrincessPanel::key;
  explicit ProtectPrincessPanelScreen(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    sound("ui_box");
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("guizeMBn", [] { showRules("protect"); });
    button("resetMBn", [this] { reset(); });
    button("sweepMBn", [this] { sweep(); });
    button("fightMBn", [this] { go(); });
    button("pshopMBn", [] { room<ShopClr>().shopQuery(TYPE_PROTECT); });
    for (int place = 1; place <= kPlaces; ++place)
      homes_.push_back({at("wave", place).position(), at("wave", place).scale()});
    onTap(at("wave", 1), [this] { go(); });
    on<ProtectQueryResultMessage>([this](auto& now) { show(now); });
    for (auto& [name, at] : {std::pair{"ui_xingxing1", Point{120, 640}}, {"ui_xingxing2", {578, 730}}})
      effect(name, ui.get<Node>("centerNod"), at, {.loop = true});
    client().send(ProtectQueryRequestMessage());
  }

  void playAnimation() override {
    if (siege_.gatestate() != kChest) return;
    if (siege_.curgate() >= kWaves) return shouWinAnim();
    siege_.set_gatestate(kMoving);
    moving_ = true;
    jiantouSpr.setVisible(false);
    at("wave", 1).setVisible(false);
    for (int place = 2; place <= kPlaces; ++place) {
      const auto& [to, scale] = homes_[size_t(place - 2)];
      fill(place);
      at("wave", place).run(act::parallel(act::moveTo(kAdvance, to), act::scaleTo(kAdvance, scale)));
      at("body", place).run(act::forever(act::sequence(act::scaleTo(kPulse, 0.8f), act::scaleTo(kPulse, 1))));
    }
    arrival_ = after(kAdvance, [this] {
      siege_.set_curgate(siege_.curgate() + 1);
      draw();
      ui.run("item2TL");  // more lively: the way is open
    });
  }

  void shouWinAnim() override {
    siege_.set_gatestate(kFinished);
    siege_.set_curgate(kWaves);
    siege_.set_iscansweep(true);
    draw();
  }

 private:
  Node& at(const char* part, int place) { return ui.get<Node>(fmt::format("{}{}Nod", part, place)); }

  void show(const ProtectQueryResultMessage& now) {
    siege_ = now;
    siege_.set_curgate(std::clamp(now.curgate(), 1, kWaves));
    draw();
  }

  void draw() {
    arrival_.stop();
    moving_ = false;
    const int wave = siege_.curgate();
    const bool won = wave >= kWaves && siege_.gatestate() == kFinished, chest = siege_.gatestate() == kChest;
    titleBTF.setText(fmt::format("第{}波敌人即将到来", wave));
    ui.get<Label>("numBTF").setText(siege_.remainresetcount());
    for (int place = 1; place <= kPlaces; ++place) {
      Node& node = at("wave", place);
      node.stopAllActions();
      at("body", place).stopAllActions();
      at("body", place).setScale(1);
      node.setPosition(homes_[size_t(place - 1)].at);
      node.setScale(homes_[size_t(place - 1)].scale);
      fill(place);
      if (won || place > kShown) node.setVisible(false);
    }
    ui.get<Node>("winNod").setVisible(won);
    ui.get<Node>("fightNod").setVisible(!won);
    ui.get<Node>("finishBTF").setVisible(!won && wave >= kWaves);
    ui.get<Label>("fightBTF").setText(chest ? "开宝箱" : "迎敌");
    ui.get<Node>("body1Nod").setVisible(!chest);
    ui.get<Node>("chestNod").setVisible(chest);
    if (chest) ui.run("chestTL");
    if (won) ui.run("lightTL");
    jiantouSpr.setVisible(!won);
    if (!chest && siege_.gatestate() != kFinished) ui.run("item1TL");
    const bool sweeps =
        siege_.remainresetcount() <= 0 && dataCenter().vip() >= config().table("protectSweepConfig").num("vipLimit");
    ui.get<Node>("resetNod").setVisible(!sweeps);
    ui.get<Node>("sweepMBn").setVisible(sweeps);
  }

  // Shows the wave that stands in this place now. Behind the last one there is nobody.
  void fill(int place) {
    const int wave = siege_.curgate() + place - 1;
    const ProtectGateInfo* gate = nullptr;
    for (auto& one : siege_.gateinfo())
      if (one.gateid() == wave) gate = &one;
    at("wave", place).setVisible(gate && wave <= kWaves);
    if (!gate) return;
    showHead(at("head", place), gate->headcardid() ? gate->headcardid() : kStockHead, 130);
    showIcon(at("num", place), {digits("num/n", wave)});
    ui.get<Label>(fmt::format("lv{}TTF", place)).setText(fmt::format("Lv.{}", gate->level()));
  }

  void go() {
    if (siege_.gatestate() == kFinished || moving_) return;
    if (siege_.gatestate() == kChest) {
      soundHandler().playUISound("ui_box");
      rememberHeroes();
      return request(ProtectDrawAwardRequestMessage());
    }
    if (!siege_.curgate()) return;
    ProtectCheckEnemyRequestMessage enemy;
    enemy.set_gate(siege_.curgate());
    client().send(enemy);
  }

  void reset() {
    if (!siege_.remainresetcount()) return say("重置次数已用完！");
    confirm("选择重置后，当前进度将清零是否继续？",
            [this] { ask(ProtectResetRequestMessage(), [] { client().send(ProtectQueryRequestMessage()); }); });
  }

  void sweep() {
    if (!siege_.iscansweep()) return createAutoCloseAlert("保卫公主通关，扫荡功能开启，每天限定一次");
    if (siege_.sweepcount() > 0) return createAutoCloseAlert("亲,今天已经扫荡过了!");
    rememberHeroes();
    ask(ProtectSweepRequestMessage(), [this] { siege_.set_sweepcount(1); });
  }

  struct Home {
    Point at;
    float scale;
  };
  std::vector<Home> homes_;          // where the waves stand, the nearest first
  ProtectQueryResultMessage siege_;  // moves on with the road
  Timer arrival_;
  bool moving_ = false;
  Label& titleBTF = outlet("titleBTF");
  Node& jiantouSpr = outlet("jiantouSpr");
};

const RegisterScreen<ProtectPrincessPanelScreen> registered;

}  // namespace
