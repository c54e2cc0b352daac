#include "CombatPanel.h"

#include "arena/places.h"
#include "bag.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "navigation.pb.h"
#include "zhenrong.pb.h"

namespace {

using netmessage::navigation_pb::NavPlayerStruct;
constexpr int kRaiderLevel = 35, kShare = 10;  // a tenth of the goods

// What the last raids have left of the player's heroes.
std::vector<HeroState> statesOf(const NavCheckEnemyResultMessage& told) {
  std::vector<HeroState> states;
  for (auto& one : told.selfcardrecord()) {
    double most = 1;
    for (auto& card : dataCenter().cardBagData())
      if (card->cardid() == one.cardid()) most = std::max(most, double(card->fightdatainfo().hplimit()));
    states.push_back(
        {.cardID = one.cardid(), .health = {.hp = double(one.hp()), .hpLimit = std::max(most, double(one.hp()))}});
  }
  return states;
}

class CombatPanel : public BasePanel {
 public:
  explicit CombatPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    keep(client().cut.connect([this] {
      if (!told_) close();  // nobody will say who waits there
    }));
  }
  void setData(const Convoy& convoy) {
    convoy_ = std::make_shared<Convoy>(convoy);
    showPay(ui, convoy.goodsid(), kShare);
    shown();
    NavCheckEnemyRequestMessage who;
    who.set_husongid(convoy.husongid());
    ask(who, [this](const NavCheckEnemyResultMessage& told) {
      told_ = told;
      serachEnemyRes(told);
    });
  }

 protected:
  virtual void shown() = 0;
  virtual void serachEnemyRes(const NavCheckEnemyResultMessage& told) = 0;

  void showPlayer(const std::string& side, int which) {
    if (which >= convoy_->navplayer_size()) return;
    ui.get<Label>(side + "lvTTF").setText(fmt::format("LV.{}", convoy_->navplayer(which).playerlevel()));
    ui.get<Label>(side + "nameTTF").setText(convoy_->navplayer(which).playername());
  }
  void fight(int which) {
    if (!told_ || which >= convoy_->navplayer_size()) return;
    const auto attack = [convoy = convoy_, uid = convoy_->navplayer(which).playeruid()] {
      room<EscortClr>().raid(*convoy, uid);
    };
    gameUI().openOrGet<LineupPanel>().show(
        {.type = kCardPos_Nv_GJ, .fight = attack, .states = statesOf(*told_), .leastLevel = kRaiderLevel});
    close();
  }

  std::shared_ptr<Convoy> convoy_ = std::make_shared<Convoy>();
  std::optional<NavCheckEnemyResultMessage> told_;
};

class SingleCombatPanel final : public CombatPanel {
 public:
  static constexpr auto key = kCCB_SingleCombatPanel;
  using CombatPanel::CombatPanel;

 private:
  void shown() override {
    showPlayer("d", 0);
    const int quality = config().navigationGoods()[convoy_->goodsid()].num("color");
    constexpr std::array names{"绿", "蓝", "紫"};
    ui.get<Label>("getequipTTF")
        .setText(quality >= 2 && quality <= 4 ? fmt::format("有几率获得{}色装备", names[size_t(quality - 2)])
                                              : "有几率获得装备");
    showPlaces(*this, "d", {}, {.plates = true});
    button("fightMBn", [this] { fight(0); }).setEnabled(false);  // until it is known who waits there
  }
  void serachEnemyRes(const NavCheckEnemyResultMessage& told) override {
    showPlaces(*this, "d", Opponent::crew(told.enemy()), {.plates = true});
    ui.get<Button>("fightMBn").setEnabled(true);
  }
};

class DoubleCombatPanel final : public CombatPanel {
 public:
  static constexpr auto key = kCCB_DoubleCombatPanel;
  using CombatPanel::CombatPanel;

 private:
  void shown() override {
    for (int which : {0, 1}) {
      const std::string side = which ? "a" : "d";
      showPlayer(side, which);
      showPlaces(*this, side, {}, {.plates = true});
      ui.get<Button>(side + "fightMBn").setEnabled(false);
    }
  }
  // The answer says who of the two stands on which side.
  void serachEnemyRes(const NavCheckEnemyResultMessage& told) override {
    for (bool other : {false, true}) {
      const std::string side = other ? "a" : "d";
      const auto& heroes = other ? told.otherenemy() : told.enemy();
      const auto who = std::ranges::find(convoy_->navplayer(), other ? told.otherplayeruid() : told.playeruid(),
                                         &NavPlayerStruct::playeruid);
      const int which = int(who - convoy_->navplayer().begin());
      showPlayer(side, which);
      showPlaces(*this, side, Opponent::crew(heroes), {.plates = true});
      const bool robbed = who == convoy_->navplayer().end() || who->alreadydajiesuccess();
      button(side + "fightMBn", [this, which] { fight(which); }).setEnabled(!heroes.empty() && !robbed);
    }
  }
};

const RegisterScreen<SingleCombatPanel> single;
const RegisterScreen<DoubleCombatPanel> pair;

}  // namespace

void openCombat(const Convoy& convoy) {
  const Key key = convoy.navplayer_size() > 1 ? kCCB_DoubleCombatPanel : kCCB_SingleCombatPanel;
  dynamic_cast<CombatPanel&>(gameUI().openOrGet(key)).setData(convoy);
}
