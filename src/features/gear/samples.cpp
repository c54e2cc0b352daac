#include "samples.h"

#include "ChibangEffectPanel.h"
#include "SelectequipPanel.h"
#include "SparComposePanel.h"
#include "StoneComposeSelect.h"
#include "data_center.h"
#include "equip.pb.h"
#include "food.h"
#include "grow_dialogs.h"
#include "growth.h"
#include "keys.h"

namespace {

constexpr int kSword = 10110091, kWings = 10150001, kPet = 10180003, kDress = 10170001;

// A piece of the captain's, or one like it.
std::shared_ptr<EquipItem> piece(int id, int level = 5) {
  auto found = std::make_shared<EquipItem>();
  if (auto own = dataCenter().beibaoData().find(id)) *found = *own;
  found->set_equipid(id);
  found->set_level(level);
  if (!found->color()) found->set_color(2);
  return found;
}
// Gear as it was found, and a second dress: food.
void layTable() {
  auto& bag = dataCenter().beibaoData();
  for (auto& piece : bag) piece->set_level(1);
  bag.push_back(std::make_shared<EquipItem>(*bag.find(kDress)));
  bag.back()->set_equipuid("e:second");
}
void feed(int id) {
  layTable();
  strengthen(piece(id));
  gameUI().get(id == kDress ? kCCB_EquipFashionQh : kCCB_BeishiQhPanel)->ui.get<Button>("autoMBn").tap();
}

const Sample forge{kCCB_ZbsjPanel, [] { strengthen(piece(kSword, 28)); }};
const Sample feeding{kCCB_BeishiQhPanel, [] { feed(kWings); }};
const Sample dress{kCCB_EquipFashionQh, [] { feed(kDress); }};
const Sample wings{kCCB_BeishiColorUpPanel, [] { advance(piece(kWings, 12)); }};
const Sample pet{kCCB_PetColorUpPanel, [] { advance(piece(kPet)); }};
const Sample sewing{kCCB_BeishiComposePanel, [] { gameUI().add<BeishiComposePanel>().show(10000001, "c:10000001"); }};
const Sample burst{kCCB_ChibangEffectPanel, [] { gameUI().add<ChibangEffectPanel>().show(0, ""); }};
const Sample food(kCCB_BeishiQhSelectPanel, [] {
  layTable();
  const auto wings = piece(kWings);
  gameUI().add<BeishiQhSelectPanel>().show(wings, suggestFood(*wings), [](auto&) {});
});
const Sample gems{kCCB_StoneComposeSelect, [] { gameUI().add<StoneComposeSelect>().forComposing([](auto&) {}); }};
const Sample wheel(kCCB_StoneItem, [] {
  gameUI().add(kCCB_StoneItem).ui.get<Button>("food1MBn").tap();
  dynamic_cast<Button&>(*gameUI().get(kCCB_StoneComposeSelect)->node().find("actMBn")).tap();
});
const Sample crystal{kCCB_SparComposePanel, [] { gameUI().add<SparComposePanel>().show(10110061); }};

}  // namespace
