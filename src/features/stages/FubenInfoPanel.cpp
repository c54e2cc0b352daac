/*
 * Shows one stage and starts what can be done there: a fight, sweeps or a reset of its entries.
 * show() takes the stage's fixed data from config and the player's progress from StagesClr, and
 * may be called again at will, as the handlers for server answers do. The buttons check their
 * conditions on the spot before they send or open anything. Nothing here changes the progress
 * itself; the panel is redrawn once an answer has come in.
 */
#include "FubenInfoPanel.h"

#include "ChongzhiPanel.h"
#include "offers.h"
#include "StagesClr.h"
#include "battle_handler.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "lineup/LineupPanel.h"
#include "ranking.h"
#include "rewards.h"
#include "rules.h"
#include "things.h"
#include "ways.h"

namespace {

using enum StageKind;
// The question in sweep() has the price of 5 diamonds written out in its text, so the two must
// change together.
constexpr int kDiamondsForSweep = 5, kEntries = 5, kAllStars = 3;

class FubenInfoPanelScreen final : public BasePanel, public FubenInfoPanel {
 public:
  using FubenInfoPanel::key;
  explicit FubenInfoPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("fightMBn", [this] { fight(); });
    button("czMBn", [this] { reset(); });
    button("sdMBn", [this] { sweep(1); });
    // This sweeps as often as entries are left, whatever number the button's name has. The count
    // is read at the tap, and sweep() turns 0 away.
    button("sd10MBn", [this] { sweep(item().done()); });
    Label& ticket = outlet("sdNameTTF");
    ticket.setText(thingOf(kSweepTicket).name());
    // The count stands 8 behind the ticket's name, so it can be placed only after the name is set.
    sdNumTTF.setX(ticket.x() + ticket.width() + 8);
    button("rankMBn", [this] { askStageRecord(row_.num("mapID"), row_.id()); });
    on<FBQueryAllMapResultMessage>([this] { refresh(); });  // a new day has new entries
    keep(room<StagesClr>().hiddenGone.connect([this] { refresh(); }));
    on<FBSweepResultMessage>([this] { show(row_.id()); });
    on<FBBuyChallengeResultMessage>([this] { show(row_.id()); });
    keep(dataCenter().itemBagChanged.connect([this] { sdNumTTF.setText(ownedItems(kSweepTicket)); }));
  }

  void show(int stage) override {
    row_ = config().fbInfo()[stage];
    const StageKind kind = kindOf(row_);
    const bool once = StagesClr::isOnce(row_);
    nameTTF.setText(row_.text("fbName"));
    contentTTF.setText(row_.text("fbDesc"));
    tiliBTF.setText(row_.num("costTili"));
    sdNumTTF.setText(ownedItems(kSweepTicket));
    const int done = item().done();
    // done() is the number of entries left. 3 left reads "3/5", while 7 left reads "7/7", so the
    // first number never exceeds the second.
    numBTF.setText(once ? "1/1" : fmt::format("{}/{}", done, std::max(done, kEntries)));
    countNod.setVisible(kind != normal);
    // Without the count above it, the button moves to the middle of its node.
    fightMBn.setY(kind == normal ? fightNod.height() / 2 : belowCount_);
    flag3BTF.setText(done ? fmt::format("扫荡{}次", done) : "无法扫荡");
    czMBn.setVisible(!once && !done);
    // This must follow the line above: the count makes room for the reset button only when that is
    // shown.
    countNod.setX(czMBn.visible() ? 70 : fightNod.width() / 2);
    item2Nod.setVisible(!once);
    fightNod.setX(once ? fightNod.parent()->width() / 2 : besideSweep_);
    for (int i = 1; i <= kAllStars; ++i)
      ui.get<Sprite>(fmt::format("star{}Spr", i)).setVisible(!once && i <= item().star());
    showScene();
    showIcon(headiconNod, getLayerByItemID(row_.num("showMonsterID"), {.quality = row_.num("showMonsterColor")}), 1.4f);
    // Only the item and its colour are filled in, as these are possible drops and not a fixed
    // amount.
    std::vector<AwardView> found;
    for (const Row& drop : config().table("fbDropInfo")[stage].rows("dropItems"))
      found.push_back({.id = drop.num("itemID"), .color = drop.num("itemColor")});
    showRewards(dropNod, drops(std::move(found)), {.step = 126, .names = true});
  }

 private:
  FBItem item() const {
    // A stage that StagesClr doesn't know gives a default item, so callers can read it without a
    // null check.
    const auto* known = StagesClr::stage(row_.id());
    return known ? *known : FBItem();
  }

