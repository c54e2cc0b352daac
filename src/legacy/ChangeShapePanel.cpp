/*
 * Shows a line-up board with six heads and starts a fight against a stage or an arena opponent.
 * setInfo() brings the target and the type of line-up; setData() draws the board and heads for
 * that type, and runs again when the card bag changes. Touches go straight on to the board.
 */
#include "ChangeShapePanel.h"

#include "arena.pb.h"
#include "battle_handler.h"
#include "data_center.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "icons.h"
#include "lineup/GenghuanPanel.h"
#include "lineup_board.h"
#include "log.h"
#include "stages/keys.h"
#include "ui_keys.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public ChangeShapePanel {
 public:
  using ChangeShapePanel::key;
  static constexpr auto layout = "legacy/ChangeShapePanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("fanhuiMBn", [this] { close(); });
    button("genghuanMBn", [this] { onGenghuan(); });
    button("tzMBn", [this] { onFight(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { setData(); }));
    on<ZhenrongInnerChangeResultMessage>([](auto& answer) {
      if (answer.state() == 0) print("位置交换成功");
    });
    setData();
  }

  void setInfo(const Info& info, int type) override {
    info_ = info;
    type_ = type;
    // The button is hidden for the one type named here; onFight() has no request for it.
    ui.get<Node>("tzMBn").setVisible(type != kCardPos_Pvp_FS);
    // Until the cards are loaded nothing is drawn here; the cardBagChanged listener does it later.
    if (cardBagLoaded()) setData();
  }

 private:
  void setData() {
    print("清空数据");
    board_.show(type_);
    const auto heroes = heroesInLineup(type_);
    for (size_t i = 0; i < 6; ++i) {
      Node& head = ui.get<Node>(fmt::format("peo{}Nod", i + 1));
      // With four heroes, places 5 and 6 get an empty card. Only a tap on such a place opens the
      // panel for changing heroes.
      const bool taken = i < heroes.size();
      showIcon(head, getHeadIconById(taken ? CardView::of(*heroes[i]) : CardView{}));
      onTap(head, [this, taken] {
        if (!taken) onGenghuan();
      });
    }
  }

  void onGenghuan() { gameUI().openOrGet<GenghuanPanel>().show(type_); }

  // The server fights with the line-up that it kept last.
  void onFight() {
    // Copied because close() may end this panel's life; after it the members must not be read.
    const Info info = info_;
    const int type = type_;
    gameUI().remove(kCCB_MainPanel);
    close();
    if (type == kCardPos_FB_GJ) {
      gameUI().remove(kCCB_FubenPanel);
      gameUI().remove(kCCB_FubenInfoPanel);
      FBStartFightRequestMessage fight;
      fight.set_fbid(info.fbID);
      fight.set_stage(1);
      battleHandler().begin({.stage = info.fbID}, fight);
    } else if (type == kCardPos_Pvp_GJ) {
      ArenaStartFightRequestMessage fight;
      fight.set_playeruid(info.playerUID);
      battleHandler().begin({.mode = kBattle_Pvp}, fight);
    }
  }

  void touchBegan(Point p) override { board_.touchBegan(p); }
  void touchMoved(Point p) override { board_.touchMoved(p); }
  void touchEnd(Point p) override { board_.touchEnd(p); }

  Info info_;
  // Has a value from the start, since the constructor draws before setInfo() is called.
  int type_ = kCardPos_FB_GJ;
  LineupBoard board_{*this};
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
