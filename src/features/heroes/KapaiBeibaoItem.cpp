#include "KapaiBeibaoItem.h"

#include "account.pb.h"
#include "cardpro.pb.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "fragments.h"
#include "gear/show_hero.h"
#include "icons.h"
#include "page.h"
#include "gear/PeopleInfoPanel.h"
#include "raise.h"
#include "rows.h"
#include "rules.h"
#include "gear/SuipianDialogPanel.h"
#include "tabs.h"
#include "thing_card.h"
#include "zhenrong.pb.h"
#include "ways.h"

namespace {

constexpr int kFragments = 4;  // their frames' quality

using Hero = std::shared_ptr<OneCardItem>;

// A hero who isn't the player's yet, and his fragments.
struct Missing {
  int fragment = 0, hero = 0, count = 0, need = 0;
  std::string name;
  bool complete() const { return need > 0 && count >= need; }
};

using KapaiEntry = std::variant<Hero, Missing>;

// What both kinds of cell show of a hero.
struct Face : Piece {
  using Piece::Piece;
  void showFace(int cardId, int quality, RectType kind, bool grey) {
    const Row hero = config().cardinfo()[cardId];
    Sprite &backSpr = outlet("backSpr"), &headSpr = outlet("headSpr"), &rimSpr = outlet("rimSpr");
    showIconBg(backSpr, rimSpr, quality, kind);
    headSpr.setFrame("null.png");
    showHeadIcon(headSpr, cardId);
    headSpr.setGrey(grey);
    backSpr.setVisible(!grey);
    const int star = hero.num("star");
    showStar(ui, "xing", star, grey);
    Node& stars = *ui.get<Sprite>("xing1Spr").parent();
    stars.setX(ui.get<Node>("nameBTF").x() + float(star) * ui.get<Sprite>("xing1Spr").width() * stars.scale() / 2);
    showRaceIcon(outlet("raceSpr"), hero.num("raceID"));
    showTypeIcon(outlet("typeSpr"), hero.num("typeID"));
  }
};

// One of the player's heroes, or one whose fragments are complete.
struct KapaiCell : Face {
  static constexpr auto layout = "KapaiCell";
  static constexpr int perRow = 2;
  using Face::Face;
  std::function<void(const Missing&)> compose;  // the page asks for it

  void show(const KapaiEntry& entry) {
    const bool own = entry.index() == 0;
    for (auto* name : {"levelNod", "sjMBn"}) ui.get<Node>(name).setVisible(own);
    ui.get<Node>("completeNod").setVisible(!own);
    own ? showHero(std::get<Hero>(entry)) : showComplete(std::get<Missing>(entry));
  }

 private:
  void showHero(const Hero& card) {
    const Row hero = config().cardinfo()[card->cardid()];
    const int quality = std::max({card->colorid(), hero.num("colorID"), 1});
    showFace(card->cardid(), quality, RectType::Yuan, false);
    showCard(outlet("cardSpr"), quality);
    ui.get<Label>("lvBTF").setText(card->cardlevel());
    ui.get<Label>("nameBTF").setText(card->cardname());
    ui.get<Node>("stageNod").setVisible(card->stage() > 0);
    ui.get<Label>("stageBTF").setText(card->stage());
    showStageBg(outlet("stageSpr"), card->sparcolor());
    const auto& red = dataCenter().cardRedData();
    const auto state = red.find(card->carduid());
    ui.get<Node>("redSpr").setVisible(state != red.end() && state->second > 0);
    button("sjMBn", [card] { openLevelUp(card); });
    onTap(node(), [card] { gameUI().openOrGet<PeopleInfoPanel>().show({.card = card, .strongestFirst = true}); });
  }

  void showComplete(const Missing& hero) {
    showFace(hero.hero, 1, RectType::Fang, true);
    showCard(outlet("cardSpr"), config().cardinfo()[hero.hero].num("colorID"));
    ui.get<Label>("nameBTF").setText(hero.name);
    ui.get<Node>("stageNod").setVisible(false);
    ui.get<Node>("redSpr").setVisible(true);
    onTap(node(), [this, hero] { compose(hero); });
  }
};

struct KapaiLine : Piece {
  static constexpr auto layout = "KapaiLine";
  using Piece::Piece;
  void show(std::monostate) {}
};

// A hero who is still to be found.
struct KapaiLockedCell : Face {
  static constexpr auto layout = "KapaiLockedCell";
  static constexpr int perRow = 2;
  using Face::Face;

  void show(const Missing& hero) {
    showFace(hero.hero, 1, RectType::Fang, true);
    fill(hero, true);
    ui.get<Label>("countBTF").setText(fmt::format("{}/{}", hero.count, hero.need));
    ui.get<Bar>("progressSpr").setPercent(hero.need ? std::min(100.f, float(hero.count) * 100 / float(hero.need)) : 0);
    onTap(node(), [hero] { gameUI().openOrGet<SuipianDialogPanel>().show(hero.fragment, true); });
  }

