#include "samples.h"

#include "data_center.h"
#include "GenghuanPanel.h"
#include "LineupPanel.h"
#include "keys.h"
#include "lineups.h"
#include "rules.h"
#include "zhenrong.pb.h"

namespace {

const Sample board(kCCB_LineupPanel, [] {
  auto cards = Records<OneCardItem>(dataCenter().cardBagData());
  rangeLineupData(cards);
  for (size_t i = 0; i < cards.size(); ++i) setPlaceIn(*cards[i], kCardPos_FB_GJ, i < 5 ? int(i) + 1 : 0);
  gameUI().add<LineupPanel>().show({.type = kCardPos_FB_GJ, .fight = [] {}});
});
const Sample heroes(kCCB_GenghuanPanel, [] { gameUI().add<GenghuanPanel>().show(kCardPos_FB_GJ); });

}  // namespace
