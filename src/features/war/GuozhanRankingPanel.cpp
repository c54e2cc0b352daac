#include "config.h"
#include "game_ui.h"
#include "guozhan2.pb.h"
#include "help_panels.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "tabs.h"

namespace {

enum Ranking { countries, guilds, heroes };
using Place = netmessage::guozhan2_pb::RankStruct;

struct GuozhanRankingCell : Piece {
  static constexpr auto layout = "GuozhanRankingCell";
  using Piece::Piece;
  void show(const std::pair<Ranking, Place>& record) {
    const auto& [ranking, place] = record;
    static constexpr const char* kBadges[] = {"biao_ren.png", "biao_mao.png",  "biao_ji.png",
                                              "biao_gu.png",  "biao_long.png", "biao_shou.png"};
    ui.get<Label>("nameBTF").setText(place.name());
    ui.get<Label>("captionBTF").setText(ranking == countries ? "城池数量:" : "杀敌数量:");
    ui.get<Label>("numBTF").setText(place.killnum());
    showIcon(ui.get<Node>("numNod"), {rankBadge(place.index())});
    Node& head = ui.get<Node>("headNod");
    head.removeAllChildren();
    if (!place.logo().empty()) showIcon(head, {picture(ranking, place)});
    const bool badge = ranking != countries && place.countryid() >= 1 && place.countryid() <= int(std::size(kBadges));
    auto& race = ui.get<Sprite>("countrySpr");
    race.setVisible(badge);
    if (badge) race.setFrame(kBadges[place.countryid() - 1]);
  }

 private:
  static std::shared_ptr<Node> picture(Ranking ranking, const Place& place) {
    const int id = std::atoi(place.logo().c_str());
    if (ranking == heroes) return roundHead(id, 70, place.honorid());
    if (ranking == guilds) return guildEmblem(id, 70);
    auto holder = std::make_shared<Node>();
    auto& emblem = holder->add<Sprite>(fmt::format("item_{}.png", place.logo()));
    emblem.setScale(70 / std::max(1.f, emblem.width()));
    return holder;
  }
};

// Countries by their cities, guilds and captains by whom they beat.
class GuozhanRankingPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GuozhanRankingPanel;
  explicit GuozhanRankingPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("shuomingMBn", [] { showRules("guozhan_rank"); });
    tabs.select(countries);
    ask(GuozhanRankQueryRequestMessage(), [this](const GuozhanRankQueryResultMessage& told) {
      take(countries, told.countryrank());
      take(guilds, told.gonghuirank());
      take(heroes, told.personrank());
      list.show(places_[tabs.selected()]);
    });
  }

 private:
  template <class List> void take(Ranking ranking, const List& places) {
    places_[ranking].clear();
    for (auto& place : places) places_[ranking].emplace_back(ranking, place);
    std::ranges::stable_sort(places_[ranking], {}, [](auto& one) { return one.second.index(); });
  }
  std::array<std::vector<std::pair<Ranking, Place>>, 3> places_;
  Rows<GuozhanRankingCell> list = rows<GuozhanRankingCell>("listNod");
  Tabs tabs{*this, {"zbMBn", "jtMBn", "yxMBn"}, [this](int tab) { list.show(places_[size_t(tab)]); }};
};

const RegisterScreen<GuozhanRankingPanel> registered;
const RegisterPiece<GuozhanRankingCell> cell;

}  // namespace
