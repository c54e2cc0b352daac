// What both brackets have: one stage at a time, named by how many are still in it, and a dialog for each match.
#pragma once
#include "FestivalStakeChildPanel.h"
#include "battle_handler.h"
#include "config.h"
#include "cups.h"
#include "data_center.h"
#include "festival_fwd.h"

template <class Cup> class BettingPage : public CupPage<Cup> {
 protected:
  using Contestant = netmessage::festival_pb::BattleStruct;

  BettingPage(Layout& layout, int firstStage) : CupPage<Cup>(layout) {
    for (auto* untold : {"leftTTF", "prizeTTF"}) this->ui.template get<Label>(untold).setText("");
    this->template on<typename Cup::Stage>([this](auto& now) {
      now_ = now;
      this->ui.template get<Label>("leftTTF").setText(now_.remindstakecount());
      this->ui.template get<Label>("prizeTTF").setText(prize());
      draw();
    });
    this->template on<typename Cup::BetMade>([this] { query(type_); });
    const int watched = std::exchange(room<TournamentClr>().watched[Cup::betFight], 0);
    type_ = watched ? watched : firstStage;
  }

  void query(int type) {
    type_ = type;
    typename Cup::StageQuery stage;
    stage.set_type(type);
    client().send(stage);
  }
  virtual void draw() = 0;

  // How many matches there are. An answer to an earlier question may hold fewer than the stage that is shown.
  int matches() const { return std::min(now_.battles_size(), type_) / 2; }
  const Contestant& contestant(int place) const { return now_.battles(place); }
  bool drawn(int match) const {
    return !contestant(2 * match).playeruid().empty() && !contestant(2 * match + 1).playeruid().empty();
  }
  bool over(int match) const { return contestant(2 * match).iswin() || contestant(2 * match + 1).iswin(); }

  void openMatch(int match) {
    if (match >= matches()) return;
    CupMatch look{.left = now_.remindstakecount(), .price = price(), .prize = prize()};
    for (int side : {0, 1}) {
      const int place = 2 * match + side;
      look.sides[size_t(side)].who = contestant(place);
      if (place < now_.zhenrongs_size()) look.sides[size_t(side)].crew = now_.zhenrongs(place);
    }
    look.bet = this->whileAlive([type = type_](const std::string& playerUID) {
      typename Cup::Bet bet;
      bet.set_type(type);
      bet.set_playeruid(playerUID);
      client().send(bet);
    });
    const std::string &one = contestant(2 * match).hk(), &other = contestant(2 * match + 1).hk();
    look.replay = this->whileAlive([type = type_, key = other.empty() ? one : other] {
      if (key.empty()) return;
      room<TournamentClr>().watched[Cup::betFight] = type;
      battleHandler().showReport(Cup::betFight, key);
    });
    gameUI().openOrGet<FestivalStakeChildPanel>().show(std::move(look));
  }

  int type_ = 0;

 private:
  void toBetting() override {}
  int price() const { return config().table("festivalConfig").num(Cup::price); }
  int prize() const { return price() * (type_ == 2 ? 10 : type_ == 4 || (type_ == 8 && Cup::seas) ? 5 : 3); }

  typename Cup::Stage now_;
};
