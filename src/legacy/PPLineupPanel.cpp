/*
 * Sets the line-up for a siege fight and, in a second mode, spends potions on wounded heroes.
 * setInfo() brings the line-up's type and the state of the siege, from which setData() redraws the
 * board, the power and the hero list. The fight button sends the line-up first, and the fight
 * begins when the server has accepted it.
 */
#include "PPLineupPanel.h"

#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "lineup_board.h"
#include "rules.h"
#include "tabs.h"
#include "zhenrong.pb.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public PPLineupPanel {
 public:
  using PPLineupPanel::key;
  static constexpr auto layout = "legacy/PPLineupPanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("changeMBn", [this] { onChangeType(); });
    button("fightMBn", [this] { onFight(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { setData(); }));
    // The mark is cleared by whichever reply comes first after onFight(). A reply that finds it
    // unset starts nothing, and after a state other than 0 the player has to tap again.
    on<ZhenrongAdjustResultMessage>([this](auto& kept) {
      if (std::exchange(committed_, false) && kept.state() == 0) enterFight();
    });
    setData();
  }

  void setInfo(int type, const Siege& siege) override {
    type_ = type;
    siege_ = siege;
    ui.get<Label>("xueNumTTF").setText(fmt::format("x{}", siege.jiaxueCount));
    ui.get<Label>("mingNumTTF").setText(fmt::format("x{}", siege.fuhuoCount));
    // Before the bag has loaded just the potion counts are shown; the bag's signal draws the rest
    // later.
    if (cardBagLoaded()) setData();
  }
  void enterFight() override {
    ProtectStartFightRequestMessage fight;
    fight.set_gate(siege_.curGate);
    battleHandler().begin({.mode = kBattle_PP, .stage = siege_.curGate}, fight);
  }

 private:
  enum Potion { none = 0, heal = 1, revive = 2 };  // as the server counts them

  // A hero without a record has no health to show and counts as neither dead nor hurt.
  std::optional<HealthView> healthOf(const OneCardItem& card) const {
    for (auto& record : siege_.selfCardRecord)
      if (record.carduid() == card.carduid()) return HealthView::of(record);
    return {};
  }

  void setData() {
    board_.show(type_, [this](auto& card) { return healthOf(card); });
    const auto power = lineupOf(type_).power;
    ui.get<Label>("zlTTF").setText(power ? std::to_string(power) : "");
    showList(Reload::keepPlace);
  }

  void showList(Reload how) {
    Records<OneCardItem> cards = dataCenter().cardBagData();
    // Tab 0 filters nothing; tab 2 leaves the heroes whose typeID is 2.
    if (const int tab = tabs_.selected())
      std::erase_if(cards, [tab](auto& card) { return config().cardinfo()[card->cardid()].num("typeID") != tab; });
    rangeDataByZhanLi(cards);
    std::vector<HeroChoice> choices;
    for (auto& card : cards) choices.push_back(choiceOf(card));
    list_.show(choices, how);
  }

  HeroChoice choiceOf(const Hero& card) {
    HeroChoice choice{.card = card, .chosen = !healing_ && placeIn(*card, type_), .health = healthOf(*card)};
    Potion potion = none;
    // A hero with 0 of 100 is dead and hurt at once, so dead has to be asked first, both for the
    // note and for the potion. One with 30 of 100 is just hurt and gets heal.
    const bool dead = choice.health && choice.health->hp <= 0,
               hurt = choice.health && choice.health->hp < choice.health->hpLimit;
    if (dead) {
      choice.note = healing_ ? "点击复活" : "已阵亡";
      choice.noteColor = healing_ ? Color{255, 255, 0} : Color{255, 0, 0};
    } else if (hurt && healing_) {
      choice.note = "点击回血";
      choice.noteColor = {0, 255, 0};
    }
    if (healing_ && (dead || hurt)) potion = dead ? revive : heal;
    // The potion is settled when the list is built, the mode is read at the tap. They agree
    // because onChangeType() rebuilds the list.
    choice.tap = [this, card, dead, potion] {
      if (healing_) return usePotion(potion, card->carduid());
      // Standing in the line-up is tested before death, so a fallen hero can still be taken out
      // but not put in.
      if (placeIn(*card, type_)) putOffZhenrongRequest(type_, placeIn(*card, type_));
      else if (!dead) toggleInLineup(type_, card);
      else if (!lineupOf(type_).count) addNotice("你已经没牌了，2货！");
    };
    return choice;
  }

  // The counts are not lowered here; they change with the next setInfo().
  void usePotion(Potion potion, const std::string& uid) {
    if (potion == none) return;
    if ((potion == heal ? siege_.jiaxueCount : siege_.fuhuoCount) <= 0) return addNotice("道具不足");
    ProtectUseRequestMessage use;
    use.set_type(potion);
    use.set_carduid(uid);
    client().send(use);
  }

  void onChangeType() {
    healing_ = !healing_;
    ui.get<Button>("changeMBn").setCaption(healing_ ? "换阵" : "恢复");
    showList(Reload::keepPlace);
  }

  void onFight() {
    ZhenrongAdjustRequestMessage lineup;
    // The message takes the type less one: type 3 goes out as 2.
    lineup.set_type(type_ - 1);
    for (auto& card : heroesInLineup(type_)) {
      lineup.add_carduid(card->carduid());
      lineup.add_cardpos(placeIn(*card, type_));
    }
    // Set before sending, so that the reply finds it.
    committed_ = true;
    client().send(lineup);
  }

  void touchBegan(Point p) override {
    // No drag begins in potion mode. Moves and ends pass in both modes, so a drag begun before the
    // switch can still finish.
    if (!healing_) board_.touchBegan(p);
  }
  void touchMoved(Point p) override { board_.touchMoved(p); }
  void touchEnd(Point p) override { board_.touchEnd(p); }

  int type_ = kCardPos_FB_GJ;
  Siege siege_;
  bool healing_ = false, committed_ = false;
  LineupBoard board_{*this, [this](const Hero& card) { takeOff(type_, card); }};
  Rows<HeroCell> list_ = rows<HeroCell>("listNod", {.perRow = 5});
  Tabs tabs_{*this, {"tab1MBn", "tab2MBn", "tab3MBn", "tab4MBn"}, [this](int) { showList(Reload::top); }};
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
