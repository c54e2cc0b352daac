#include "samples.h"

#include "FestivalStakeChildPanel.h"
#include "cups.h"
#include "account.pb.h"
#include "data_center.h"
#include "keys.h"
#include "local_storage.h"

namespace {

// A run as far as the last four: the last prize waits, the others were fetched.
template <class Cup> void showMatches(std::initializer_list<int> rounds) {
  constexpr const char* kNames[] = {"月亮欠我钱", "猫不理包子", "骨头有点痒", "锅炉房老李", "熊掌不外卖"};
  typename Cup::Matches all;
  for (int round : rounds) {
    const int n = all.zhanbaos_size();
    auto& match = *all.add_zhanbaos();
    match.set_round(round);
    match.set_iswin(n != 2);
    match.set_isdrawaward(n < 4);
    match.set_historykey("report");
    match.set_playername(kNames[n]);
    match.set_playerlevel(30 + n);
    match.set_headid(10000010 + 3 * n);
    match.set_zhanli(84100 + 9000 * n);
  }
  Sample::answer(all);
  gameUI().add(Cup::matches);
  typename Cup::State state;
  state.set_isjoin(true);
  Sample::hear(state);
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

// Half of the matches has been fought: the player got past his, and is right about another.
template <class Cup> void showBets(int count, const std::string& sea) {
  gameUI().add(Cup::betting);
  constexpr const char* kNames[] = {"罗兰的表哥", "晕船的船医", "锅炉房老李", "月亮欠我钱",
                                    "骨头有点痒", "熊掌不外卖", "猫不理包子"};
  const auto& me = *dataCenter().roleBaseInfo();
  typename Cup::Stage stage;
  for (int place = 0; place < count; ++place) {
    const bool own = place == 2;
    auto& one = *stage.add_battles();
    one.set_playeruid(sea + (own ? me.playeruid() : std::to_string(place)));
    one.set_playername(own ? me.playername() : kNames[place % 7]);
    one.set_headid(own ? me.headcardid() : 10000010 + 3 * place);
    one.set_playerlevel(31 + place % 5);
    one.set_zhanli(98400 + 7100 * place);
    one.set_iswin(place == 0 || place == 2);
    one.set_isstake(place == 0 || place == 5);
    stage.add_zhenrongs();
  }
  stage.set_remindstakecount(3);
  Sample::hear(stage);
}
const Sample bets{kCCB_FestivalStakePanel, [] { showBets<Festival>(8, ""); }};
const Sample seasBets{kCCB_GFestivalStakePanel, [] { showBets<GFestival>(10, "2:"); }};

const Sample match(kCCB_FestivalStakeChildPanel, [] {
  CupMatch match{.left = 4, .price = 50, .prize = 150};
  for (int side : {0, 1}) {
    auto& [who, crew] = match.sides[size_t(side)];
    who.set_playername(side ? "熊掌不外卖" : "骨头有点痒");
    who.set_playerlevel(34);
    who.set_zhanli(116800);
    who.set_headid(10000010 + side);
    who.set_isstake(side);
    for (int slot = 1; slot <= 6; ++slot) {
      auto& card = *crew.add_cards();
      card.set_cardid(10000010 + 7 * slot + side);
      card.set_cardpos(slot);
      card.set_cardlevel(34);
      card.set_colorid(slot);
      card.set_stage(slot % 3);
    }
  }
  gameUI().openOrGet<FestivalStakeChildPanel>().show(match);
});

}  // namespace
