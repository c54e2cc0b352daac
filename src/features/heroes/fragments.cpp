#include "fragments.h"

#include "account.pb.h"
#include "config.h"
#include "data_center.h"
#include "thing_ids.h"
#include "zhenrong.pb.h"

int heroOfFragment(int fragmentId) { return counterpart(fragmentId, thing::hero); }

bool ownsHero(int cardId) {
  const auto& bag = dataCenter().cardBagData();
  return bag.find(cardId) || std::ranges::any_of(config().equipShizhuangCheckConfig(cardId),
                                                 [&](int form) { return bag.find(form) != nullptr; });
}

int composeNeed(int cardId) {
  return config().cardComposeFenjie()[config().cardinfo()[cardId].num("colorID")].num("composeNum");
}

HeroFragments fragmentsOf(const OneCardItem& card) {
  HeroFragments all{.id = config().cardinfo()[card.cardid()].num("suipianID")};
  const auto& role = dataCenter().roleBaseInfo();
  const bool captain = role && card.cardid() == role->captainawakenid();
  const int captains = captain ? config().captainConfig().num("suipianID") : all.id;
  const auto& fragments = dataCenter().cardDebrisData();
  const auto held = std::ranges::find_if(
      fragments, [&](auto& one) { return one->cardsuipianid() == all.id || one->cardsuipianid() == captains; });
  if (held != fragments.end()) all = {(*held)->cardsuipianid(), (*held)->number()};
  else if (captain) all.id = captains;
  if (card.colorid() == kStagesFrom && card.stage() < kHighestStage)
    all.need = config().cardStageUpConfig()[card.stage()].num("needCardSuipianNum");
  return all;
}
