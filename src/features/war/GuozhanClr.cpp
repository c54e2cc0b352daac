#include "GuozhanClr.h"

#include "battle_handler.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "guild/GhGetSignInAwardDialog.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "keys.h"
#include "page.h"
#include "renew.h"
#include "split.h"

namespace {

constexpr int kJoined = 3, kCapital = 1;
constexpr Key kBehindReplays[] = {kCCB_GuozhanMapItem, kCCB_CityItem, kCCB_GuozhanZhanbaoPanel};

void closeIfOpen(Key key) {
  if (gameUI().get(key)) gameUI().remove(key);
}

const RegisterClr<GuozhanClr> registered;

}  // namespace

GuozhanClr::GuozhanClr() : war_(std::make_shared<GuozhanQueryResultMessage>()) {
  keep(dataCenter().playerChanged.connect([this] {
    war_ = std::make_shared<GuozhanQueryResultMessage>();
    cities_.clear();
    seen_.clear();
  }));
  keep(battleHandler().left.connect([] {
    for (Key key : kBehindReplays)
      if (auto* screen = gameUI().get(key)) screen->setVisible(true);
  }));
  on<GuozhanQueryResultMessage>([this](std::shared_ptr<GuozhanQueryResultMessage> war) { takeWar(std::move(war)); });
  on<RefreshMapInfoResultMessage>([this](auto& push) {
    const auto& city = push.refreshcity();
    takeCity(city.cityid(), city.countryid(), city.state());
  });
  on<FoodRefreshQueryResultMessage>([this](auto& push) {
    war_->set_food(push.food());
    refreshFood(push.food());
  });
  on<JoinGuozhanResultMessage>([] {
    closeIfOpen(kCCB_ChoiceCountryPanel);
    client().send(GuozhanQueryRequestMessage());
  });

  on<QueryMyCountryResultMessage>([this] { openOnMap(kCCB_MainCityItem); });
  on<CityQueryResultMessage>([this] { openOnMap(kCCB_CityItem); });
  on<ZhanbaoDetailQueryResultMessage>([this] { openOnMap(kCCB_GuozhanZhanbaoPanel); });
  on<HallQueryResultMessage>([this] { openOnMap(kCCB_HallItem); });
  on<TechQueryResultMessage>([this] { openOnMap(kCCB_TechItem); });
  on<CheckZhenrongQueryResultMessage>([this] { openOnMap(kCCB_GuozhanFormationPanel); });

  on<BackFormationFromCityResultMessage>([this](auto& back) { query(back.countryid(), back.cityid(), false); });
  on<ProduceResultMessage>([] { closeIfOpen(kCCB_ChoiceSoliderPanel); });
  on<BackFormationResultMessage>([] { closeIfOpen(kCCB_GuozhanFormationPanel); });
  on<FormationToHallResultMessage>([] {
    closeIfOpen(kCCB_ChoiceFormationPanel);
    closeIfOpen(kCCB_GuozhanFormationPanel);
  });
  renewsAfter<TechQueryResultMessage, TechLevelUpResultMessage, TechTimeReduceResultMessage>(*this);
  renewsAfter<HallQueryResultMessage, FormationToHallResultMessage>(*this);
  renewsAfter<ProduceQueryResultMessage, ProduceResultMessage, ProduceTimeReduceResultMessage,
              MakeFormationResultMessage, BackFormationResultMessage, FormationToHallResultMessage,
              CardReviveResultMessage>(*this);
}

void GuozhanClr::takeWar(std::shared_ptr<GuozhanQueryResultMessage> war) {
  war_ = std::move(war);
  isNews_ = !war_->head().sid();
  refreshFood(war_->food());
  for (auto& [id, city] : cities_) city.country = kWild;  // its state stays what it was
  for (auto& city : war_->allcitys()) cities_[city.cityid()] = {city.countryid(), city.state()};
  lookAround();
  if (battleHandler().isInBattle() || (isNews_ && !gameUI().get(kCCB_GuozhanMapItem))) return;
  if (war_->type() != kJoined) return void(gameUI().removeAllUIAndOpen(kCCB_ChoiceCountryPanel));
  if (auto* map = gameUI().get(kCCB_GuozhanMapItem); map && map->node().visible()) return;  // with all that lies on it
  if (auto* map = dynamic_cast<BaseItem*>(gameUI().removeAllUIAndOpen(kCCB_GuozhanMapItem)))
    map->setHeadType(kType_Big);
}

void GuozhanClr::takeCity(int id, int country, int state) {
  cities_[id] = {country, state};
  war_->mutable_mycountryinfo()->set_havecitys(
      int(std::ranges::count_if(cities_, [this](auto& city) { return city.second.country == myCountry(); })));
  lookAround();
  cityChanged(id);
}

int GuozhanClr::myCountry() const { return war_->mycountryinfo().countryid(); }
bool GuozhanClr::isCreator() const { return war_->iscreator(); }

GuozhanClr::City GuozhanClr::city(int id) const {
  auto found = cities_.find(id);
  return found == cities_.end() ? City{} : found->second;
}

std::vector<int> GuozhanClr::neighbours(int city) const {
  std::vector<int> ids;
  for (auto& id : split(config().table("cityConfig")[city].text("neighborCityId"), ','))
    ids.push_back(std::atoi(std::string(id).c_str()));
  return ids;
}

// Finds the cities that the player can see: those of his country, and their neighbours.
void GuozhanClr::lookAround() {
  seen_.clear();
  for (auto& [id, city] : cities_) {
    if (city.country != myCountry()) continue;
    seen_.insert(id);
    for (int near : neighbours(id)) seen_.insert(near);
  }
}

void GuozhanClr::visit(int id) {
  if (!isSeen(id)) return addNotice("太远太朦胧，不是临城，看不清楚！");
  if (isMine(id) && config().table("cityConfig")[id].num("type") == kCapital)
    return void(client().send(QueryMyCountryRequestMessage()));
  query(city(id).country, id, true);
}

// Opens a page above the map. One that is open already, even behind a replay, hears the answer itself and stays where
// it is.
void GuozhanClr::openOnMap(Key page) {
  const bool open = gameUI().get(page) || gameUI().hasLeft(page);
  if (!open && gameUI().get(kCCB_GuozhanMapItem) && !battleHandler().isInBattle()) gameUI().openOrGet(page);
}

void GuozhanClr::query(int country, int id, bool reports) {
  CityQueryRequestMessage city;
  city.set_countryid(country);
  city.set_cityid(id);
  client().send(city);
  if (!reports) return;
  ZhanbaoQueryRequestMessage rounds;
  rounds.set_countryid(country);
  rounds.set_cityid(id);
  client().send(rounds);
}

void GuozhanClr::signIn(int type, int food) {
  CountrySignInRequestMessage today;
  today.set_type(type);
  ask(today, [food] {
    client().send(HallQueryRequestMessage());
    if (gameUI().get(kCCB_HallItem))
      gameUI().openOrGet<GhGetSignInAwardDialog>().show(food, GhGetSignInAwardDialog::Kind::grain);
  });
}
