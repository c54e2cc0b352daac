#include "samples.h"

#include "data_center.h"
#include "equip.pb.h"
#include "gear/PeopleInfoPanel.h"
#include "gear/SuipianDialogPanel.h"
#include "keys.h"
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
const Sample soldiers{kCCB_SoliderShowPanel,
                      [] { gameUI().add(kCCB_SoliderShowPanel).ui.get<Button>("race3MBn").tap(); }};
const Sample sources{kCCB_SuipianDialogPanel, [] { gameUI().add<SuipianDialogPanel>().show(10500013, true); }};

}  // namespace
