#include "hero_show.h"

#include "config.h"
#include "data_center.h"
#include "local_storage.h"
#include "log.h"
#include "zhenrong.pb.h"

namespace {

struct Hero {
  int cardID, raceID;
};

std::string storageKey() { return fmt::format("{}{}heroshow", dataCenter().uid, dataCenter().serverId); }

// The stored heroes: an object for each race, which holds one for each card.
std::optional<std::vector<Hero>> load() {
  const auto stored = Json::parse(localStorage().getStringForKey(storageKey(), "-1"));
  if (!stored || !stored->isObject()) return {};
  std::vector<Hero> heroes;
  for (int race = 1; race <= 6; ++race)
    for (const auto& [id, card] : (*stored)[std::to_string(race)].fields())
      heroes.push_back({card["cardID"].whole(), race});
  return heroes;
}

void save(const std::vector<Hero>& heroes) {
  std::array<Json, 7> races;
  races.fill(Json::object());
  for (const auto& [cardID, raceID] : heroes) {
    const std::string id = std::to_string(cardID);
    if (raceID >= 1 && raceID <= 6) races[size_t(raceID)].set(id, Json::object().set("cardID", id));
  }
  auto all = Json::object();
  for (size_t race = 1; race <= 6; ++race) all.set(std::to_string(race), std::move(races[race]));
  localStorage().setStringForKey(storageKey(), all.dump());
}

// A card also counts as seen with one of its fashion forms, and a form with its card.
bool isSeen(int cardID, const std::unordered_set<int>& seen) {
  if (cardID / 100 == 100002 || seen.contains(cardID)) return true;  // the captain's own cards are never new
  const Row form = config().equipShizhuangReverseConfig(cardID);
  if (form && seen.contains(form.num("cardId"))) return true;
  return std::ranges::any_of(config().equipShizhuangCheckConfig(cardID), [&](int form) { return seen.contains(form); });
}

}  // namespace

Records<OneCardItem> checkHeroShow(const Records<OneCardItem>& cards) {
  const auto heroes = load();
  if (!heroes) {
    std::vector<Hero> all;
    for (const auto& card : cards) all.push_back({card->cardid(), card->raceid()});
    save(all);
    return {};
  }
  std::unordered_set<int> seen;
  for (const auto& hero : *heroes) seen.insert(hero.cardID);
  Records<OneCardItem> fresh;
  for (const auto& card : cards)
    if (!isSeen(card->cardid(), seen)) fresh.push_back(card);
  if (!fresh.empty()) print("注意获得新牌如下");
  for (const auto& card : fresh) print("cardID:{}", card->cardid());
  dataCenter().newHeroes(fresh);
  return fresh;
}

void updateHeroShow(int cardID, int raceID) {
  auto heroes = load().value_or(std::vector<Hero>());
  if (std::ranges::find(heroes, cardID, &Hero::cardID) != heroes.end()) return;
  heroes.push_back({cardID, raceID});
  save(heroes);
}
