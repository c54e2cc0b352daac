#include "LineupPanel.h"

#include "action.h"
#include "config.h"
#include "data_center.h"
#include "fight_keys.h"
#include "HeroFigure.h"
#include "LineupClr.h"
#include "PlaceTouch.h"
#include "icons.h"
#include "lineups.h"
#include "masks.h"
#include "rows.h"
#include "rules.h"
#include "sound_handler.h"
#include "tabs.h"
#include "talk.pb.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kPlaces = 6, kFixedPlace = 5;
constexpr int kMercenaries = 4;  // the tab with those for hire
using Hero = std::shared_ptr<OneCardItem>;

bool isFleet(int lineup) { return lineup >= kCardPos_Nv_40 && lineup <= kCardPos_Nv_vip5; }

// A head in the lists below the board.
struct LineupCell : Piece {
  static constexpr auto layout = "LineupCell";
  using Piece::Piece;
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  Node& chosenNod = outlet("chosenNod");
  Node& deadNod = outlet("deadNod");

  void show(const CardView& card, const std::optional<HealthView>& health, bool chosen) {
    const bool dead = health && health->hp <= 0;
    nameTTF.setText(showIcon(iconNod, getHeadIconById(card, {.health = health, .grey = dead})));
    nameTTF.setColor(getColorByColorID(card.color));
    chosenNod.setVisible(chosen);
    deadNod.setVisible(dead);
  }
};

struct HeroCell : LineupCell {
  using LineupCell::LineupCell;
  void show(const Hero&) {}  // the editor fills it: it knows who is chosen
};
struct MercenaryCell : LineupCell {
  static constexpr auto layout = "MercenaryCell";
  using LineupCell::LineupCell;
  Node& priceNod = outlet("priceNod");
  Label& priceTTF = outlet("priceTTF");
  using LineupCell::show;
  void show(const Mercenary&) {}
};

