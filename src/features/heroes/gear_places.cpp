#include "gear_places.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear/EquipInfoPanel.h"
#include "gear/gear_slots.h"
#include "gear/SelectequipPanel.h"
#include "icons.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace {
constexpr int kAlwaysOpen = 4;                  // the first places
constexpr int kMount = 9;                       // there are no mounts yet
int systemOf(int place) { return 28 + place; }  // of the fifth place and those after it
}  // namespace

GearPlace heroPlace(int place) {
  const int level = place <= kAlwaysOpen ? 0 : minLevelOf(systemOf(place));
  return {.slot = place == 5    ? 10
                  : place == 10 ? 5
                                : place,
          .opensAt = dataCenter().level() < level ? level : 0,
          .closed = place == kMount || level == kNoLevel};
}

GearPlace captainPlace(int place) { return {.slot = place, .closed = place == kMount || place == kFashionSlot}; }

void showGearPlace(Layout& ui, int at, const GearPlace& place, const OneCardItem& hero,
                   const std::shared_ptr<EquipItem>& worn) {
  const auto outlet = [at](std::string_view before, std::string_view after) {
    return fmt::format("{}{}{}", before, at, after);
  };
  Node& icon = ui.get<Node>(outlet("itemIcon", "Nod"));
  icon.removeAllChildren();
  Label& name = ui.get<Label>(outlet("itemName", "TTF"));
  name.setText("");
  Sprite& sign = ui.get<Sprite>(outlet("itemPeo", "Spr"));
  sign.setVisible(!worn);
  if (const int type = slotType(hero.cardid(), place.slot)) sign.setFrame(fmt::format("ZBC_{}.png", type));
  if (worn) {
    const Row row = rowOf(*worn);
    name.setText(showIcon(icon, getEquipIconByData(EquipView::of(*worn))));
    showQuality(name, row.num("type") == kWings ? worn->color() : row.num("colorID"));
  }
  ui.get<Node>(outlet("lock", "Nod")).setVisible(!worn && (place.closed || place.opensAt));
  ui.get<Node>(outlet("lock", "Spr")).setVisible(!place.closed);
  ui.get<Label>(outlet("lock", "BTF")).setText(place.closed ? "暂未开启" : fmt::format("{}级开放", place.opensAt));
}

bool isPlaceOpen(int place) {
  if (place == kMount) {
    createAutoCloseAlert("坐骑暂未开启!");
    return false;
  }
  const GearPlace now = heroPlace(place);
  if (!now.opensAt) return true;
  const auto name = config().sysOpen()[systemOf(place)].text("name");
  createAutoCloseAlert(now.closed ? "功能暂未开启,敬请期待!" : fmt::format("{}系统{}级开启", name, now.opensAt));
  return false;
}

void openGear(const std::shared_ptr<OneCardItem>& hero, int slot) {
  const int type = slotType(hero->cardid(), slot);
  if (auto piece = gearIn(hero->carduid(), slot)) {
    gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .hero = hero, .slot = slot});
  } else if (slot == kWingsSlot) {
    gameUI().openOrGet<BeishiComposePanel>().show(hero->cardid(), hero->carduid());
  } else {
    gameUI().openOrGet<SelectequipPanel>().show({.hero = hero, .type = type, .slot = slot});
  }
}
