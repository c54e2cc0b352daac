#include "EscortClr.h"
#include "clock.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "help_panels.h"
#include "keys.h"
#include "navigation.pb.h"
#include "neighbours.h"
#include "page.h"

namespace {

constexpr float kSwipe = 320;
constexpr int kSlots = 2, kRaidBack = 3600;

// A route: the player's ship and its clock, and two others that could be raided.
class NavigationLineItem final : public BaseItem {
 public:
  static constexpr auto key = kItem_NavigationLine;
  explicit NavigationLineItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("refreshMBn", [] { gameUI().openOrGet(kCCB_NavigationDialogPanel); });
    button("guizeMBn", [] { showRules("navigation"); });
    button("logMBn", [] { gameUI().openOrGet(kCCB_NavigationLogPanel); });
    button("radarMBn", [this] { refreshRadar(); });
    button("leftMBn", [this] { turn(-1); });
    button("rightMBn", [this] { turn(1); });
    onTap(ui.get<Node>("myfleetSpr"), [] { gameUI().openOrGet(kCCB_MyFleetPanel); });
    for (int slot = 1; slot <= kSlots; ++slot)
      onTap(ui.get<Node>(fmt::format("fight{}Spr", slot)), [this, slot] { raid(prey_[size_t(slot - 1)]); });
    onSwipe(ui.get<Node>("swipeNod"), [this](int step) { turn(step); }, {.reach = kSwipe});
    on<NavQueryResultMessage>([this] { show(); });
    on<NavFlushRadarResultMessage>([this] { show(); });
    on<NavZhanbaoDrawResultMessage>([this] { show(); });
    every(1, [this] { tick(); });
    show();
  }

 private:
  void show() {
    const auto sea = clr_.sea();
    const auto routes = clr_.routes();
    if (!sea || routes.empty()) return;
    const int route = clr_.route();
    ui.get<Node>("leftMBn").setVisible(route != routes.front() || clr_.hasSpareShip());
    ui.get<Node>("rightMBn").setVisible(route != routes.back());
    ui.get<Node>("refreshMBn").setVisible(sea->goodsid());
    ui.get<Node>("tipSpr").setVisible(sea->zhanbaored());
    showRouteName(ui, route);
    ui.get<Label>("radarCostTTF").setText(sea->flushradarneedcoin());
    ui.get<Label>("robCountTTF").setText(fmt::format("{}/{}", sea->remaindajiecount(), sea->totaldajiecount()));
    ui.get<Node>("myfleetNod").setVisible(clr_.own(route));
    showPrey();
    tick();
  }

  // Shows the other captains' convoys that can still be robbed.
  void showPrey() {
    prey_ = {};
    size_t next = 0;
    for (auto* convoy : clr_.convoys(clr_.route()))
      if (next < prey_.size() && !clr_.isOwn(*convoy) &&
          !std::ranges::all_of(convoy->navplayer(), [](auto& one) { return one.alreadydajiesuccess(); }))
        prey_[next++] = convoy->husongid();
    for (int slot = 1; slot <= kSlots; ++slot) {
      const auto* convoy = at(prey_[size_t(slot - 1)]);
      ui.get<Node>(fmt::format("enemy{}Nod", slot)).setVisible(convoy);
      if (!convoy) continue;
      const auto& first = convoy->navplayer(0);
      ui.get<Label>(fmt::format("enemy{}TTF", slot))
          .setText(convoy->navplayer_size() > 1 ? first.playername() + " 等2人" : first.playername());
    }
  }

  Convoy* at(const std::string& id) const {
    for (auto* convoy : clr_.convoys(clr_.route()))
      if (convoy->husongid() == id) return convoy;
    return nullptr;
  }
  void raid(const std::string& id) {
    if (const auto* convoy = at(id)) openCombat(*convoy);
  }

  void tick() {
    const auto sea = clr_.sea();
    if (!sea) return;
    bool due = false, gone = false;
    if (const auto* own = clr_.own(clr_.route())) {
      const auto left = clr_.left(*own);
      ui.get<Label>("timeTTF").setText(hoursText(std::max<int64_t>(left, 0)));
      due = left <= 0;
    }
    ui.get<Label>("clockTTF").setText("当前时间：" + dateText("%H:%M:%S", clr_.now()));
    if (sea->remaindajiecount() == sea->totaldajiecount()) {
      ui.get<Label>("huifuTTF").setText("当前打劫次数已满！");
    } else {
      const auto left = sea->lastdajieflushtime() / 1000 + kRaidBack - clr_.now();
      ui.get<Label>("huifuTTF").setText("打劫回复：" + hoursText(std::max<int64_t>(left, 0)));
      due |= left <= 0;
    }
    const auto convoys = clr_.convoys(clr_.route());
    for (auto* convoy : convoys) {  // a ship that has left the route can't be raided any more
      if (clr_.isOwn(*convoy) || clr_.left(*convoy) > 0) continue;
      for (auto& one : *convoy->mutable_navplayer()) {
        gone |= !one.alreadydajiesuccess();
        one.set_alreadydajiesuccess(true);
      }
    }
    if (gone) showPrey();
    due |= convoys.size() > 1 && clr_.radarLeft(clr_.route()) <= 0;
    due ? clr_.refresh() : clr_.upToDate();
  }

  void refreshRadar() {
    if (!clr_.sea()) return;
    if (dataCenter().gold() < clr_.sea()->flushradarneedcoin()) return ::say("金币不足！");
    NavFlushRadarRequestMessage radar;
    radar.set_routetype(clr_.route());
    client().send(radar);
  }

  // Goes to the next route on that side. To the left of the first one is the quay.
  void turn(int step) {
    const auto routes = clr_.routes();
    const auto at = std::ranges::find(routes, clr_.route()) - routes.begin() + step;
    if (at >= 0 && at < int(routes.size())) {
      clr_.choose(routes[size_t(at)]);
      show();
    } else if (at < 0 && clr_.hasSpareShip()) clr_.showQuay();
  }

  EscortClr& clr_ = room<EscortClr>();
  std::array<std::string, kSlots> prey_;  // whose ships are shown
};

const RegisterScreen<NavigationLineItem> registered;

}  // namespace
