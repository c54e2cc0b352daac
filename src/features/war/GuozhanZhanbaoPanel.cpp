#include "CityItem.h"
#include "TroopCell.h"
#include "battle_handler.h"
#include "common.h"
#include "config.h"
#include "countries.h"
#include "director.h"
#include "game_ui.h"
#include "guozhan2.pb.h"
#include "icons.h"
#include "keys.h"

namespace {

using Duel = netmessage::guozhan2_pb::ZhanbaoStruct;

// One side of the siege: its troops that still stand.
struct Army {
  std::vector<TroopView> troops;
  size_t first = 0;  // how many there were

  const TroopView* find(const std::string& fID) const {
    const auto found = std::ranges::find(troops, fID, &TroopView::fID);
    return found == troops.end() ? nullptr : &*found;
  }
};

// A round of a siege, duel by duel, until one side has nobody left. It goes on while a duel's replay hides it.
class GuozhanZhanbaoPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GuozhanZhanbaoPanel;
  explicit GuozhanZhanbaoPanel(Layout& layout) : BasePanel(layout) {
    const float more = (display().PreferredUISize.height - 960) / 2;
    for (auto* army : {&attackers_.view(), &defenders_.view()}) army->setSize({army->width(), army->height() + more});
    button("closeMBn", [this] { close(); });
    button("xiangqingMBn", [this] { replay(); });
    on<ZhanbaoDetailQueryResultMessage>([this](auto& round) { show(round); });
  }
  InFights inFights() const override { return InFights::hides; }

 private:
  void show(const ZhanbaoDetailQueryResultMessage& round) {
    attack_ = {troopViews(round.attack()), size_t(round.attack_size())};
    defence_ = {troopViews(round.defense()), size_t(round.defense_size())};
    duels_.assign(round.rounds().begin(), round.rounds().end());
    std::ranges::stable_sort(duels_, {}, &Duel::index);
    duel_ = 0;
    counter_ = fightTime() + 1;
    if (auto* city = gameUI().get<CityItem>()) {
      const auto [attacker, defender] = city->sides();
      ui.get<Label>("cuntryName2BTF").setText(countryName(attacker));
      ui.get<Label>("cuntryName1BTF").setText(countryName(defender));
      showEmblem(ui.get<Sprite>("attackSpr"), attacker);
      showEmblem(ui.get<Sprite>("defendSpr"), defender);
    }
    ui.get<Label>("huiheBTF").setText(fmt::format("国战回合:{}", round.round()));
    showArmies(size_t(round.totalattaknums()), size_t(round.totaldefensenums()));
    playback_ = every(1, [this] { step(); });
  }

  void showArmies(size_t attackers, size_t defenders) {
    ui.get<Label>("army1BTF").setText(fmt::format("{}/{}队", attack_.troops.size(), attackers));
    ui.get<Label>("army2BTF").setText(fmt::format("{}/{}队", defence_.troops.size(), defenders));
    attackers_.show(attack_.troops, Reload::keepPlace);
    defenders_.show(defence_.troops, Reload::keepPlace);
  }

  void step() {
    if (attack_.troops.empty() || defence_.troops.empty()) {
      close();
      return createAutoCloseAlert("战斗已结束!");
    }
    if (duel_ >= duels_.size()) return;
    const Duel& duel = duels_[duel_];
    if (counter_ == fightTime() + 1) begin(duel);
    ui.get<Label>("timeBTF").setText(hoursText(std::max(counter_, 0)));
    if (counter_ == 1) ui.get<Node>(duel.isattackwin() ? "lose2Nod" : "lose1Nod").setVisible(true);
    if (counter_ > 0) return void(--counter_);
    auto& beaten = duel.isattackwin() ? defence_ : attack_;  // the list to take the loser from
    std::erase_if(beaten.troops, [&](auto& troop) {
      return troop.fID == (duel.isattackwin() ? duel.defensefid() : duel.attackfid());
    });
    ++duel_;
    counter_ = fightTime() + 1;
    showArmies(attack_.first, defence_.first);
  }

  void begin(const Duel& duel) {
    ui.get<Node>("lose1Nod").setVisible(false);
    ui.get<Node>("lose2Nod").setVisible(false);
    showDuellist(attack_.find(duel.attackfid()), "name1BTF", "topicon1Nod");
    showDuellist(defence_.find(duel.defensefid()), "name2BTF", "topicon2Nod");
  }
  void showDuellist(const TroopView* troop, const char* name, const char* icon) {
    ui.get<Label>(name).setText(troop ? troop->name : "");
    showIcon(ui.get<Node>(icon), getHeadIconByIdForGuozhan(troop ? troop->general : CardView{}));
  }

  void replay() {
    auto* city = gameUI().get<CityItem>();
    if (!city || duel_ >= duels_.size()) return;
    battleHandler().showReport(kBattle_Guozhan, fmt::format("CountryWar_{}_{}", city->cityID(), duels_[duel_].index()));
  }
  static int fightTime() { return config().table("guozhanGeneralConfig").num("fightTime"); }

  Army attack_, defence_;
  std::vector<Duel> duels_;
  size_t duel_ = 0;  // the one that is shown
  int counter_ = 0;  // its seconds
  Rows<TroopCell> attackers_ = rows<TroopCell>("attackNod", {.perRow = 5}),
                  defenders_ = rows<TroopCell>("defenseNod", {.perRow = 5});
  Timer playback_;
};

const RegisterScreen<GuozhanZhanbaoPanel> registered;

}  // namespace
