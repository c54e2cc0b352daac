// Rewards as a row of icons, with what they are called and how many.
//   showRewards(rewardNod, awardViews(row.rows("awards")));
//   showRewards(awardScr, awardViews(message.items()), {.names = true});
// They stand about the middle of the node; in a scroller that they don't fit into, from its left end on.
#pragma once
#include "icons.h"

struct RewardRow {
  float step = 110;                // from icon to icon
  float scale = 1;
  bool names = false;              // below the icons
  bool tap = true;                 // shows what it is
};
// In place of those shown before. Gives one node for each reward, for screens that reveal them one by one.
std::vector<std::shared_ptr<Node>> showRewards(Node& holder, const std::vector<AwardView>& awards,
                                               const RewardRow& row = {});

// What a stage may drop, as its page shows it: of the first four entries those that aren't packages (108).
std::vector<AwardView> drops(std::vector<AwardView> awards);
