#include "presents.h"

#include "platform.h"

namespace {
constexpr int kDiamonds = 10410001;
}

void reportReward(const AwardView& award, const char* reason) {
  if (award.id == kDiamonds) platform().report("onReward", {{"amount", std::to_string(award.num)}, {"reason", reason}});
}
