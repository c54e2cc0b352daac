/*
 * Draws the barracks from the server's query result, in three lists of which the tabs show one at
 * a time. show() keeps the message and the generals made from it, because cells and taps read them
 * again later by index or UID. From here a fallen general can be revived and a new troop formed
 * from the living.
 */
#include "keys.h"
#include "page.h"
#include "tabs.h"
#include "war/barracks.h"

namespace legacy {
namespace {

constexpr Color kCaption{255, 255, 255};

// All of the war's barracks on one page: who may lead, the soldiers, the troops, and who is being drilled.
class TroopsItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_TroopsItem;
  static constexpr auto layout = "legacy/TroopsItem";
  explicit TroopsItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    // The index fits generals_ because show() gives the list that same vector. Whoever sorts or
    // filters one must do so to both.
    heroes_.each() = [this](CrewCell& cell, int i) {
      const auto& hero = generals_[size_t(i)];
      if (hero.rest > 0)
        cell.onTap(cell.node(),
                   [this, uid = hero.card.uid] { offerRevival(*this, uid, [this, uid] { return revivalsOf(uid); }); });
    };
    troops_.each() = [this](TroopCell& cell, int i) { fill(cell, i); };
    on<ProduceQueryResultMessage>([this](auto& told) { show(told); });
    tabs_.select(0);
  }

 private:
  // A hero who is not among the dead cards counts 0.
  int revivalsOf(const std::string& uid) const {  // today
    const auto& dead = told_.deadcards();
    const auto one = std::ranges::find(dead, uid, [](auto& each) { return each.carduid(); });
    return one == dead.end() ? 0 : one->revivecount();
  }

  void show(const ProduceQueryResultMessage& told) {
    // The message and the generals are stored before the lists are shown, as the cells are filled
    // from them.
    told_ = told;
    generals_ = generalsOf(told, 0);
    std::vector<CrewMember> soldiers;
    for (auto& one : told.soliders()) soldiers.push_back({CardView::of(one)});
    std::vector<TroopView> troops = troopViews(told.zhenrongs());
    troops.insert(troops.begin(), TroopView());  // the place for a new one
    heroes_.show(generals_, Reload::keepPlace);
    soldiers_.show(soldiers, Reload::keepPlace);
    troops_.show(troops, Reload::keepPlace);
    gates_.show(told);
  }

  void fill(TroopCell& cell, int i) {
    auto& name = cell.ui.get<Label>("nameTTF");
    // The blank troop put in front shifts the rest by one: cell 0 forms a new troop, cell 3 shows
    // zhenrongs(2).
    if (i) {
      showOwnTroop(cell, TroopView::of(told_.zhenrongs(i - 1)));
    } else {
      name.setText("组建部队");
      cell.onTap(cell.node(), [this] { addFormation(); });
    }
    // Set after showOwnTroop(), so both kinds of cell end with the same colour.
    name.setColor(kCaption);
  }

  void addFormation() {
    // Filtered in a copy, as generals_ must keep matching the cells by index.
    auto living = generals_;
    std::erase_if(living, [](auto& hero) { return hero.rest > 0; });
    gameUI().openOrGet<GuozhanLineupPanel>().show(troopPlan(told_, living, ""));
  }

  ProduceQueryResultMessage told_;
  std::vector<CrewMember> generals_;
  Rows<CrewCell> heroes_ = rows<CrewCell>("heroesNod", {.perRow = 5});
  Rows<CrewCell> soldiers_ = rows<CrewCell>("soldiersNod", {.perRow = 5});
  Rows<TroopCell> troops_ = rows<TroopCell>("troopsNod", {.perRow = 5});
  DrillGates gates_{*this};
  // Declared after the lists, whose views its callback uses. For tab 1, at runs through 0, 1 and
  // 2, and the soldiers alone are shown.
  Tabs tabs_{*this, {"heroMBn", "soliderMBn", "formationMBn"}, [this](int tab) {
               int at = 0;
               for (auto* list : {&heroes_.view(), &soldiers_.view(), &troops_.view()}) list->setVisible(at++ == tab);
             }};
};

const RegisterScreen<TroopsItem> registered;

}  // namespace
}  // namespace legacy
