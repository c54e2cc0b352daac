/*
 * Draws one place on the pier, with its box, countdown and shield, or empty, and lets a tap buy
 * protection. show() stores the UID, guard and purchase number that protect() and its dialog read
 * later. After a theft mourn() covers the place for a while, and show() respects that until the
 * remains have faded.
 */
#include "RobSlot.h"

#include "action.h"
#include "bag.h"
#include "client.h"
#include "config.h"
#include "data_center.h"
#include "quality.h"
#include "rob.pb.h"
#include "rules.h"

namespace {

constexpr int kShield = 10300020, kShielded = 1, kUnguarded = 2;

const char* chestOf(int quality) {
  constexpr std::array chests{"chest_wood.png", "chest_red.png", "chest_violet.png", "chest_gold.png"};
  // Quality 2 or less gives wood, 3 red, 4 violet, and 5 or more gold: for 6, 6 - 2 = 4 is cut to
  // 3.
  return chests[size_t(std::clamp(quality - 2, 0, 3))];
}

const RegisterPiece<RobSlot> registered;

}  // namespace

std::shared_ptr<RobSlot> RobSlot::on(Node& place) {
  auto slot = makePiece<RobSlot>();
  slot->node().setAnchor(anchor::centre);
  slot->node().setPosition(place.width() / 2, place.height() / 2);
  place.addChild(slot->node().shared());
  // A plain pointer, because a shared one in the slot's own handler would keep the slot alive for
  // good.
  slot->onTap(slot->node(), [one = slot.get()] { one->protect(); });
  return slot;
}

void RobSlot::show(const netmessage::rob_pb::RobRepairBoxState* box, int purchase) {
  uid_ = box ? box->repairboxuid() : "";
  guard_ = box ? box->protecttype() : 0;
  purchase_ = purchase;
  // While the remains are visible, box and empty place both stay hidden; the end of mourn()
  // reveals the right one.
  const bool mourns = ui.get<Node>("stolenNod").visible();
  ui.get<Node>("boxNod").setVisible(box && !mourns);
  ui.get<Node>("emptyNod").setVisible(!box && !mourns);
  if (!box) return left_.stop();
  const Row row = config().repairBox()[box->repairboxid()];
  ui.get<Sprite>("chestSpr").setFrame(chestOf(row.num("color")));
  Label& name = ui.get<Label>("nameTTF");
  name.setText(row.text("name"));
  name.setColor(getColorByColorID(row.num("color")));
  ui.get<Node>("shieldSpr").setVisible(guard_ == kShielded);
  // The time is red while the box can be stolen.
  const int64_t danger = row.num("robTime") * 60;
  left_.start(
      box->remaintime(),
      {.text =
           [this, danger](int64_t seconds) {
             // The table gives minutes: 30 make 1800 seconds, so the time is green at 1801 and red
             // from 1800 on. With 0 it never turns red.
             ui.get<Label>("timeTTF").setColor(danger && seconds <= danger ? Color{255, 9, 56} : Color{96, 247, 97});
             return hoursText(seconds);
           },
       .ask = [] { client().send(RobQueryRequestMessage()); }});
}

void RobSlot::mourn(int box) {
  std::string chest = chestOf(config().repairBox()[box].num("color"));
  // Turns "chest_gold.png" into "chest_gold_open.png".
  ui.get<Sprite>("remainsSpr").setFrame(chest.insert(chest.find('.'), "_open"));
  ui.get<Sprite>("remainsSpr").setGrey(true);
  ui.get<Node>("boxNod").setVisible(false);
  ui.get<Node>("emptyNod").setVisible(false);
  Node& remains = ui.get<Node>("stolenNod");
  // An earlier mourning may still be running or have faded the node to nothing, so actions and
  // opacity are reset.
  remains.stopAllActions();
  remains.setOpacity(255);
  remains.setVisible(true);
  remains.run(act::sequence(act::delay(2), act::fadeOut(0.5), act::hide(), act::call([this] {
                              // The UID is read when the fade is over, so a box that arrived
                              // meanwhile is shown.
                              ui.get<Node>(uid_.empty() ? "emptyNod" : "boxNod").setVisible(true);
                            })));
  ui.run("stampTL");
}

void RobSlot::protect() {
  if (uid_.empty()) return;
  if (guard_ != kUnguarded) return createAutoCloseAlert("守护盾守护中，不会被抢，安心去吧！");
  // Without a shield in the bag one must be bought, and a missing price row means that no purchase
  // is left today.
  if (!ownedItems(kShield) && !price()) return createAutoCloseAlert("今日购买守护盾次数已用完!");
  // The box may change while the dialog is open, so the text is empty once the UID or the guard no
  // longer fits.
  confirm([this, uid = uid_] { return uid == uid_ && guard_ == kUnguarded ? question() : ""; },
          [uid = uid_] {
            TakeBoxInProtectedRequestMessage shield;
            shield.set_repairboxuid(uid);
            shield.set_type(ownedItems(kShield) ? 1 : 2);
            client().send(shield);
          });
}

Row RobSlot::price() const { return config().table("robprotectprice")[purchase_]; }

std::string RobSlot::question() const {
  if (const int owned = ownedItems(kShield))
    return fmt::format("保护修理装备，不被抢走，需要消耗守护盾1枚,是否进行？(当前拥有:{}个)", owned);
  // purchase_ is the number of the coming purchase: at 3 the price is that of row 3, and the text
  // says that 2 were bought.
  return fmt::format("目前没有守护盾,是否消耗{}钻石,进行保护？(今日已购买守护盾{}次)", price().num("protectPrice"),
                     purchase_ - 1);
}
