/*
 * Defines sample screens as constants, each joining a key to a function that puts the screen up
 * with data to look at. Some borrow a live page's data through openWith, the others fill in fixed
 * values or the player's own.
 */
#include "samples.h"

#include "chat/keys.h"
#include "StoneRemovePanel.h"
#include "ZbsjItem.h"
#include "data_center.h"
#include "talk.pb.h"
#include "war/keys.h"

namespace legacy {
namespace {

// The live page of the same room brings what the server tells.
void openWith(Key live, Key old) {
  // The old page must be there before the live one opens, or it would miss the data; afterwards
  // only the live one is removed.
  gameUI().add(old);
  Sample::open(live);
  gameUI().removeNow(live);
}

const Sample friends(kCCB_FriendsPanel, [] { openWith(kCCB_FriendItem, kCCB_FriendsPanel); });
const Sample barracks(kCCB_TroopsItem, [] { openWith(kCCB_FormationItem, kCCB_TroopsItem); });
const Sample blocked(kCCB_BlackListPanel, [] {
  gameUI().add(kCCB_BlackListPanel);
  TalkBlackQueryResultMessage all;
  for (auto* name : {"晕船的船医", "骨头有点痒", "胡子打结了"}) {
    auto& one = *all.add_blackitem();
    one.set_playeruid(name);
    one.set_playername(name);
    one.set_playerlevel(28);
    one.set_headid(10000003);
  }
  Sample::hear(all);
});
const Sample gem(kCCB_StoneRemovePanel, [] { gameUI().openOrGet<StoneRemovePanel>().setData(10160003, "1"); });
const Sample gear(ZbsjItem::key, [] {
  gameUI().openOrGet<ZbsjItem>().setData(dataCenter().beibaoData().front(), ZbsjItem::From::bag);
});

}  // namespace
}  // namespace legacy
