#include "config.h"
#include "data_center.h"
#include "gallery.h"
#include "gear/keys.h"
#include "gear/show_hero.h"
#include "hero_show.h"
#include "gear/PeopleInfoPanel.h"
#include "keys.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kNoHero = 1;  // a card type: monsters, captains, other looks

// A race's leader, in a frame of his own.
struct HeroShowTopCell : Piece {
  static constexpr auto layout = "HeroShowTopCell";
  using Piece::Piece;
  void show(const Portrait& leader) {
    const Row row = config().cardinfo()[leader.card.id];
    const auto picture = row.text("resourceID");
    sheet("card/card/" + picture + ".plist");
    Sprite& cardSpr = outlet("cardSpr");
    cardSpr.setFrame("card_" + picture + ".png");
    cardSpr.setScale(0.8f);
    cardSpr.setGrey(leader.grey);
    Label& nameBTF = outlet("nameBTF");
    nameBTF.setText(leader.name);
    nameBTF.setColor(leader.grey ? Color{169, 195, 214} : getColorByColorID(leader.card.color));
    showStar(ui, "xing", leader.star, leader.grey);
    showTypeIcon(outlet("typeSpr"), row.num("typeID"));
    ui.get<Node>("redSpr").setVisible(leader.fresh);
    onTap(node(), leader.look);
  }
};

// Every hero there is, by race. Those whom the player has are in colour.
class HeroShowPanel final : public Gallery {
 public:
  static constexpr auto key = kCCB_HeroShowPanel;
  explicit HeroShowPanel(Layout& layout) : Gallery(layout) {
    button("equipShowMBn", [this] {
      gameUI().openOrGet(kCCB_EquipShowPanel);
      close();
    });
    keep(dataCenter().newHeroes.connect([this](auto& heroes) { mark(heroes); }));
    begin();
  }

 private:
  void showRace() override { fill(Reload::top); }

  void fill(Reload reload) {
    std::vector<Row> heroes;
    std::optional<Row> leader;
    for (const Row row : config().cardinfo()) {
      if (row.num("raceID") != race() || row.num("cardType") == kNoHero) continue;
      row.num("leader") == 1 ? void(leader = row) : heroes.push_back(row);
    }
    std::ranges::sort(heroes, {},
                      [](const Row& row) { return std::tuple(-row.num("star"), row.num("typeID"), -row.id()); });
    std::vector<std::variant<Portrait, Portrait>> all;  // the leader, the others
    if (leader) all.emplace_back(std::in_place_index<0>, portrait(*leader));
    for (const Row& row : heroes) all.emplace_back(std::in_place_index<1>, portrait(row));
    list_.show(all, reload);
  }

  // The player's own hero, in whichever shape he has him.
  static std::shared_ptr<OneCardItem> own(int id) {
    const auto& bag = dataCenter().cardBagData();
    for (int form : config().equipShizhuangCheckConfig(id))
      if (auto card = bag.find(form)) return card;
    return bag.find(id);
  }

  Portrait portrait(const Row& row) {
    const int id = row.id();
    const auto card = own(id);
    CardView view = CardView::of(row);
    if (card) view = {.id = card->cardid(), .color = card->colorid()};
    return {.card = view,
            .name = row.text("cardName"),
            .star = row.num("star"),
            .grey = !card,
            .fresh = fresh_.contains(id),
            .look = [this, id, card] { look(id, card); }};
  }

  void look(int id, const std::shared_ptr<OneCardItem>& card) {
    auto& page = gameUI().openOrGet<PeopleInfoPanel>();
    if (card) page.show({.card = card, .view = HeroView::catalogue});
    else page.show({.card = stubCard(id), .view = HeroView::notOwned});
    if (!fresh_.contains(id)) return;
    updateHeroShow(id, config().cardinfo()[id].num("raceID"));
    checkHeroShow(dataCenter().cardBagData());
  }

  void mark(const Records<OneCardItem>& heroes) {
    fresh_.clear();
    std::set<int> news;
    for (const auto& card : heroes) {
      const Row form = config().equipShizhuangReverseConfig(card->cardid());
      fresh_.insert(form ? form.num("cardId") : card->cardid());
      news.insert(card->raceid());
    }
    for (int race : races) showRaceNews(race, news.contains(race));
    fill(Reload::keepPlace);
  }

  std::set<int> fresh_;  // heroes he hasn't looked at
  Rows<HeroShowTopCell, HeroShowCell> list_ = rows<HeroShowTopCell, HeroShowCell>("listNod");
};

const RegisterScreen<HeroShowPanel> registered;
const RegisterPiece<HeroShowTopCell> top;

}  // namespace
