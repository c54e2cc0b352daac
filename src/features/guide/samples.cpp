/*
 * Registers samples that open the talk, the banner of a new system and the spotlight with fixed
 * content.
 */
#include "samples.h"

#include "FubenDialogPanel.h"
#include "player/NewSystemOpen.h"
#include "NewbieGuidePanel.h"
#include "config.h"
#include "fight_keys.h"
#include "keys.h"
#include "ui_keys.h"

namespace {

const Sample talk{kCCB_FubenDialogPanel, [] { tell({config().fbTalkInfo()[10700008]}); }};
const Sample opened{kCCB_NewSystemOpen, [] { gameUI().add<NewSystemOpen>().setData(config().sysOpen()[1]); }};

const Sample spotlight(kCCB_NewbieGuidePanel, [] {
  // The main panel has to be there first: the spotlight looks for its button on it, without a
  // check for null.
  gameUI().add(kCCB_MainPanel);
  gameUI()
      .add<NewbieGuidePanel>(kUIDepth_low)
      .show({.name = "",
             .control = [] { return gameUI().get(kCCB_MainPanel)->find("drawCardMBn"); },
             .diameter = 109,
             .talk = 30000001});
});

}  // namespace
