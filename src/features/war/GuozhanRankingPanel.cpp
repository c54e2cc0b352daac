#include "GuozhanClr.h"
#include "countries.h"
#include "account.pb.h"
#include "data_center.h"
#include "game_ui.h"
#include "guozhan2.pb.h"
#include "help_panels.h"
#include "keys.h"
#include "ranking.h"
#include "tabs.h"

namespace {

enum Kind { countries, guilds, heroes };
using Place = netmessage::guozhan2_pb::RankStruct;

Ranker ranker(Kind kind, const Place& place) {
  Ranker line{.rank = place.index(),
              .name = place.name(),
              .score = fmt::format("{} {}", kind == countries ? "城池数量:" : "杀敌数量:", place.killnum()),
              .honorID = place.honorid()};
  const bool hasPicture = !place.logo().empty();
  const int logo = std::atoi(place.logo().c_str());
  if (kind == countries) {
    if (hasPicture) line.sign = fmt::format("item_{}.png", place.logo());
    line.figure = castleFrame(place.countryid(), 1);
    line.me = place.countryid() == room<GuozhanClr>().myCountry();
    return line;
  }
  line.country = place.countryid();
  if (kind == heroes) line.head = logo;
  else if (hasPicture) line.emblem = logo;
  line.me = place.name() == (kind == guilds ? dataCenter().roleBaseInfo()->gonghuiname() : dataCenter().playerName());
  return line;
}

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
      show(tabs.selected());
    });
  }

 private:
  template <class List> void take(Kind kind, const List& places) {
    auto& lines = places_[kind];
    lines.clear();
    for (auto& place : places) lines.push_back(ranker(kind, place));
    std::ranges::stable_sort(lines, {}, &Ranker::rank);
  }

  void show(int kind) {
    if (!places_.contains(kind)) return;
    std::optional<Ranker> unranked;
    if (kind == guilds) unranked = Ranker{.name = dataCenter().roleBaseInfo()->gonghuiname()};
    ranking_.show(places_[kind], unranked);
  }

  std::map<int, std::vector<Ranker>> places_;  // as told
  Ranking ranking_{*this};
  Tabs tabs{*this, {"zbMBn", "jtMBn", "yxMBn"}, [this](int tab) { show(tab); }};
};

const RegisterScreen<GuozhanRankingPanel> registered;

}  // namespace