 protected:
  void fill(const Missing& hero, bool locked) {
    ui.get<Label>("nameBTF").setText(hero.name);
    ui.get<Node>("progressNod").setVisible(locked);
    ui.get<Label>("numBTF").setText(locked ? "" : std::to_string(hero.count));
  }
};

// A heap of fragments.
struct SuipianCell : KapaiLockedCell {
  using KapaiLockedCell::KapaiLockedCell;
  void show(const Missing& heap) {
    showFace(heap.hero, kFragments, RectType::Fang, false);
    fill(heap, false);
  }
};

// The player's heroes: first those who can be composed, then his own, then all others.
class KapaiBeibaoItemScreen final : public BaseItem, public KapaiBeibaoItem {
 public:
  using KapaiBeibaoItem::key;
  explicit KapaiBeibaoItemScreen(Layout& layout) : BaseItem(layout) {
    button("fanhuiMBn", [] { gameUI().removeAllUIAndOpen(); });
    keep(dataCenter().cardBagChanged.connect([this](auto&) { show(); }));
    keep(dataCenter().cardSuipianChanged.connect([this] { show(); }));
    keep(dataCenter().redChanged.connect([this] { list_.refresh(); }));
    list_.each<KapaiCell>() = [this](KapaiCell& cell, int) {
      cell.compose = [this](const Missing& hero) { compose(hero); };
    };
    tabs_.select(0);
    if (!dataCenter().cardBagData().loaded) client().send(CardBagQueryRequestMessage());
    if (!dataCenter().cardDebrisData().loaded) client().send(CardSuipianBagQueryRequestMessage());
  }
  void refreshRedData() override {
    if (tabs_.selected() == 0) list_.show(entries_, Reload::top);
  }
  int placeOf(std::string_view cardUID) const override {
    const auto at = std::ranges::find_if(entries_, [&](auto& entry) {
      const auto* own = std::get_if<KapaiEntry>(&entry);
      const auto* hero = own ? std::get_if<Hero>(own) : nullptr;
      return hero && (*hero)->carduid() == cardUID;
    });
    return at == entries_.end() ? 0 : int(at - entries_.begin()) + 1;
  }

 private:
  using Entry = std::variant<KapaiEntry, std::monostate, Missing>;

  void showTab(int tab) {
    list_.view().setVisible(tab == 0);
    heaps_.view().setVisible(tab == 1);
    show();
  }

  void show() {
    if (!dataCenter().cardBagData().loaded || !dataCenter().cardDebrisData().loaded) return;
    tabs_.selected() == 0 ? showHeroes() : heaps_.show(heaps(), Reload::keepPlace);
  }

  void showHeroes() {
    Records<OneCardItem> own = dataCenter().cardBagData();
    rangeLineupData(own);
    std::vector<Missing> locked;
    entries_.clear();
    for (const Missing& hero : missing())
      hero.complete() ? entries_.push_back(KapaiEntry(hero)) : locked.push_back(hero);
    for (const Hero& card : own) entries_.push_back(KapaiEntry(card));
    entries_.push_back(std::monostate());
    std::ranges::stable_sort(locked, std::greater(), &Missing::count);
    for (const Missing& hero : locked) entries_.push_back(hero);
    list_.show(entries_, Reload::keepPlace);
  }

  // All heroes whom the player can still find. The captain awakens elsewhere.
  static std::vector<Missing> missing() {
    std::unordered_map<int, int> counts;
    for (const auto& heap : dataCenter().cardDebrisData()) counts[heap->cardsuipianid()] = heap->number();
    const int captain = config().captainConfig().num("suipianID");
    std::vector<Missing> all;
    for (const Row row : config().cardSuipian()) {
      const int hero = heroOfFragment(row.id());
      if (row.num("show") != 1 || row.id() == captain || ownsHero(hero)) continue;
      all.push_back({row.id(), hero, counts[row.id()], composeNeed(hero), row.text("name")});
    }
    return all;
  }

  static std::vector<Missing> heaps() {
    const int captain = config().captainConfig().num("suipianID");
    const auto& role = dataCenter().roleBaseInfo();
    std::vector<Missing> all;
    for (const auto& heap : dataCenter().cardDebrisData()) {
      const int id = heap->cardsuipianid();
      const bool awake = id == captain && role && role->captainawakenid();
      all.push_back({id, awake ? role->captainawakenid() : heroOfFragment(id), heap->number(), 0,
                     config().cardSuipian()[id].text("name")});
    }
    std::ranges::stable_sort(all, std::greater(), &Missing::count);
    return all;
  }

  void compose(const Missing& hero) {
    confirm("确定合成卡牌吗？", [this, hero] {
      rememberHeroes();
      CardSuipianBuildRequestMessage build;
      build.set_cardsuipianid(hero.fragment);
      request(build, [hero] {
        useUp(hero);
        showArrival(AwardView{.id = hero.hero, .color = config().cardinfo()[hero.hero].num("colorID")});
      });
    });
  }

  // Takes the heap away that was just enough, if the server hasn't.
  static void useUp(const Missing& hero) {
    auto& heaps = dataCenter().cardDebrisData();
    const auto heap = heaps.find(hero.fragment);
    if (!heap || hero.count != hero.need || heap->number() != hero.need) return;
    heaps.apply(BagChange::del, *heap);
    dataCenter().cardSuipianChanged();
  }

  std::vector<Entry> entries_;
  Rows<KapaiCell, KapaiLine, KapaiLockedCell> list_ = rows<KapaiCell, KapaiLine, KapaiLockedCell>("listNod");
  Rows<SuipianCell> heaps_ = rows<SuipianCell>("suipianNod");
  Tabs tabs_{*this, {"kpMBn", "spMBn"}, [this](int tab) { showTab(tab); }};
};

const RegisterScreen<KapaiBeibaoItemScreen> registered;
const RegisterPiece<KapaiCell> cell;
const RegisterPiece<KapaiLockedCell> lockedCell;
const RegisterPiece<KapaiLine> line;
const RegisterWay way{kCCB_KapaiBeibaoItem, opensBigPage};

}  // namespace

void clearRed(const std::string& cardUID) {
  dataCenter().cardRedData().erase(cardUID);
  dataCenter().redChanged();
  if (auto* heroes = gameUI().get<KapaiBeibaoItem>()) heroes->refreshRedData();
}
