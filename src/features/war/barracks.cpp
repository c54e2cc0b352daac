/*
 * Turns the server's answer about the barracks into what the pages show. generalsOf() picks the
 * heroes who may lead, and troopPlan() takes such a list and strikes out those who lead another
 * troop. DrillGates keeps a copy of the last answer, which its buttons read when they are tapped,
 * so show() has to be given each new answer.
 */
#include "barracks.h"

#include "ChoiceSoliderPanel.h"
#include "GuozhanFormationPanel.h"
#include "config.h"
#include "data_center.h"
#include "lineup/HeroFigure.h"
#include "zhenrong.pb.h"

namespace {

struct Whereabouts {
  int state;
  const char* name;
  Color color;
};
constexpr Whereabouts kStates[] = {{kInHall, "统战大厅", {159, 250, 241}},
                                   {kMarching, "出战途中", {198, 70, 21}},
                                   {kFighting, "战斗中", {198, 70, 21}},
                                   {kHome, "整装待发", {255, 255, 255}},
                                   {kDefending, "防守", {215, 251, 78}}};

}  // namespace

std::vector<CrewMember> generalsOf(const ProduceQueryResultMessage& barracks, int leastQuality) {
  const Row rules = config().table("guozhanGeneralConfig");
  auto cards = Records<OneCardItem>(dataCenter().cardBagData());
  // One value below its limit is enough to drop a card: stage, level or quality.
  std::erase_if(cards, [&](auto& card) {
    return card->stage() < rules.num("heroStageLimit") || card->cardlevel() < rules.num("heroLevelLimit") ||
           card->colorid() < leastQuality;
  });
  // The stable sort leaves cards of equal strength in the order of the bag.
  std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return card->zhandouli(); });
  std::vector<CrewMember> generals;
  for (auto& card : cards) {
    const auto& dead = barracks.deadcards();
    const auto rests = std::ranges::find_if(dead, [&](auto& one) { return one.carduid() == card->carduid(); });
    // 0 is kept for generals who are not among the dead. One who is still listed with no time left
    // gets 1, so he stays apart from the living.
    generals.push_back({.card = CardView::of(*card), .rest = rests == dead.end() ? 0 : std::max(1, rests->resttime())});
  }
  return generals;
}

TroopPlan troopPlan(const ProduceQueryResultMessage& barracks, const std::vector<CrewMember>& generals,
                    const std::string& fID) {
  TroopPlan plan{.fID = fID, .generals = generals, .revived = barracks.revivecount()};
  for (auto& troop : barracks.zhenrongs())
    if (troop.fid() != fID) std::erase_if(plan.generals, [&](auto& one) { return one.card.id == troop.cardid(); });
  for (auto& one : barracks.soliders()) {
    // Free soldiers have an empty fid too. Without the first test a new troop would take them for
    // its own and use their cardpos instead of 0.
    const bool here = !fID.empty() && one.fid() == fID;
    if (one.fid().empty() || here) plan.soldiers.push_back({{.card = CardView::of(one)}, here ? one.cardpos() : 0});
  }
  return plan;
}

void showOwnTroop(TroopCell& cell, const TroopView& troop) {
  // The troop is captured by value, since the tap comes after this call has returned.
  cell.onTap(cell.node(), [troop] {
    gameUI().openOrGet<GuozhanFormationPanel>().setType(true);
    lookAt(troop);
  });
  // A state that is not in the table, such as 0, clears the name and leaves the colour alone.
  const auto state = std::ranges::find(kStates, troop.state, &Whereabouts::state);
  auto& name = cell.ui.get<Label>("nameTTF");
  name.setText(state == std::end(kStates) ? "" : state->name);
  if (state != std::end(kStates)) name.setColor(state->color);
}

DrillGates::DrillGates(Piece& page) : page_(page) {
  for (int n : {1, 2}) {
    page.button(fmt::format("add{}MBn", n), [this, n] {
      if (!batch(n).cardid()) gameUI().openOrGet<ChoiceSoliderPanel>().show(told_);
    });
    page.button(fmt::format("jiasu{}MBn", n), [this, n] { hurry(n); });
  }
}

const netmessage::guozhan_pb::ProduceCardStruct& DrillGates::batch(int n) const {
  return n == 1 ? told_.produceone() : told_.producetwo();
}

void DrillGates::show(const ProduceQueryResultMessage& barracks) {
  // Has to come first: showGate() reads the batches out of this copy.
  told_ = barracks;
  showGate(1);
  showGate(2);
}

void DrillGates::showGate(int n) {
  const auto& now = batch(n);
  (n == 1 ? first_ : second_).show(now.cardid(), now.resttime());
  auto& soldier = soldiers_[size_t(n - 1)];
  // The old figure leaves the page before its pointer is dropped, so figures do not pile up with
  // each answer.
  if (soldier) soldier->node().removeFromParent();
  soldier.reset();
  // A batch whose time has run out shows no figure, by the same test with which Workplace shows
  // the gate as free.
  if (!now.cardid() || now.resttime() <= 0) return;
  soldier = HeroFigure::on(page_.ui.get<Node>(fmt::format("icon{}Nod", n)),
                           {.id = now.cardid(), .color = kSoldierQuality, .stage = now.stage(), .level = 1});
  page_.ui.get<Label>(fmt::format("num{}BTF", n)).setText(fmt::format("x{}", now.num()));
}

void DrillGates::hurry(int n) {
  const auto& now = batch(n);
  if (!now.cardid()) return createAutoCloseAlert("当前没有生产任务!");
  const Row kind = config().soldierTypeConfig()[fmt::format("{}_{}", now.cardid(), now.stage())];
  ProduceTimeReduceRequestMessage asked;
  asked.set_cardid(now.cardid());
  asked.set_stage(now.stage());
  asked.set_index(n);
  // The question may stay open while a new answer arrives. If the gate then holds another card or
  // stage, the price becomes 0, which offerHurry() takes as done.
  const auto price = [this, n, kind, id = now.cardid(), stage = now.stage()] {
    return batch(n).cardid() == id && batch(n).stage() == stage ? kind.num("speedCost") : 0;
  };
  offerHurry(page_, price, [asked] { client().send(asked); });
}
