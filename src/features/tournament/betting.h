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
      type_ = asked_;
      this->ui.template get<Label>("leftTTF").setText(now_.remindstakecount());
      this->ui.template get<Label>("prizeTTF").setText(prize());
      draw();
    });
    this->template on<typename Cup::BetMade>([this] { betMade(); });
    const int watched = std::exchange(room<TournamentClr>().watched[Cup::betFight], 0);
    type_ = asked_ = watched ? watched : firstStage;
  }

  void query(int type) {
    asked_ = type;
    typename Cup::StageQuery stage;
    stage.set_type(type);
    client().send(stage);
    client().whenAnswered(this->whileAlive([this] { asked_ = type_; }));  // also when the server has refused it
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
    const auto rivals = [this, match] {
      return std::pair(contestant(2 * match).playeruid(), contestant(2 * match + 1).playeruid());
    };
    gameUI().follow<FestivalStakeChildPanel>(*this, [this, match, rivals, those = rivals()](auto& dialog) {
      if (match >= matches() || rivals() != those) return false;  // the next tournament has begun
      dialog.show(lookOf(match));
      return true;
    });
  }

  int type_ = 0, asked_ = 0;  // the stage that is shown; the one that the next answer will show

 private:
  void toBetting() override {}
  CupMatch lookOf(int match) {
    CupMatch look{.left = now_.remindstakecount(), .price = price(), .prize = prize()};
    for (int side : {0, 1}) {
      const int place = 2 * match + side;
      look.sides[size_t(side)].who = contestant(place);
      if (place < now_.zhenrongs_size()) look.sides[size_t(side)].crew = now_.zhenrongs(place);
    }
    look.bet = this->whileAlive([this](const std::string& playerUID) {
      chosen_ = playerUID;
      typename Cup::Bet bet;
      bet.set_type(type_);
      bet.set_playeruid(playerUID);
      client().send(bet);
    });
    const int first = Cup::seas ? 0 : 1;  // whose record it is, if both have one
    const std::string &one = contestant(2 * match + first).hk(), &other = contestant(2 * match + 1 - first).hk();
    look.replay = this->whileAlive([type = type_, key = one.empty() ? other : one] {
      if (key.empty()) return;
      room<TournamentClr>().watched[Cup::betFight] = type;
      battleHandler().showReport(Cup::betFight, key);
    });
    return look;
  }
  void betMade() {
    for (auto& one : *now_.mutable_battles())
      if (one.playeruid() == chosen_) one.set_isstake(true);
    now_.set_remindstakecount(now_.remindstakecount() - 1);
    query(type_);
  }
  int price() const { return config().table("festivalConfig").num(Cup::price); }
  int prize() const { return price() * (type_ == 2 ? 10 : type_ == 4 || (type_ == 8 && Cup::seas) ? 5 : 3); }

  typename Cup::Stage now_;
  std::string chosen_;  // whom the last bet was on
};
