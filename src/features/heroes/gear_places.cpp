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
constexpr int kAlwaysOpen = 4;                                      // the first places
constexpr int kMount = 9;                                           // there are no mounts yet
constexpr int kCaptains = 100002;                                   // how their heroes' numbers begin
Row systemOf(int place) { return config().sysOpen()[28 + place]; }  // of the fifth place and those after it
bool isOpen(int place) { return place <= kAlwaysOpen || dataCenter().level() >= systemOf(place).num("minLevel"); }
}  // namespace

void showGearPlace(Layout& ui, int at, int place, const OneCardItem& hero, const std::shared_ptr<EquipItem>& worn) {
  const auto outlet = [at](std::string_view before, std::string_view after) {
    return fmt::format("{}{}{}", before, at, after);
  };
  Node& icon = ui.get<Node>(outlet("itemIcon", "Nod"));
  icon.removeAllChildren();
  Label& name = ui.get<Label>(outlet("itemName", "TTF"));
  name.setText("");
  Sprite& sign = ui.get<Sprite>(outlet("itemPeo", "Spr"));
  sign.setVisible(!worn);
  if (const int type = slotType(hero.cardid(), slotOfPlace(place))) sign.setFrame(fmt::format("ZBC_{}.png", type));
  if (worn) {
    const Row row = rowOf(*worn);
    name.setText(showIcon(icon, getEquipIconByData(EquipView::of(*worn))));
    showQuality(name, row.num("type") == kWings ? worn->color() : row.num("colorID"));
  }
  const bool closed = isClosed(place, hero);
  ui.get<Node>(outlet("lock", "Nod")).setVisible(!worn && (closed || !isOpen(place)));
  ui.get<Node>(outlet("lock", "Spr")).setVisible(!closed);
  ui.get<Label>(outlet("lock", "BTF"))
      .setText(closed ? "暂未开启" : fmt::format("{}级开放", systemOf(place).num("minLevel")));
}

bool isClosed(int place, const OneCardItem& hero) {
  return place == kMount || (place == kFashionSlot && hero.cardid() / 100 == kCaptains);
}

bool isPlaceOpen(int place) {
  if (place == kMount) {
    createAutoCloseAlert("坐骑暂未开启!");
    return false;
  }
  if (isOpen(place)) return true;
  const Row system = systemOf(place);
  createAutoCloseAlert(fmt::format("{}系统{}级开启", system.text("name"), system.num("minLevel")));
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
