/*
 * Draws the loading screen and steers it through free functions. show() opens the panel, or takes
 * the open one, and resets both texts and the bar. The setters look the panel up on each call and
 * pass the value on if it is there. The two texts share one line, so changing one also moves the
 * other.
 */
#include "loading_panel.h"

#include "build.h"
#include "clock.h"
#include "config.h"
#include "game_ui.h"
#include "rich_label.h"
#include "ui_keys.h"

namespace {

constexpr float kBarWidth = 450, kMarkerStart = -226;

class Panel : public Screen {
 public:
  static constexpr auto key = kCCB_LoadingPanel;
  explicit Panel(Layout& layout) : Screen(layout) {
    // Answering true takes the touch, so the screens below don't react during loading.
    node().onTouch({.began = [](Point) { return true; }});
    if (build().GAME_QUDAO == 2) bgSpr.setFrame("loadpnl_bg.jpg");
    if (build().GAME_QUDAO == 3) bgSpr.setFrame("loadpnl_bg2.jpg");
    auto tips = config().table("systemTips");
    // Tips are numbered from 1, not 0. An empty table or an empty text leads to the usual tip.
    std::string tip = tips.empty() ? "" : tips[randomSource().between(1, int(tips.size()))].text("content");
    if (tip.empty()) tip = kUsualTip;
    TextStyle style = textStyle("body");
    style.size = 25;
    tipsNod.add<RichLabel>(tip, 500, style);
  }
  void setText1(const std::string& text) {
    descTTF.setText(text);
    progressTTF.setX(descTTF.x() + descTTF.width());
  }
  // Centres the pair around 0: widths of 200 and 60 put the first text at -130 and the second at
  // 70. setText1() doesn't centre, so show() calls this after it.
  void setText2(const std::string& text) {
    progressTTF.setText(text);
    descTTF.setX(-(descTTF.width() + progressTTF.width()) / 2);
    progressTTF.setX(descTTF.x() + descTTF.width());
  }
  // At 0.5 the bar is at 50 percent and the marker at -226 + 225, one unit left of the bar's x.
  void setProgress(double fraction) {
    progressSpr.setPercent(float(fraction) * 100);
    markerSpr.setX(progressSpr.x() + kMarkerStart + float(fraction) * kBarWidth);
  }

 private:
  Sprite& bgSpr = outlet("bgSpr");
  Bar& progressSpr = outlet("progressSpr");
  Sprite& markerSpr = outlet("markerSpr");
  Label& descTTF = outlet("descTTF");
  Label& progressTTF = outlet("progressTTF");
  Node& tipsNod = outlet("tipsNod");
};
const RegisterScreen<Panel> registered;

}  // namespace

void LoadingPanel::show(const std::string& text) {
  auto& panel = gameUI().openOrGet<Panel>(kUIDepth_high);
  panel.setText1(text);
  panel.setText2("");
  panel.setProgress(0.01);
}
void LoadingPanel::setText1(const std::string& text) {
  if (auto* panel = gameUI().get<Panel>()) panel->setText1(text);
}
void LoadingPanel::setText2(const std::string& text) {
  if (auto* panel = gameUI().get<Panel>()) panel->setText2(text);
}
void LoadingPanel::setProgress(double fraction) {
  if (auto* panel = gameUI().get<Panel>()) panel->setProgress(fraction);
}
void LoadingPanel::remove() { gameUI().remove(kCCB_LoadingPanel); }
