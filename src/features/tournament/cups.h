// The two tournaments: the festival, for whoever signs up, and the one of all seas, for the invited. They have the same
// screens; what differs stands here, and each screen is a template over it.
#pragma once
#include "clr.h"
#include "festival.pb.h"
#include "fight_mode.h"
#include "help_panels.h"
#include "keys.h"
#include "lineup_types.h"
#include "page.h"

struct Festival {
  static constexpr Key hub = kCCB_FestivalPanel, matches = kCCB_FESaiChangPanel, betting = kCCB_FestivalStakePanel,
                       ranking = kCCB_FERankingListPanel;
  static constexpr bool seas = false;
  static constexpr int lineup = kCardPos_Festival, fight = kBattle_Festival, betFight = kBattle_Festival_Stake;
  static constexpr auto rules = "festival", price = "stakeDiamond";
  using Query = FestivalQueryRequestMessage;
  using State = FestivalQueryResultMessage;
  using MatchesQuery = FZhanbaoQueryRequestMessage;
  using Matches = FZhanbaoQueryResultMessage;
  using Claim = FZhanbaoDrawRequestMessage;
  using Claimed = FZhanbaoDrawResultMessage;
  using StageQuery = StakeQueryRequestMessage;
  using Stage = StakeQueryResultMessage;
  using Bet = StakeRequestMessage;
  using BetMade = StakeResultMessage;
};

struct GFestival {
  static constexpr Key hub = kCCB_GFestivalPanel, matches = kCCB_GFESaiChangPanel, betting = kCCB_GFestivalStakePanel,
                       ranking = kCCB_GFERankingListPanel;
  static constexpr bool seas = true;
  static constexpr int lineup = kCardPos_GFestival, fight = kBattle_GFestival, betFight = kBattle_GFestival_Stake;
  static constexpr auto rules = "gfestival", price = "gstakeDiamond";
  using Query = GFestivalQueryRequestMessage;
  using State = GFestivalQueryResultMessage;
  using MatchesQuery = GFZhanbaoQueryRequestMessage;
  using Matches = GFZhanbaoQueryResultMessage;
  using Claim = GFZhanbaoDrawRequestMessage;
  using Claimed = GFZhanbaoDrawResultMessage;
  using StageQuery = GStakeQueryRequestMessage;
  using Stage = GStakeQueryResultMessage;
  using Bet = GStakeRequestMessage;
  using BetMade = GStakeResultMessage;
};

// What a hub does for the other pages, and for the end of a fight.
struct CupHub {
  virtual void onSaiChang() = 0;
  virtual void onJingCai() = 0;

 protected:
  ~CupHub() = default;
};
// The player's matches, and whether he takes part; unknown before the server has said so.
struct CupMatches {
  virtual void updateApplyingState(std::optional<bool> joined) = 0;

 protected:
  ~CupMatches() = default;
};

class TournamentClr : public Clr {
 public:
  TournamentClr();
  std::map<int, int> watched;  // by the mode of their replays: the stage of bets to come back to
};

std::string seaOf(const std::string& playerUID);  // the name of the server before its colon
std::string rulesSeen(const char* rules);         // what the device remembers of this player on this server

// The page's row of buttons: what they do on every page of a tournament.
template <class Cup> class CupPage : public BaseItem {
 protected:
  explicit CupPage(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    button("saichangMBn", [this] { toMatches(); });
    button("jingcaiMBn", [this] { toBetting(); });
    button("paihangMBn", [] { gameUI().openOrGet(Cup::ranking); });
    button("helpMBn", [] { showRules(Cup::rules); });
    button("otherMBn", changeTournament).setCaption(Cup::seas ? "比武大会" : "异次元");
  }
  virtual void toMatches() {
    const auto hub = dynamic_cast<CupHub*>(gameUI().get(Cup::hub));
    close();
    if (hub) hub->onSaiChang();
  }
  virtual void toBetting() {
    close();
    gameUI().openOrGet(Cup::betting);
  }
  // Opens the line-up of a player who takes part. Others can sign up for the festival; the tournament of the seas
  // invites its players.
  void apply(std::optional<bool> joined);

 private:
  static void changeTournament();
};
extern template class CupPage<Festival>;
extern template class CupPage<GFestival>;
