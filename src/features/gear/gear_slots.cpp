#include "gear_slots.h"

#include "client.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"

namespace {

// Tells the server what a hero wears now. The bag shows it at once; if the server refuses, it is asked for again.
template <class Request> void tell(const Request& request) {
  client().ask(request, Client::Turn::model, {}, [] { client().send(EquipBagQueryRequestMessage()); });
}

void change(const EquipItem& piece) {
  dataCenter().beibaoData().apply(BagChange::update, piece, Replace::atEnd);
  dataCenter().equipBagChanged();
}

}  // namespace

Row rowOf(const EquipItem& piece) { return config().equipConfig()[piece.equipid()]; }

bool binds(const Row& gear) { return gear.num("type") == kCrystal || gear.num("colorID") >= kBinding; }

// The type of gear that a place takes. The first places are for as many weapons as the hero can hold; if he holds none,
// armour comes first.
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

void putOn(const std::string& cardUID, const EquipItem& piece, int slot) {
  EquipPutOnRequestMessage request;
  request.set_carduid(cardUID);
  request.set_equipuid(piece.equipuid());
  request.set_topos(slot);
  tell(request);

  EquipItem worn = piece;
  worn.set_pos(slot);
  worn.set_onwhichcard(cardUID);
  if (piece.color() >= kBinding || rowOf(piece).num("type") == kCrystal) worn.set_bindcarduid(cardUID);
  change(worn);
}

void putOff(const EquipItem& piece) {
  EquipPutOffRequestMessage request;
  request.set_carduid(piece.onwhichcard());
  request.set_equipuid(piece.equipuid());
  tell(request);

  EquipItem free = piece;
  free.set_pos(-1);
  free.clear_onwhichcard();
  change(free);
}
