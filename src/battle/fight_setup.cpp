#include "fight_setup.h"

#include "config.h"
#include "data_center.h"
#include "fb.pb.h"

namespace {

Row findPlace(const Row& maps, int stage) {
  for (auto map : maps)
    for (auto place : map.rows("mapItems"))
      if (place.num("fbID") == stage) return place;
  return {};
}

// Fights without a ground of their own take the first one in the table.
Row anyPlace() {
  for (auto map : config().fbMapInfo())
    for (auto place : map.rows("mapItems")) return place;
  return {};
}

bool everWon(int stage) {
  auto& maps = dataCenter().fbMapInfo();
  auto map = maps.find(dataCenter().mapID);
  if (map == maps.end()) return true;
  auto& items = map->second->fbitem();
  return std::none_of(items.begin(), items.end(),
                      [stage](auto& item) { return item.fbid() == stage && item.star() == 0; });
}

}  // namespace

FightSetup::FightSetup(const FightArgs& fight)
    : mode(fightMode(fight.mode)), mission(fmt::format(fmt::runtime(mode.mission), fight.stage)) {
  Row place = fight.place;
  if (mode.id == kBattle_Stage) {
    stage = config().fbInfo()[fight.stage];
    place = findPlace(config().fbMapInfo(), fight.stage);
    for (auto monster : stage.rows("monsters")) waves = std::max(waves, monster.num("stage"));
    if (stage && !everWon(fight.stage)) talk = config().fbTalkInfo()[fight.stage];
  } else if (mode.id == kBattle_GHFb) {
    stage = config().GHfbInfo()[fight.stage];
    place = findPlace(config().GHFbMapInfo(), fight.stage);
  }
  bigSlot = fight.bigSlot ? fight.bigSlot : stage.num("showBig");

  if (auto own = mode.system.empty() ? Row{} : config().sysOpen()[mode.system]) {
    ground = own.text("fightBackgroundMap");
    music = own.text("fightBackgroudMusic");
    mapStage = own.num("mapStage");
    return;
  }
  if (!place) place = anyPlace();
  ground = place.text("art_resource");
  music = place.text("bgm_name");
  mapStage = place.num("mapStage");
}

int FightSetup::colourOf(const FightCard& card) const {
  if (card.pos < 0)
    for (auto monster : stage.rows("monsters"))
      if (monster.num("monsterID") == card.cardID) return monster.num("monsterColor");
  return card.color ? card.color : config().cardinfo()[card.cardID].num("colorID");
}
