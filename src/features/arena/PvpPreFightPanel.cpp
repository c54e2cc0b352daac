#include "PvpPreFightPanel.h"

#include "arena.pb.h"
#include "icons.h"
#include "lineup/lineups.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kPlaces = 6;

class Panel final : public BasePanel, public PvpPreFightPanel {
 public:
  using PvpPreFightPanel::key;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("fightMBn", [this] { onFight(); });
    on<PlayerSimpleInfoQueryResultMessage>([this](auto& found) {
      if (awaited_ == found.playersimpleinfo().playeruid()) show({.captain = Captain::of(found.playersimpleinfo()), .inspect = true});
    });
    showOwn(kCardPos_FB_GJ);
  }

  void show(const OpponentLook& look) override {
    look_ = look;
    awaited_.clear();
    const Captain& captain = look.captain;
    ui.get<Label>("nameTTF").setText(captain.name);
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", captain.level));
    ui.get<Label>("zhanliTTF").setText(captain.power);
    const bool note = !look.note.empty();
    ui.get<Label>("gonghuiTTF").setText(note ? look.note : captain.guild);
    ui.get<Node>("gonghuiNod").setVisible(!note && !captain.guild.empty());
    showIcon(outlet("headiconNod"), {captain.head ? roundHead(captain.head, 100) : nullptr});
    if (!look.fight) fightBTF.setText("确定");
    else if (!look.button.empty()) fightBTF.setText(look.button);

    for (int place = 1; place <= kPlaces; ++place) clear("item", place);
    for (auto& hero : captain.heroes) {
      const int slot = hero.card.slot;
      if (slot < 1 || slot > kPlaces) continue;
      const int place = kPlaces + 1 - slot;         // he faces the player: his last one stands at the upper left
      Node& holder = put("item", place, hero.card, hero.health);
      if (look.inspect && captain.uid.find(':') != std::string::npos) onTap(holder, [uid = captain.uid, card = hero.card.id] { inspect(uid, card); });
    }
    showOwn(look.lineup);
  }

  void await(const std::string& player) { awaited_ = player; }

 private:
  void clear(const std::string& side, int place) {
    Node& holder = ui.get<Node>(fmt::format("{}{}Nod", side, place));
    holder.removeAllChildren();
    holder.setTouchEnabled(false);
    ui.get<Label>(fmt::format("{}Name{}TTF", side, place)).setText("");
  }
  Node& put(const std::string& side, int place, const CardView& card, const std::optional<HealthView>& health = {}) {
    Node& holder = ui.get<Node>(fmt::format("{}{}Nod", side, place));
    auto& name = ui.get<Label>(fmt::format("{}Name{}TTF", side, place));
    const bool dead = health && health->hp <= 0;
    name.setText(showIcon(holder, getHeadIconById(card, {.health = health, .grey = dead})));
    if (dead) holder.add<Label>("已死亡", textStyle("icon")).setColor({255, 60, 40});
    return holder;
  }

  void showOwn(int type) {
    const Lineup own = lineupOf(type);
    for (int place = 1; place <= kPlaces; ++place) {
      clear("own", place);
      if (auto& card = own.places[size_t(place - 1)]) put("own", place, CardView::of(*card));
    }
    ui.get<Label>("ownZhanliTTF").setText(own.power);
  }

  static void inspect(const std::string& player, int card) {
    CheckPlayerCardWithEquipRequestMessage request;
    request.set_playeruid(player), request.set_cardid(card);
    client().send(request);
  }

  void onFight() {
    const auto fight = look_.fight;
    if (!fight || look_.closeOnFight) close();
    if (fight) fight();
  }

  OpponentLook look_;
  std::string awaited_;                             // who was asked for last
  Label& fightBTF = outlet("fightBTF");
};

const RegisterScreen<Panel> registered;

}  // namespace

void PvpPreFightPanel::lookUp(const std::string& playerUID) {
  static_cast<Panel&>(gameUI().openOrGet(key)).await(playerUID);
  PlayerSimpleInfoQueryRequestMessage request;
  request.set_playeruid(playerUID);
  client().send(request);
}