  void refresh() {
    // Only a hidden enemy can vanish while the panel is open. Other stages, and an enemy who is
    // still known, are just drawn again.
    if (kindOf(row_) != hiddenEnemy || StagesClr::stage(row_.id())) return show(row_.id());
    createAutoCloseAlert("隐藏敌人已经消失!");
    gameUI().remove(LineupPanel::key);  // opened from here, for the fight with him
    close();
  }

  // The ground that the fight will be on.
  void showScene() {
    for (const Row& place : config().fbMapInfo()[row_.num("mapID")].rows("mapItems")) {
      if (place.num("fbID") != row_.id()) continue;
      const auto ground = place.text("art_resource");
      // The sheet has to be loaded before the frame is taken from it.
      sheet("map/battleMap/" + ground + ".plist");
      sceneSpr.setFrame(ground + "_1.jpg");
    }
  }

  // Stamina has to cover all the runs at once: at a cost of 6, five sweeps need 30. If it doesn't,
  // the player is told here, so callers just return.
  bool canPay(int times) {
    if (dataCenter().tili() >= row_.num("costTili") * times) return true;
    lackOfStamina();
    return false;
  }

  void fight() {
    if (!item().done()) return createAutoCloseAlert("副本挑战次数已用完，请重置！");
    if (!canPay(1)) return;
    // The lambda holds the stage's id and nothing of this panel, so the fight can start even if
    // the panel has closed meanwhile.
    gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_FB_GJ, .fight = [id = row_.id()] {
                                              FBStartFightRequestMessage start;
                                              start.set_fbid(id);
                                              start.set_stage(1);
                                              battleHandler().begin({.stage = id}, start);
                                            }});
  }

  void sweep(int times) {
    if (item().star() != kAllStars) return createAutoCloseAlert("副本三星通关，才能扫荡!");
    if (!item().done()) return say("今日挑战次数已满，请先重置副本！");
    if (!canPay(times)) return;
    // Tickets are used only if they cover every sweep. With 3 tickets and 5 sweeps the player is
    // asked about diamonds, and needs 25 of them. That is checked after the yes, and a shortfall
    // leads to the recharge panel.
    if (times <= ownedItems(kSweepTicket)) return send(times, false);
    confirm("扫荡卡已经用完，每次扫荡需要消耗钻石x5, 是否继续？", [this, times] {
      if (dataCenter().diamond() < times * kDiamondsForSweep) goTo("RechargePanel");
      else send(times, true);
    });
  }
  void send(int times, bool diamonds) {
    // Has to come before the request, so that what is remembered dates from before the answer.
    rememberHeroes();
    FBSweepRequestMessage ask;
    ask.set_fbid(row_.id());
    ask.set_sweepcount(times);
    ask.set_type(diamonds);
    client().send(ask);
  }

  void reset() {
    const int vip = dataCenter().vip(), bought = item().buy();
    // Level 0 is turned away before its row in the table is looked up.
    if (!vip) return createAutoCloseAlert("该功能vip1开启!");
    const int limit = config().table("fbVipBuy")[vip].num("vipCanBuy");
    const Row price = config().table("fbBuy")[bought + 1];
    // Resets end at the VIP limit or where the price table ends, whichever comes first. With a
    // limit of 2 and 2 bought, the third is refused.
    if (bought >= limit || !price) return say(fmt::format("今日重置次数（{}次）已经用完！", limit));
    if (dataCenter().diamond() < price.num("diamond")) return createAutoCloseAlert("钻石不足!");
    offerEntries(*this, row_);
  }

  Row row_;
  Label& nameTTF = outlet("nameTTF");
  Label& contentTTF = outlet("contentTTF");
  Label& tiliBTF = outlet("tiliBTF");
  Label& sdNumTTF = outlet("sdNumTTF");
  Label& numBTF = outlet("numBTF");
  Label& flag3BTF = outlet("flag3BTF");
  Button& czMBn = outlet("czMBn");
  Node& countNod = outlet("countNod");
  Node& item2Nod = outlet("item2Nod");
  Node& fightNod = outlet("fightNod");
  Node& fightMBn = outlet("fightMBn");
  // The positions from the layout, kept because show() moves both nodes and has to find the way
  // back. They must be declared after fightNod and fightMBn, since members are set up in that
  // order.
  const float besideSweep_ = fightNod.x(), belowCount_ = fightMBn.y();
  Node& headiconNod = outlet("headiconNod");
  Node& dropNod = outlet("dropNod");
  Sprite& sceneSpr = outlet("sceneSpr");
};

const RegisterScreen<FubenInfoPanelScreen> registered;

}  // namespace
