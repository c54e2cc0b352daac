// Rewards as a row of icons, with what they are called and how many.
//   showRewards(rewardNod, awardViews(row.rows("awards")));
//   showRewards(awardScr, awardViews(message.items()), {.names = true});
// They stand about the middle of the node. Where they don't fit they take several lines or shrink, whichever leaves
// them larger; a scroller scrolls.
#pragma once
#include "icons.h"

struct RewardRow {
  float step = 110;  // from icon to icon
  float scale = 1;
  bool names = false;  // below the icons
  bool tap = true;     // shows what it is
};
// In place of those shown before. Gives one node for each reward, for screens that reveal them one by one.
std::vector<std::shared_ptr<Node>> showRewards(Node& holder, const std::vector<AwardView>& awards,
                                               const RewardRow& row = {});

// The same in small, in a list's row or one below the other: a picture and "x 20", from the node's upper left on. Where
// it is too long for the node it shrinks a little, and takes a second line if there is room; "…" stands for the rest.
//   showRewardLine(awardNod, awardViews(row.rows("awards")));
struct RewardLine {
  float icon = 28;  // how wide the pictures are
  const char* style = "row-small";
  bool names = false;   // of things, before their number
  bool column = false;  // one below the other
};
void showRewardLine(Node& holder, const std::vector<AwardView>& awards, const RewardLine& line = {});

// What a table promises, as this player gets it: at the highest level experience is paid in gold.
std::vector<AwardView> asPaid(const std::vector<AwardView>& promised);

// What a stage may drop, as its page shows it: of the first four entries those that aren't packages (108).
std::vector<AwardView> drops(std::vector<AwardView> awards);
