#include "CityItem.h"

#include "ChoiceFormationPanel.h"
#include "GuozhanClr.h"
#include "page.h"
#include "TroopCell.h"
#include "clock.h"
#include "config.h"
#include "countdown.h"
#include "countries.h"
#include "data_center.h"
#include "guozhan2.pb.h"
#include "split.h"

namespace {

using Round = netmessage::guozhan2_pb::RoundZhanbaoStruct;
enum RoundType { kFought, kComing };  // and 2: no other one follows
constexpr int kPoll = 5, kLastRounds = 3;
constexpr float kCastle = 204;  // high, whichever it is
constexpr int kLong = 3600;     // seconds to the next round, when there is none

// What the page shows and offers, by the city's state and by where the player's country stands. An attack can be joined
// while it is prepared or fought, the own city's defence at any time; where there is no action there is no button.
enum class Side { own, foreign, defends, attacks };
enum class Offer { none, defend, ignite, attack };
struct Look {
  CityState state;
  Side side;
  const char* group;  // of nodes; only one is shown
  Offer action;
  bool withdraws = false;  // the commander may call the defenders back
};
constexpr Look kLooks[] = {
    {kPeace, Side::own, "", Offer::defend, true},
    {kPeace, Side::foreign, "peaceNod", Offer::ignite},
    {kLit, Side::defends, "preFightNod", Offer::defend},
    {kLit, Side::attacks, "preFightNod", Offer::attack},
    {kLit, Side::foreign, "preFightNod", Offer::none},
    {kFight, Side::defends, "fightingNod", Offer::defend},
    {kFight, Side::attacks, "fightingNod", Offer::attack},
    {kFight, Side::foreign, "fightingNod", Offer::none},
    {kProtected, Side::own, "protectNod", Offer::defend, true},
    {kProtected, Side::foreign, "protectNod", Offer::none},
};
constexpr std::pair<Offer, const char*> kOffers[] = {
    {Offer::defend, "防守增兵"}, {Offer::ignite, "点火开战"}, {Offer::attack, "进攻增兵"}};

const Look& lookOf(const CityQueryResultMessage& city, int country) {
  const bool besieged = city.state() == kLit || city.state() == kFight;
  const Side side = !besieged                            ? city.countryid() == country ? Side::own : Side::foreign
                    : city.defensecountryid() == country ? Side::defends
                    : city.attackcountryid() == country  ? Side::attacks
                                                         : Side::foreign;
  const auto found =
      std::ranges::find_if(kLooks, [&](auto& look) { return look.state == city.state() && look.side == side; });
  return found == std::end(kLooks) ? kLooks[1] : *found;
}

// The player's own troops first, then other captains', then the guards by the numbers in their ids.
std::tuple<int, int, int> orderOf(const TroopView& troop) {
  if (troop.fID.find("NPC_") == std::string::npos)
    return {troop.playerUID == dataCenter().playerUID() ? 0 : 1, troop.general.id, 0};
  const auto parts = split(troop.fID, '_');
  auto number = [&](size_t i) { return i < parts.size() ? std::atoi(parts[i].c_str()) : 0; };
  return {2, number(1), number(2)};
}

// A round of the siege: one that can be watched, or the next one.
struct RoundRow : Piece {
  using Piece::Piece;
  void show(const Round& round) { ui.get<Label>("txt1BTF").setText(fmt::format("国战回合:{}", round.round())); }
  void showSides(int attacker, int defender) {
    ui.get<Label>("acnameBTF").setText(countryName(attacker));
    ui.get<Label>("dcnameBTF").setText(countryName(defender));
    showEmblem(ui.get<Sprite>("aiconSpr"), attacker);
    showEmblem(ui.get<Sprite>("diconSpr"), defender);
  }
};
struct FoughtRoundCell : RoundRow {
  static constexpr auto layout = "FoughtRoundCell";
  using RoundRow::RoundRow;
};
struct MainCityZhanbaoCell : RoundRow {
  static constexpr auto layout = "MainCityZhanbaoCell";
  using RoundRow::RoundRow;
  Countdown next{ui.get<Label>("timeBTF")};
  void show(const Round& round) {
    RoundRow::show(round);
    ui.get<Label>("leftArmyBTF")
        .setText(fmt::format("{}/{}队", round.roundendattacknums(), round.prefightattacknums()));
    ui.get<Label>("rightArmyBTF")
        .setText(fmt::format("{}/{}队", round.roundenddefensenums(), round.prefightdefensenums()));
    const bool coming = round.type() == kComing;
    ui.get<Node>("timeBTF").setVisible(coming);
    ui.get<Node>("nextFlagBTF").setVisible(coming);
  }
};

class CityItemScreen final : public BaseItem, public CityItem {
 public:
  using CityItem::key;
  explicit CityItemScreen(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("caozuoMBn", [this] { act(); });
    button("backMBn", [this] { withdraw(); });
    troops.each() = [this](TroopCell& cell, int i) {
      cell.onTap(cell.node(), [this, troop = defenders_[size_t(i)]] { lookAt(troop, cityID()); });
    };
    rounds.each<FoughtRoundCell>() = [this](FoughtRoundCell& cell, int i) {
      cell.showSides(reports_.attackcountryid(), reports_.defensecountryid());
      cell.button("xiangqingMBn", [this, i] { watch(std::get<kFought>(rounds_[size_t(i)]).round()); });
    };
    rounds.each<MainCityZhanbaoCell>() = [this](MainCityZhanbaoCell& cell, int) {
      cell.next.start(nextFight_, {.text = hoursText});
      cell.showSides(reports_.attackcountryid(), reports_.defensecountryid());
      cell.button("aMBn", [this] { list(city_.attackzhenrongs()); });
      cell.button("dMBn", [this] { list(city_.defensezhenrongs()); });
    };
    on<CityQueryResultMessage>([this](auto& city) { show(city); });
    on<ZhanbaoQueryResultMessage>([this](auto& reports) { showReports(reports); });
    on<FillFormationToCityResultMessage>([this] { war.query(city_.countryid(), cityID(), false); });
    on<RefreshMapInfoResultMessage>([this](auto& push) {
      if (push.refreshcity().cityid() == cityID()) war.query(push.refreshcity().countryid(), cityID(), true);
    });
  }
  InFights inFights() const override { return InFights::hides; }
  int cityID() const override { return city_.cityid(); }
  std::pair<int, int> sides() const override { return {reports_.attackcountryid(), reports_.defensecountryid()}; }

