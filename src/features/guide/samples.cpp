#include "samples.h"

#include "FubenDialogPanel.h"
#include "GuideClr.h"
#include "NewSystemOpen.h"
#include "config.h"

namespace {

const Sample talk{kCCB_FubenDialogPanel, [] { tell({config().fbTalkInfo()[10700008]}); }};
const Sample opened{kCCB_NewSystemOpen, [] { gameUI().add<NewSystemOpen>().setData(1, "竞技场"); }};

const Sample spotlight{kCCB_NewbieGuidePanel, [] {
  gameUI().add(kCCB_MainPanel);
  room<GuideClr>().drawCardOneFlag = 0;
  room<GuideClr>().showGuide();
}};

}  // namespace
