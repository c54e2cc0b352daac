#include "samples.h"

#include "FestivalStakeChildPanel.h"
#include "cups.h"
#include "frame.h"
#include "local_storage.h"

namespace {

template <class M> void hear(const M& message) { client().receive(encodeFrame(messageId<M>(), 0, message.SerializeAsString())); }

// A run as far as the last four: the last prize waits, the others were fetched.
template <class Cup> void showMatches(std::initializer_list<int> rounds) {
  gameUI().add(Cup::matches);
  constexpr const char* kNames[] = {"月亮欠我钱", "猫不理包子", "骨头有点痒", "锅炉房老李", "熊掌不外卖"};
  typename Cup::Matches all;
  for (int round : rounds) {
    const int n = all.zhanbaos_size();
    auto& match = *all.add_zhanbaos();
    match.set_round(round), match.set_iswin(n != 2), match.set_isdrawaward(n < 4), match.set_historykey("report");
    match.set_playername(kNames[n]), match.set_playerlevel(30 + n), match.set_headid(10000010 + 3 * n), match.set_zhanli(84100 + 9000 * n);
  }
  hear(all);
  typename Cup::State state;
  state.set_isjoin(true);
  hear(state);
}
const Sample matches{kCCB_FESaiChangPanel, [] { showMatches<Festival>({1, 2, 3, 4, 5}); }};
const Sample seas{kCCB_GFESaiChangPanel, [] { showMatches<GFestival>({32, 16, 8, 4, 2}); }};

// Without the rules, which open by themselves on a first visit.
template <class Cup> void showHub() {
  localStorage().setStringForKey(rulesSeen(Cup::rules), "true");
  gameUI().add(Cup::hub);
}
const Sample hub{kCCB_FestivalPanel, showHub<Festival>};
const Sample seasHub{kCCB_GFestivalPanel, showHub<GFestival>};

const Sample match{kCCB_FestivalStakeChildPanel, [] {
  CupMatch match{.left = 4, .price = 50, .prize = 150};
  for (int side : {0, 1}) {
    auto& [who, crew] = match.sides[size_t(side)];
    who.set_playername(side ? "熊掌不外卖" : "骨头有点痒"), who.set_playerlevel(34), who.set_zhanli(116800), who.set_headid(10000010 + side), who.set_isstake(side);
    for (int slot = 1; slot <= 6; ++slot) {
      auto& card = *crew.add_cards();
      card.set_cardid(10000010 + 7 * slot + side), card.set_cardpos(slot), card.set_cardlevel(34), card.set_colorid(slot), card.set_stage(slot % 3);
    }
  }
  gameUI().openOrGet<FestivalStakeChildPanel>().show(match);
}};

}  // namespace