 private:
  void show(const CityQueryResultMessage& city);
  void showClocks();
  void showReports(const ZhanbaoQueryResultMessage& reports);
  void watch(int round);
  void list(const auto& troops) { listTroops(troopViews(troops), cityID()); }
  bool isBesieged() const { return city_.state() == kLit || city_.state() == kFight; }
  void askReports(int country);
  void act();
  void ignite();
  void reinforce(TroopChoice::Kind side);
  void choose(TroopChoice::Kind kind);
  void withdraw();

  GuozhanClr& war = room<GuozhanClr>();
  CityQueryResultMessage city_;
  ZhanbaoQueryResultMessage reports_;
  std::vector<TroopView> defenders_;
  std::vector<std::variant<Round, Round>> rounds_;  // fought, and others
  Offer offer_ = Offer::none;
  int round_ = 0;  // the last one fought
  Rows<TroopCell> troops = rows<TroopCell>("troopsNod", {.perRow = 5});
  Rows<FoughtRoundCell, MainCityZhanbaoCell> rounds = rows<FoughtRoundCell, MainCityZhanbaoCell>("roundsNod");
  Countdown fightIn{ui.get<Label>("djsBTF")}, protectedFor{ui.get<Label>("pdjsBTF")},
      nextRound{ui.get<Label>("roundBTF")};
  TimeLeft protection_, nextFight_;
  Timer poll_;
};

void CityItemScreen::show(const CityQueryResultMessage& city) {
  city_ = city;
  defenders_ = troopViews(city.defensezhenrongs());
  std::ranges::stable_sort(defenders_, {}, orderOf);
  const Row row = config().table("cityConfig")[cityID()];
  ui.get<Label>("nameBTF").setText(row.text("name"));
  ui.get<Label>("descBTF").setText(row.text("des"));
  ui.get<Label>("guishuBTF").setText(city.countryid() == kWild ? "暂无归属" : countryName(city.countryid()));
  showEmblem(ui.get<Sprite>("ghiconSpr"), city.countryid());
  auto& castle = ui.get<Sprite>("castleSpr");
  castle.setFrame(castleFrame(city.countryid(), row.num("type")));
  castle.setScale(kCastle / castle.height());
  ui.get<Label>("fNumCountBTF").setText(int64_t(defenders_.size()));

  const Look& look = lookOf(city, war.myCountry());
  for (auto* group : {"peaceNod", "preFightNod", "fightingNod", "protectNod"})
    ui.get<Node>(group).setVisible(look.group == std::string_view(group));
  offer_ = look.action;
  auto& action = ui.get<Button>("caozuoMBn");
  action.setVisible(offer_ != Offer::none);
  ui.get<Node>("caozuoBTF").setVisible(offer_ != Offer::none);
  for (auto& [kind, text] : kOffers)
    if (kind == offer_) ui.get<Label>("caozuoBTF").setText(text);
  ui.get<Node>("backMBn").setVisible(look.withdraws && war.isCreator());
  const bool besieged = isBesieged();
  ui.get<Node>("fireNod").setVisible(besieged);
  troops.view().setVisible(!besieged);
  rounds.view().setVisible(besieged);
  ui.get<Label>("remarkBTF").setText(besieged ? "" : fmt::format("当前部队数{}队", defenders_.size()));
  troops.show(defenders_);
  showClocks();
}

// Starts the clocks of the city's state. When one runs out it asks the server for the next state.
void CityItemScreen::showClocks() {
  fightIn.stop();
  protectedFor.stop();
  poll_.stop();
  protection_ = city_.protecttime();
  const int country = city_.countryid(), id = cityID();
  if (city_.state() == kLit)
    fightIn.start(city_.fightresttime(),
                  {.text = hoursText, .ask = [this, country, id] { war.query(country, id, true); }});
  if (city_.state() == kProtected)
    protectedFor.start(city_.protecttime(),
                       {.text = hoursText, .ask = [this, country, id] { war.query(country, id, false); }});
  if (city_.state() == kFight) poll_ = every(kPoll, [this, country] { askReports(country); });
}

void CityItemScreen::askReports(int country) {
  ZhanbaoQueryRequestMessage asked;
  asked.set_countryid(country);
  asked.set_cityid(cityID());
  client().ask(asked, Client::Turn::screen, {}, whileAlive([this] { poll_.stop(); }));
}

void CityItemScreen::showReports(const ZhanbaoQueryResultMessage& reports) {
  if (reports.roundzhanbao().empty()) return;
  reports_ = reports;
  round_ = 0;
  for (auto& round : reports_.roundzhanbao())
    if (round.type() == kFought) round_ = round.round();
  nextFight_ = reports_.roundzhanbao().rbegin()->fighttime();
  nextRound.start(nextFight_, {.text = [](int64_t left) { return left < kLong ? hoursText(left) : "清点战场"; },
                               .ask =
                                   [this] {
                                     if (city_.state() != kLit) askReports(reports_.defensecountryid());
                                   }});
  std::vector<Round> sorted(reports_.roundzhanbao().begin(), reports_.roundzhanbao().end());
  std::ranges::stable_sort(sorted, {}, &Round::round);
  rounds_.clear();
  for (auto& round : sorted) {
    if (round.type() == kFought) rounds_.emplace_back(std::in_place_index<kFought>, round);
    else rounds_.emplace_back(std::in_place_index<kComing>, round);
  }
  rounds.show(rounds_, Reload::end);
}

void CityItemScreen::watch(int round) {
  ZhanbaoDetailQueryRequestMessage asked;
  asked.set_countryid(reports_.defensecountryid());
  asked.set_cityid(cityID());
  asked.set_round(round);
  client().send(asked);
}

void CityItemScreen::act() {
  if (offer_ == Offer::ignite) ignite();
  if (offer_ == Offer::defend) reinforce(TroopChoice::defence);
  if (offer_ == Offer::attack) reinforce(TroopChoice::attack);
}

void CityItemScreen::ignite() {
  if (protection_ > 0) return createAutoCloseAlert("该城市在保护中!");
  const Row rules = config().table("guozhanGeneralConfig");
  const bool wild = city_.countryid() == kWild;
  const int from = rules.num(wild ? "startTimeYecheng" : "startTime"),
            to = rules.num(wild ? "endTimeYecheng" : "endTime");
  const int hour = std::atoi(dateText("%H", wallClock().now()).c_str());
  if (hour < from || hour > to) return say(fmt::format("{}点火时间：{}点-{}点", wild ? "野城" : "国战", from, to));
  confirm(fmt::format("点火{}分钟后，战斗将要开始！在战斗开始前，可以放置进攻部队！",
                      rules.num(wild ? "alarmTimeYecheng" : "alarmTime")),
          [this] { choose(TroopChoice::ignition); });
}

void CityItemScreen::reinforce(TroopChoice::Kind side) {
  const int limit = config().table("guozhanGeneralConfig").num("guozhanRoundLimit");
  if (city_.state() == kFight && round_ == limit)
    return createAutoCloseAlert(fmt::format("国战最大{}回合，不能再增兵!", limit));
  if (city_.state() != kFight || round_ <= limit - kLastRounds || round_ > limit) return choose(side);
  confirm(fmt::format("国战最大{}回合，{}回合后不允许再增兵!", limit, limit - 1), [this, side] { choose(side); });
}

void CityItemScreen::choose(TroopChoice::Kind kind) {
  gameUI().openOrGet<ChoiceFormationPanel>().offer(
      {.kind = kind, .city = cityID(), .country = city_.countryid(), .ofHall = war.isCreator()});
}

void CityItemScreen::withdraw() {
  confirm("将要撤回本军团所有防守部队到统战大厅，是否进行操作？", [id = cityID()] {
    BackFormationFromCityRequestMessage asked;
    asked.set_cityid(id);
    client().send(asked);
  });
}

const RegisterScreen<CityItemScreen> registered;
const RegisterPiece<FoughtRoundCell> fought;
const RegisterPiece<MainCityZhanbaoCell> coming;

}  // namespace
