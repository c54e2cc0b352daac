#include "fight_setup.h"

#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "ghfb.pb.h"

namespace {

constexpr int kTutorialsBigSlot = 5;

Row findPlace(const Row& maps, int fbID) {
  for (auto map : maps)
    for (auto place : map.rows("mapItems"))
      if (place.num("fbID") == fbID) return place;
  return {};
}

// The ground of fights without one of their own: the first one there is.
Row anyPlace() {
  for (auto map : config().fbMapInfo())
    for (auto place : map.rows("mapItems")) return place;
  return {};
}

Row placeOf(int id, bool guildStage) {
  const auto& data = dataCenter();
  switch (id) {
    case kBattle_Tansuo: {
      const int map = config().exploreConfig()[data.exploreMapID()].num("mapID");
      for (auto place : config().exploreMapInfo()[map].rows("mapItems"))
        if (place.num("fbID") == data.exploreFubenID()) return place;
      return {};
    }
    case kBattle_Tower: {
      const auto [layer, difficulty] = data.getTowerData();
      return config().towerLayerConfig()[layer].rows("childMap")[difficulty];
    }
    case kBattle_TowerBoss: return config().towerBossConfig()[data.towerBossData()];
    default: return id > 0 ? findPlace(guildStage ? config().GHFbMapInfo() : config().fbMapInfo(), id) : Row{};
  }
}

bool everWon(int stage) {
  auto& maps = dataCenter().fbMapInfo();
  auto map = maps.find(dataCenter().mapID());
  if (map == maps.end()) return true;
  auto& items = map->second->fbitem();
  return std::none_of(items.begin(), items.end(),
                      [stage](auto& item) { return item.fbid() == stage && item.star() == 0; });
}

int bigSlotOf(int id, const Row& stage) {
  const auto& data = dataCenter();
  if (id == kBattle_Guide) return kTutorialsBigSlot;
  if (id == kBattle_Tansuo) return config().exploreFBInfo()[data.exploreFubenID()].num("showBig");
  if (id == kBattle_Boss) return config().exploreFBInfo()[data.wordBossBfID()].num("showBig");
  return stage.num("showBig");
}

}  // namespace

FightSetup::FightSetup(int fight)
    : id(fight), guildStage(fight > 0 && dataCenter().ghFBFlag()), mode(&fightMode(fight, guildStage)) {
  if (id == kBattle_Null) return;
  mission = mode->mission;
  if (mission.empty()) mission = fmt::format("{}副本ID:{}", guildStage ? "公会" : "", id);
  if (id == kBattle_PP && dataCenter().ppLevelID()) mission += std::to_string(dataCenter().ppLevelID());

  if (id > 0) stage = (guildStage ? config().GHfbInfo() : config().fbInfo())[id];
  if (stage && !guildStage)
    for (auto monster : stage.rows("monsters")) waves = std::max(waves, monster.num("stage"));
  if (stage && !guildStage && !everWon(id)) talk = config().fbTalkInfo()[id];
  bigSlot = bigSlotOf(id, stage);

  if (auto row = config().sysOpen()[mode->system]; row && !mode->system.empty()) {
    ground = row.text("fightBackgroundMap");
    music = row.text("fightBackgroudMusic");
    mapStage = row.num("mapStage");
  } else {
    auto place = placeOf(id, guildStage);
    if (!place) place = anyPlace();
    ground = place.text("art_resource");
    music = place.text("bgm_name");
    mapStage = place.num("mapStage");
  }
}

int FightSetup::colourOf(const FightCard& card) const {
  if (card.pos < 0)
    for (auto monster : stage.rows("monsters"))
      if (monster.num("monsterID") == card.cardID) return monster.num("monsterColor");
  return card.color ? card.color : config().cardinfo()[card.cardID].num("colorID");
}

// Their shares of what the stage gives, so that the counter ends on the result's number.
int FightSetup::goldOf(int enemy) const {
  const auto& outcome = dataCenter().ghFubenResult();
  const int64_t gold = !guildStage ? stage.num("gainCoin") : outcome ? outcome->coin() : 0;
  const int64_t enemies = stage.rows("monsters").size();
  if (gold <= 0) return 100 + randomSource().between(1, 100);
  return enemy > enemies ? 0 : int(gold * enemy / enemies - gold * (enemy - 1) / enemies);
}
