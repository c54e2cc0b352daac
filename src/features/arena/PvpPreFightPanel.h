// Another captain before a fight, or only looked at: name, level, power, guild, and his line-up beside the player's
// own.
//   gameUI().openOrGet<PvpPreFightPanel>().show({.captain = Opponent::of(opponent), .fight = [=] { challenge(uid); }});
//   PvpPreFightPanel::lookUp(playerUID);   // asks the server who he is, then shows him; the ranking lists do so
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "views.h"

struct Opponent {
  std::string uid, name, guild;
  int level = 0;
  int64_t power = 0;
  int head = 0;  // the card on his portrait
  struct Hero {
    CardView card;
    std::optional<HealthView> health;  // how he came out of earlier fights
  };
  std::vector<Hero> heroes;

  // Any list of cards; their places may be counted from either side.
  template <class Cards> static std::vector<Hero> crew(const Cards& cards) {
    std::vector<Hero> heroes;
    for (auto& card : cards) {
      heroes.push_back({CardView::of(card), {}});
      if constexpr (requires { card.cardpos(); }) heroes.back().card.slot = std::abs(int(card.cardpos()));
      if constexpr (views::Health<std::decay_t<decltype(card)>>) heroes.back().health = HealthView::of(card);
    }
    return heroes;
  }
  static std::vector<Hero> crew(const std::vector<CardView>& cards) {
    std::vector<Hero> heroes;
    for (auto& card : cards) heroes.push_back({card, {}});
    return heroes;
  }
  template <class M> static Opponent of(const M& m) {
    return {.uid = m.playeruid(),
            .name = m.playername(),
            .guild = m.gonghuiname(),
            .level = m.level(),
            .power = m.zhanli(),
            .head = m.headcardid(),
            .heroes = crew(m.items())};
  }
  // For a ranking that lists the players and their line-ups separately.
  template <class Ranked, class Lineups> static Opponent of(const Ranked& one, const Lineups& lineups) {
    Opponent captain{.uid = one.playeruid(),
                     .name = one.playername(),
                     .guild = one.ghname(),
                     .level = one.playerlevel(),
                     .head = one.headid()};
    for (auto& lineup : lineups) {
      if (lineup.playeruid() != captain.uid) continue;
      captain.power = lineup.zhanli();
      captain.heroes = crew(lineup.cards());
      break;
    }
    return captain;
  }
};

struct OpponentLook {
  Opponent captain;
  std::function<void()> fight;  // none: only looked at, and the button closes
  std::string button;           // its text; none: the layout's
  std::string note;             // in place of the guild
  bool inspect = false;         // a tap on a hero of a real player shows him with his gear
  bool closeOnFight = false;
  int lineup = kCardPos_FB_GJ;           // the player's own that stands beside his
  std::vector<HeroState> states;         // how these came out of earlier fights
  std::shared_ptr<Mercenary> mercenary;  // who stands among them, if he has a place
};

struct PvpPreFightPanel {
  static constexpr auto key = kCCB_PvpPreFightPanel;
  virtual void show(const OpponentLook&) = 0;
  static void lookUp(const std::string& playerUID);
  static void lookAt(const Opponent& captain);

 protected:
  ~PvpPreFightPanel() = default;
};
