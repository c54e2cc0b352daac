#include "FormationItem.h"

#include "barracks.h"
#include "config.h"
#include "page.h"
#include "tabs.h"

namespace {

enum Tab { kTroops, kHeroes };

class FormationItemScreen final : public BaseItem, public FormationItem {
 public:
  using FormationItem::key;
  explicit FormationItemScreen(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("addFormationMBn", [this] { addFormation(""); });
    troops.each() = [this](TroopCell& cell, int i) { showOwnTroop(cell, troops_[size_t(i)]); };
    heroes.each() = [this](CrewCell& cell, int i) {
      const auto& hero = generals_[size_t(i)];
      if (hero.rest > 0)
        cell.onTap(cell.node(),
                   [this, uid = hero.card.uid] { offerRevival(*this, uid, [this] { return told_.revivecount(); }); });
    };
    on<ProduceQueryResultMessage>([this](auto& told) { show(told); });
    tabs.select(kTroops);
  }

  void addFormation(const std::string& fID) override {
    gameUI().openOrGet<GuozhanLineupPanel>().show(troopPlan(told_, generals_, fID));
  }

 private:
  void show(const ProduceQueryResultMessage& told) {
    told_ = told;
    troops_ = troopViews(told_.zhenrongs());
    generals_ = generalsOf(told_, config().table("guozhanGeneralConfig").num("heroColor"));
    troops.show(troops_, Reload::keepPlace);
    heroes.show(generals_, Reload::keepPlace);
    showTab(tabs.selected());
    if (auto* lineup = gameUI().get<GuozhanLineupPanel>()) lineup->show(troopPlan(told_, generals_, lineup->fID()));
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
  Rows<TroopCell> troops = rows<TroopCell>("listNod", {.perRow = 5});
  Rows<CrewCell> heroes = rows<CrewCell>("heroesNod", {.perRow = 5});
  Tabs tabs{*this, {"formationMBn", "heroMBn"}, [this](int tab) { showTab(tab); }};
};

const RegisterScreen<FormationItemScreen> registered;

}  // namespace
