#include "gear_slots.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"

// The first places hold as many weapons as the hero has hands for; he who has none wears armour there.
int slotType(int cardId, int slot) {
  if (slot < 1 || slot > 10) return 0;
  if (slot > 4) return slot;
  const int weapons = config().cardinfo()[cardId].num("equipNum");
  if (slot <= weapons) return kWeapon;
  return weapons == 0 && slot < kAccessory ? slot + 1 : slot;
}

Records<EquipItem> gearOf(std::string_view cardUID) {
  Records<EquipItem> worn;
  for (const auto& piece : dataCenter().beibaoData())
    if (!cardUID.empty() && piece->onwhichcard() == cardUID) worn.push_back(piece);
  return worn;
}

std::shared_ptr<EquipItem> gearIn(std::string_view cardUID, int slot) {
  std::shared_ptr<EquipItem> found;
  for (const auto& piece : gearOf(cardUID))
    if (piece->pos() == slot) found = piece;
  return found;
}

Wear wearOf(const EquipItem& piece) {
  const bool worn = !piece.onwhichcard().empty(), bound = !piece.bindcarduid().empty();
  if (worn) return bound ? Wear::boundAndWorn : Wear::worn;
  return bound ? Wear::bound : Wear::free;
}
