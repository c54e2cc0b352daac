#include "samples.h"

#include "data_center.h"
#include "equip.pb.h"
#include "gear/PeopleInfoPanel.h"
#include "gear/SuipianDialogPanel.h"
#include "keys.h"
#include "lineup/lineups.h"
#include "lineup_types.h"
#include "zhenrong.pb.h"

namespace {

const Sample hero(kCCB_PeopleInfoPanel, [] {
  const auto card = dataCenter().cardBagData().front();
  constexpr std::pair<int, int> worn[]{{1, 10110091}, {2, 10110062}, {3, 10110043},
                                       {4, 10110034}, {6, 10130004}, {10, 10180005}};
  for (const auto& [slot, id] : worn) {
    const auto piece = dataCenter().beibaoData().find(id);
    piece->set_onwhichcard(card->carduid());
    piece->set_pos(slot);
  }
  gameUI().add<PeopleInfoPanel>().show({.card = card});
});
const Sample lineup(kCCB_ZhenrongItem, [] {
  int place = 0;
  for (auto& card : dataCenter().cardBagData()) setPlaceIn(*card, kCardPos_FB_GJ, place < 5 ? ++place : 0);
  gameUI().add(kCCB_ZhenrongItem);
});
const Sample sources{kCCB_SuipianDialogPanel, [] { gameUI().add<SuipianDialogPanel>().show(10500013, true); }};

}  // namespace
