#include "samples.h"

#include "data_center.h"
#include "PeopleInfoPanel.h"
#include "SuipianDialogPanel.h"

namespace {

const Sample hero{kCCB_PeopleInfoPanel, [] {
  gameUI().add<PeopleInfoPanel>().show({.card = dataCenter().cardBagData().front()});
}};
const Sample sources{kCCB_SuipianDialogPanel, [] { gameUI().add<SuipianDialogPanel>().show(10500013, true); }};

}  // namespace
