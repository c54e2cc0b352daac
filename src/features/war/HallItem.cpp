#include "ChoiceFormationPanel.h"
#include "GuozhanClr.h"
#include "TroopCell.h"
#include "config.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "help_panels.h"
#include "icons.h"
#include "keys.h"
#include "page.h"

namespace {

// The guild's hall, from where its commander sends the troops that wait there.
class HallItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_HallItem;
  explicit HallItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("smMBn", [] { showRules("guozhan"); });
    button("signMBn", [this] { signIn(); });
    troops.each() = [this](TroopCell& cell, int i) { fill(cell, i); };
    on<HallQueryResultMessage>([this](auto& hall) { show(hall); });
  }

 private:
  void show(const HallQueryResultMessage& hall) {
    signed_ = hall.issign();
    auto tell = [this](const char* label, const auto& text) { ui.get<Label>(label).setText(text); };
    tell("nameBTF", hall.ghname());
    tell("countBTF", hall.peonum());
    tell("troopsBTF", hall.zhenrongs_size());
    tell("killBTF", hall.killnum());
    tell("levelBTF", fmt::format("大厅{}级", hall.halllevel()));
    const int needed = config().table("hallLevelConfig")[hall.halllevel() + 1].num("exp");
    ui.get<Bar>("expBar").setPercent(needed > 0 ? 100.f * float(hall.hallexp()) / float(needed) : 100);
    tell("expBTF", needed > 0 ? fmt::format("{}/{}", hall.hallexp(), needed) : "等级MAX");
    showIcon(ui.get<Node>("logoNod"), {guildEmblem(hall.logo(), 112)});
    troops_ = troopViews(hall.zhenrongs());
    troops_.insert(troops_.begin(), TroopView{.name = "派部队"});
    troops.show(troops_, Reload::keepPlace);
  }

  // Shows a troop. The first cell is for adding one.
  void fill(TroopCell& cell, int i) {
    if (i) return cell.onTap(cell.node(), [troop = troops_[size_t(i)]] { lookAt(troop); });
    const Icon place = getHeadIconByIdForGuozhan({});
    place.node->add<Sprite>("plus.png").setPosition(place.node->width() / 2, place.node->height() / 2);
    showIcon(cell.outlet("iconNod"), place);
    cell.onTap(cell.node(), [] { gameUI().openOrGet<ChoiceFormationPanel>().offer({.kind = TroopChoice::toHall}); });
  }

  void signIn() {
    if (signed_) return createAutoCloseAlert("今日已经签到过了!");
    gameUI().openOrGet(kCCB_CountrySignInPanel);
  }

  bool signed_ = false;
  std::vector<TroopView> troops_;
  Rows<TroopCell> troops = rows<TroopCell>("listNod", {.perRow = 5});
};

const RegisterScreen<HallItem> registered;

}  // namespace
