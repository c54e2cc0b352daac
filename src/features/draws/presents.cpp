#include "presents.h"

#include "platform.h"
#include "rewards.h"
#include "thing_ids.h"

std::vector<std::shared_ptr<Node>> showPresents(Node& holder, const std::vector<AwardView>& presents) {
  constexpr float step = 122, largest = 1.7f;
  const float scale = std::clamp(holder.width() / (step * float(presents.size())), 1.f, largest);
  return showRewards(holder, presents, {.step = step * scale, .scale = scale, .names = true});
}

void reportReward(const AwardView& award, const char* reason) {
  if (award.id == coin::diamond)
    platform().report("onReward", {{"amount", std::to_string(award.num)}, {"reason", reason}});
}
