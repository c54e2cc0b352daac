#include "FormationItem.h"

#include "GuozhanFormationPanel.h"
#include "GuozhanLineupPanel.h"
#include "TroopCell.h"
#include "config.h"
#include "data_center.h"
#include "guozhan.pb.h"
#include "page.h"
#include "rules.h"
#include "tabs.h"
#include "zhenrong.pb.h"

namespace {

enum Tab { kTroops, kHeroes };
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

class Page final : public BaseItem, public FormationItem {
 public:
  using FormationItem::key;
  explicit Page(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("addFormationMBn", [this] { addFormation(""); });
    troops.each() = [this](TroopCell& cell, int i) { fill(cell, troops_[size_t(i)]); };
    heroes.each() = [this](CrewCell& cell, int i) {
      const auto& hero = generals_[size_t(i)];
      if (hero.rest > 0)
        cell.onTap(cell.node(), [this, uid = hero.card.uid] { offerRevival(*this, uid, told_.revivecount()); });
    };
    on<ProduceQueryResultMessage>([this](auto& told) { show(told); });
    tabs.select(kTroops);
  }

  void addFormation(const std::string& fID) override { gameUI().openOrGet<GuozhanLineupPanel>().show(planOf(fID)); }

 private:
  TroopPlan planOf(const std::string& fID) const {
    TroopPlan plan{.fID = fID, .revived = told_.revivecount()};
    for (auto& one : generals_)
      if (const auto leads = troopOf_.find(one.card.id); leads == troopOf_.end() || leads->second == fID)
        plan.generals.push_back(one);
    for (auto& one : told_.soliders()) {
      const bool here = !fID.empty() && one.fid() == fID;
      if (one.fid().empty() || here) plan.soldiers.push_back({{.card = CardView::of(one)}, here ? one.cardpos() : 0});
    }
    return plan;
  }

  void show(const ProduceQueryResultMessage& told) {
    told_ = told;
    troops_ = troopViews(told_.zhenrongs());
    troopOf_.clear();
    for (auto& one : troops_) troopOf_[one.general.id] = one.fID;
    takeGenerals();
    troops.show(troops_, Reload::keepPlace);
    heroes.show(generals_, Reload::keepPlace);
    showTab(tabs.selected());
    if (auto* lineup = gameUI().get<GuozhanLineupPanel>()) lineup->show(planOf(lineup->fID()));
  }

  void takeGenerals() {
    const Row rules = config().guozhanGeneralConfig();
    auto cards = Records<OneCardItem>(dataCenter().cardBagData());
    std::erase_if(cards, [&](auto& card) {
      return card->stage() < rules.num("heroStageLimit") || card->cardlevel() < rules.num("heroLevelLimit") ||
             card->colorid() < rules.num("heroColor");
    });
    std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return card->zhandouli(); });
    generals_.clear();
    for (auto& card : cards) {
      const auto& dead = told_.deadcards();
      const auto rests = std::ranges::find_if(dead, [&](auto& one) { return one.carduid() == card->carduid(); });
      generals_.push_back(
          {.card = CardView::of(*card), .rest = rests == dead.end() ? 0 : std::max(1, rests->resttime())});
    }
  }

  void fill(TroopCell& cell, const TroopView& troop) {
    cell.onTap(cell.node(), [troop] {
      gameUI().openOrGet<GuozhanFormationPanel>().setType(true);
      lookAt(troop);
    });
    const auto state = std::ranges::find(kStates, troop.state, &Whereabouts::state);
    auto& name = cell.ui.get<Label>("nameTTF");
    name.setText(state == std::end(kStates) ? "" : state->name);
    if (state != std::end(kStates)) name.setColor(state->color);
  }

  void showTab(int tab) {
    ui.get<Node>("listNod").setVisible(tab == kTroops);
    ui.get<Node>("heroesNod").setVisible(tab == kHeroes);
    ui.get<Node>("noneTTF").setVisible(tab == kTroops && troops_.empty());
    ui.get<Node>("noHeroesTTF").setVisible(tab == kHeroes && generals_.empty());
  }

  ProduceQueryResultMessage told_;
  std::vector<TroopView> troops_;
  std::vector<CrewMember> generals_;
  std::map<int, std::string> troopOf_;  // by its general's card
  Rows<TroopCell> troops = rows<TroopCell>("listNod", {.perRow = 5});
  Rows<CrewCell> heroes = rows<CrewCell>("heroesNod", {.perRow = 5});
  Tabs tabs{*this, {"formationMBn", "heroMBn"}, [this](int tab) { showTab(tab); }};
};

const RegisterScreen<Page> registered;

}  // namespace
