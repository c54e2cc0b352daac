#include "PvpPreFightPanel.h"

#include "arena.pb.h"
#include "icons.h"
#include "lineup/lineups.h"
#include "places.h"
#include "zhenrong.pb.h"

namespace {

class PvpPreFightPanelScreen final : public BasePanel, public PvpPreFightPanel {
 public:
  using PvpPreFightPanel::key;
  bool keepsUp() const override { return false; }  // the enemy may have been fought
  explicit PvpPreFightPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("fightMBn", [this] { onFight(); });
    showOwn(look_);
  }

  void show(const OpponentLook& look) override {
    look_ = look;
    const Opponent& captain = look.captain;
    ui.get<Label>("nameTTF").setText(captain.name);
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", captain.level));
    ui.get<Label>("zhanliTTF").setText(captain.power);
    const bool note = !look.note.empty();
    ui.get<Label>("noteTTF").setText(look.note);
    ui.get<Label>("gonghuiTTF").setText(note ? "" : captain.guild);
    ui.get<Node>("gonghuiNod").setVisible(!note && !captain.guild.empty());
    showHead(outlet("headiconNod"), captain.head, 100);
    if (!look.fight) fightBTF.setText("确定");
    else if (!look.button.empty()) fightBTF.setText(look.button);

    showPlaces(*this, "item", captain.heroes, {.facing = true});
    if (look.inspect && captain.uid.find(':') != std::string::npos)
      for (auto& hero : captain.heroes)
        if (const int slot = hero.card.slot)
          onTap(placeOf(*this, "item", slot, true), [uid = captain.uid, card = hero.card.id] { inspect(uid, card); });
    showOwn(look);
  }

  void lookUp(const PlayerSimpleInfoQueryRequestMessage& who) {
    fightBTF.setText("确定");
    ask(who, [this](const PlayerSimpleInfoQueryResultMessage& found) {
      show({.captain = Opponent::of(found.playersimpleinfo()), .inspect = true});
    });
  }

 private:
  void showOwn(const OpponentLook& look) {
    const Lineup own = lineupToBegin(look.lineup);
    std::vector<Opponent::Hero> heroes;
    int64_t power = 0;  // of those who can still fight
    const int lent = look.mercenary ? look.mercenary->place : 0;
    if (lent) {
      heroes.push_back({look.mercenary->card, look.mercenary->health});
      heroes.back().card.slot = lent;
    }
    for (int slot = 1; auto& card : own.places) {
      if (card && slot != lent) {
        heroes.push_back({CardView::of(*card), healthOf(*card, look.states)});
        heroes.back().card.slot = slot;
        if (const auto& health = heroes.back().health; !health || health->hp > 0) power += card->zhandouli();
      }
      ++slot;
    }
    showPlaces(*this, "own", heroes);
    ui.get<Label>("ownZhanliTTF").setText(power);
  }

  static void inspect(const std::string& player, int card) {
    CheckPlayerCardWithEquipRequestMessage request;
    request.set_playeruid(player);
    request.set_cardid(card);
    client().send(request);
  }

  void onFight() {
    const auto fight = look_.fight;
    if (!fight || look_.closeOnFight) close();
    if (fight) fight();
  }

  OpponentLook look_;
  Label& fightBTF = outlet("fightBTF");
};

const RegisterScreen<PvpPreFightPanelScreen> registered;

}  // namespace

void PvpPreFightPanel::lookUp(const std::string& playerUID) {
  PlayerSimpleInfoQueryRequestMessage who;
  who.set_playeruid(playerUID);
  static_cast<PvpPreFightPanelScreen&>(gameUI().openOrGet(key)).lookUp(who);
}

void PvpPreFightPanel::lookAt(const Opponent& captain) {
  gameUI().openOrGet<PvpPreFightPanel>().show({.captain = captain});
}
