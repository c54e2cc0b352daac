#include "samples.h"

#include "popups.h"
#include "data_center.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "gear/EquipInfoPanel.h"
#include "gear/SelectequipPanel.h"
#include "gear/keys.h"
#include "keys.h"
#include "thing_ids.h"
#include "zhenrong.pb.h"

namespace {

const Sample thing{kCCB_PropPanel, [] { gameUI().openOrGet<PropPanel>().show(10300006); }};
const Sample filter{kCCB_FilterPanel, [] { gameUI().openOrGet<FilterPanel>().show(2, [](int) {}); }};
const Sample purses{kCCB_SalePursesPanel, offerPurses};
void goToWell() { gameUI().add(kCCB_PrayItem).ui.get<Button>("tab2MBn").tap(); }
const Sample well{kCCB_PrayItem, goToWell};
const Sample wish(kCCB_PrayConfirmPanel, [] {
  goToWell();
  dynamic_cast<Button&>(*gameUI().get(kCCB_PrayItem)->node().find("actMBn")).tap();
  gameUI().get(kCCB_PrayItem)->node().setVisible(false);
});
const Sample echo(kCCB_PrayAwardPanel, [] {
  goToWell();
  PrayExchangeRequestMessage request;
  request.set_type(2);
  request.add_consumeuid("e:10110091");
  client().send(request);
  gameUI().get(kCCB_PrayItem)->node().setVisible(false);
});
const Sample choice{kCCB_ChoiceBoxPanel, [] { gameUI().openOrGet<ChoiceBoxPanel>().show(10300201); }};
const Sample boxes(kCCB_UseAllGoldBoxAndTreasurePanel, [] {
  std::vector<AwardView> items;
  for (int id : {10110121, 10500009, 10110093, 10300006, 10300016, 10110081, 10300101, 10300003, 10300005, 10110044})
    items.push_back({.id = id, .num = kindOf(id) == thing::gear ? 1 : 12});
  gameUI().openOrGet<UseAllGoldBoxAndTreasurePanel>().show(items);
});

// A hero in a whole suit, with four gems of one quality.
const Sample detail(kCCB_EquipInfoPanel, [] {
  const auto hero = dataCenter().cardBagData()[9];
  Records<EquipItem> worn;
  for (int i = 1; i <= 4; ++i) {
    worn.push_back(barePiece(10110120 + i, 32));
    worn.back()->set_onwhichcard(hero->carduid());
    worn.back()->set_bindcarduid(hero->carduid());
    worn.back()->set_stoneid(10160005);
  }
  gameUI().openOrGet<EquipInfoPanel>().show({.piece = worn[0], .hero = hero, .slot = 1, .othersGear = worn});
});
const Sample picker(kCCB_SelectequipPanel, [] {
  gameUI().openOrGet<SelectequipPanel>().show({.hero = dataCenter().cardBagData()[9], .type = 1, .slot = 1});
});

}  // namespace