class LineupPanelScreen final : public BasePanel, public LineupPanel {
 public:
  using LineupPanel::key;
  bool keepsUp() const override { return false; }  // the answer would have closed it
  explicit LineupPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    heroes_.each() = [this](HeroCell& cell, int i) { fill(cell, shown_[size_t(i)]); };
    mercenaries_.each() = [this](MercenaryCell& cell, int i) { fill(cell, offers_[size_t(i)]); };
    keep(dataCenter().cardBagChanged.connect([this](auto&) { bagChanged(); }));
    on<ProtectGyjQueryResultMessage>([this](auto& all) { offer(all); });
    on<ProtectUseGyjResultMessage>([this](auto& hired) {
      if (!look_.mercenary) return;
      *mercenary_ = *look_.mercenary = Mercenary::of(hired.gyjinfo());
      drawBoard();
      offerHired();
    });
  }

  void show(const LineupLook& look) override {
    look_ = look;
    if (look.mercenary) mercenary_ = std::make_shared<Mercenary>(*look.mercenary);
    if (!look_.fight) fightBTF.setText("确定");
    if (!dataCenter().cardBagData().loaded) client().send(CardBagQueryRequestMessage());
    takeBag();
    beginAsLast();
    tabs_.select(0);
    drawBoard();
    if (!look_.mercenary) return;
    if (!look_.mercenary->cardUID.empty()) return offerHired();
    print("没有雇佣兵");
    client().send(ProtectGyjQueryRequestMessage());
  }

  void enterLoading() override {
    if (!look_.fight) return;
    SmallLoading2::show();
    look_.fight();
    SmallLoading2::removeWhenAnswered();
  }

 private:
  // Takes the heroes from the bag. The editor changes only copies of their records until the line-up is saved.
  void takeBag() {
    cards_ = dataCenter().cardBagData();
    std::erase_if(cards_, [this](auto& card) { return card->cardlevel() < look_.leastLevel; });
    rangeLineupData(cards_);
  }

  // Fills an empty line-up with the heroes of the one that was used last. It is saved only if the player does so.
  void beginAsLast() {
    const int last = lastLineup();
    if (placed() || isFleet(look_.type)) return;
    const int most = lineupLimit(dataCenter().level()).heroes() - (look_.fixed ? 1 : 0) - (mercenaryPlace() ? 1 : 0);
    for (auto card : Records<OneCardItem>(cards_)) {
      const int place = placeIn(*card, last);
      if (!place || isFixed(place) || place == mercenaryPlace() || isDead(*card) || placed() >= most) continue;
      put(card, place);
    }
  }

  void bagChanged() {
    std::map<std::string, int> places;  // what the player has done here outlasts a push
    for (auto& card : cards_) places[card->carduid()] = placeIn(*card, look_.type);
    takeBag();
    for (auto card : Records<OneCardItem>(cards_))
      if (auto at = places.find(card->carduid()); at != places.end() && at->second != placeIn(*card, look_.type))
        put(card, at->second);
    showTab(tabs_.selected(), Reload::keepPlace);
    drawBoard();
  }

  void put(const Hero& card, int place) {
    auto edited = std::make_shared<OneCardItem>(*card);
    setPlaceIn(*edited, look_.type, place);
    std::ranges::replace(cards_, card, edited);
    std::ranges::replace(shown_, card, edited);
  }

  Hero at(int place) const {
    const auto card = std::ranges::find_if(cards_, [&](auto& one) { return placeIn(*one, look_.type) == place; });
    return card == cards_.end() ? nullptr : *card;
  }
  int placed() const {
    return int(std::ranges::count_if(cards_, [&](auto& card) { return placeIn(*card, look_.type) > 0; }));
  }
  bool canFight() const {
    return (mercenaryPlace() && mercenary_->health.hp > 0) ||
           std::ranges::any_of(cards_, [&](auto& card) { return placeIn(*card, look_.type) > 0 && !isDead(*card); });
  }
  bool hired() const { return look_.mercenary && !mercenary_->cardUID.empty(); }
  int mercenaryPlace() const { return hired() ? mercenary_->place : 0; }
  bool isFixed(int place) const { return look_.fixed && place == kFixedPlace; }

  // How a hero came out of the last fight; nothing where heroes are always fresh.
  std::optional<HealthView> healthOf(const OneCardItem& card) const {
    return look_.states ? ::healthOf(card, *look_.states) : std::nullopt;
  }
  bool isDead(const OneCardItem& card) const {
    const auto health = healthOf(card);
    return health && health->hp <= 0;
  }

  // The lists

  void showTab(int tab, Reload how) {
    listNod.setVisible(tab != kMercenaries);
    yongbingNod.setVisible(tab == kMercenaries);
    if (tab == kMercenaries) return sayNone(offers_.empty(), "佣兵们都在岸上歇着");
    shown_ = cards_;
    if (tab)
      std::erase_if(shown_, [tab](auto& card) { return config().cardinfo()[card->cardid()].num("typeID") != tab; });
    heroes_.show(shown_, how);
    sayNone(shown_.empty(),
            look_.leastLevel ? fmt::format("{}级以上的英雄才能上阵", look_.leastLevel) : "这里还没有英雄");
  }
  void sayNone(bool none, const std::string& text) {
    noneTTF.setVisible(none);
    noneTTF.setText(text);
  }

  void fill(LineupCell& cell, const Hero& card) {
    cell.show(CardView::of(*card), healthOf(*card), placeIn(*card, look_.type) > 0);
    cell.onTap(cell.node(), [this, uid = card->carduid()] { tapHero(uid); });
  }

  void tapHero(const std::string& uid) {
    const auto found = std::ranges::find_if(cards_, [&](auto& card) { return card->carduid() == uid; });
    if (found == cards_.end()) return;
    const Hero card = *found;
    if (isDead(*card) && !placeIn(*card, look_.type)) return;
    const bool guided = gameUI().get(kCCB_NewbieGuidePanel);  // it goes on whatever the tap does, and takes nobody off
    if (placeIn(*card, look_.type)) {
      soundHandler().playUISound("ui_bt_normal");
      if (!guided) put(card, 0);
    } else if (hasRoom(false)) {
      put(card, firstFree());
      speak(card->cardid());
    } else if (!guided) {
      return;
    }
    changed();
  }

  void speak(int cardId) {
    const auto voice = config().cardinfo()[cardId].text("voice");
    if (voice.empty()) return;
    sound(voice);
    soundHandler().playUISound(voice);
  }

  bool hasRoom(bool forMercenary) {
    const auto limit = lineupLimit(dataCenter().level());
    const int taken = placed() + (!forMercenary && mercenaryPlace() ? 1 : 0);
    const int most = limit.heroes() - (look_.fixed ? 1 : 0);
    if (taken < most) return true;
    createAutoCloseAlert(limit.full());
    return false;
  }
  int firstFree() const {
    for (int place = 1; place <= kPlaces; ++place)
      if (!at(place) && place != mercenaryPlace() && !isFixed(place)) return place;
    return 0;
  }

  // Mercenaries

  void offer(const ProtectGyjQueryResultMessage& all) {
    if (hired()) return;
    offers_.clear();
    for (auto& one : all.card()) offers_.push_back(Mercenary::of(one));
    std::ranges::stable_sort(offers_, std::greater(), &Mercenary::power);
    mercenaries_.show(offers_);
    showTab(tabs_.selected(), Reload::keepPlace);
  }
  void offerHired() {
    offers_ = {*mercenary_};
    mercenaries_.show(offers_, Reload::keepPlace);
  }

  void fill(MercenaryCell& cell, const Mercenary& one) {
    cell.show(one.card, one.health, one.place > 0);
    cell.priceNod.setVisible(!hired());
    cell.priceTTF.setText(one.price);
    cell.onTap(cell.node(), [this, one] { hired() ? toggleMercenary() : hire(one); });
  }

  void hire(const Mercenary& one) {
    confirm(fmt::format("是否支付{}金币雇佣该雇佣兵？", one.price), [one] {
      if (one.price > dataCenter().gold()) return ::say("金币不足!");
      ProtectUseGyjRequestMessage ask;
      ask.set_gyjcarduid(one.cardUID);
      ask.set_playerid(one.playerID);
      client().send(ask);
    });
  }

  void toggleMercenary() {
    auto& one = *mercenary_;
    if (one.health.hp <= 0 || (!one.place && !hasRoom(true))) return;
    one.place = one.place ? 0 : firstFree();
    changed();
  }

  // The board

  void changed() {
    heroes_.refresh();
    if (hired()) offerHired();
    drawBoard();
  }

  void drawBoard() {
    int64_t power = look_.fixed ? look_.fixedPower : 0;
    for (int place = 1; place <= kPlaces; ++place) {
      auto& figure = figures_[size_t(place - 1)];
      if (figure) figure->node().removeFromParent();
      figure.reset();
      Node& slot = slotAt(place);
      if (isFixed(place)) {
        figure = HeroFigure::on(slot, *look_.fixed);
      } else if (mercenaryPlace() == place) {
        figure = HeroFigure::on(slot, mercenary_->card, mercenary_->health);
      } else if (auto card = at(place)) {
        figure = HeroFigure::on(slot, CardView::of(*card), healthOf(*card));
        power += card->zhandouli();
      }
    }
    zdlBTF.setText(power);
  }

  Node& slotAt(int place) { return ui.get<Node>(fmt::format("item{}Nod", place)); }

  // A figure follows the finger. Dropped on another place it changes with the one there, dropped where it was it leaves
  // the line-up.
  void touchBegan(Point p) override { touch_.began(p); }
  void touchMoved(Point p) override { touch_.moved(p); }
  void touchEnd(Point p) override {
    const auto [from, to] = touch_.ended(p);
    if (!from || !figureAt(from)) return;
    if (to == from) {
      soundHandler().playUISound("ui_bt_normal");
      move(from, 0);
    } else if (to && !isFixed(to)) {
      move(from, to);
    }
    changed();
  }
  Node* figureAt(int place) const {
    const auto& figure = figures_[size_t(place - 1)];
    return figure && !isFixed(place) ? &figure->node() : nullptr;
  }
  void move(int from, int to) {
    const Hero one = at(from), other = to ? at(to) : nullptr;
    if (hired()) {
      int& place = mercenary_->place;
      if (place == from) place = to;
      else if (to && place == to) place = from;
    }
    if (one) put(one, to);
    if (other) put(other, from);
  }

  // The fight

  void onFight() {
    if (!placed()) return createAutoCloseAlert("阵容不能为空");
    ZhenrongAdjustRequestMessage lineup;
    lineup.set_type(look_.type - 1);
    for (auto& card : cards_) {
      const int place = placeIn(*card, look_.type);
      if (!place || place == mercenaryPlace()) continue;
      if (mercenaryPlace() && card->cardid() == mercenary_->card.id)
        return createAutoCloseAlert("每位英雄在阵容中只能出现一次!!");
      lineup.add_carduid(card->carduid());
      lineup.add_cardpos(place);
    }
    lineup.set_gyjcardpos(mercenaryPlace());
    if (!isFleet(look_.type)) room<LineupClr>().last = look_.type;
    room<LineupClr>().save(lineup, answering([this](bool kept) { committed(kept); }));
    if (!look_.fight) close();
  }

  void committed(bool kept) {
    if (!kept) return;
    if (look_.mercenary) look_.mercenary->place = mercenary_->place;
    if (look_.fight && !canFight()) return createAutoCloseAlert("阵容不能为空");
    enterLoading();
  }

  LineupLook look_;
  Records<OneCardItem> cards_, shown_;  // all that may stand here; those of the chosen tab
  std::vector<Mercenary> offers_;
  std::shared_ptr<Mercenary> mercenary_;  // as he stands in the draft
  std::array<std::shared_ptr<HeroFigure>, kPlaces> figures_;

  Label& zdlBTF = outlet("zdlBTF");
  Label& fightBTF = outlet("fightBTF");
  Label& noneTTF = outlet("noneTTF");
  Button& fightMBn = button("fightMBn", [this] { onFight(); });
  ListView& listNod = outlet("listNod");
  ListView& yongbingNod = outlet("yongbingNod");
  Rows<HeroCell> heroes_ = rows<HeroCell>("listNod", {.perRow = 5});
  Rows<MercenaryCell> mercenaries_ = rows<MercenaryCell>("yongbingNod", {.perRow = 5});
  Tabs tabs_{
      *this, {"tab1MBn", "tab2MBn", "tab3MBn", "tab4MBn", "tab5MBn"}, [this](int tab) { showTab(tab, Reload::top); }};
  PlaceTouch touch_{[this](int place) -> Node& { return slotAt(place); },
                    [this](int place) { return figureAt(place); }};
};

const RegisterScreen<LineupPanelScreen> registered;
const RegisterPiece<LineupCell> cell;
const RegisterPiece<MercenaryCell> mercenary;

}  // namespace

std::optional<HealthView> healthOf(const OneCardItem& card, const std::vector<HeroState>& states) {
  for (auto& state : states)
    if (state.cardUID.empty() ? state.cardID == card.cardid() : state.cardUID == card.carduid()) return state.health;
  return {};
}
