#include "PvpZhenrongPanel.h"

#include "ArenaClr.h"
#include "arena.pb.h"
#include "config.h"
#include "icons.h"
#include "keys.h"
#include "places.h"
#include "things.h"

namespace {

class PvpZhenrongPanelScreen final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PvpZhenrongPanel;
  explicit PvpZhenrongPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(const PlayerSimpleInfo& who) {
    const auto* arena = gameUI().get<ArenaPage>();
    button("fightMBn", [this, uid = who.playeruid()] {
      close();
      if (auto* page = gameUI().get<ArenaPage>()) page->fight(uid);
    }).setVisible(arena && arena->offers(who.playeruid()));
    ui.get<Label>("nameTTF").setText(who.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", who.level()));
    ui.get<Label>("rankTTF").setText(fmt::format("第{}名", who.rank()));
    ui.get<Label>("zhanliTTF").setText(who.zhanli());
    ui.get<Label>("coinTTF").setText("累计" + thingOf(coin::arena).name());
    ui.get<Label>("gainTTF").setText(who.totalgain());
    const Row title = config().table("arenaChenghao")[who.chenghaoid()];
    ui.get<Node>("titleNod").setVisible(bool(title));
    ui.get<Label>("titleTTF").setText(title.text("chenghaoName"));
    showHead(outlet("headNod"), who.headcardid(), 100);
    showArenaBadge(outlet("junxianSpr"), who.rank());
    showPlaces(*this, "item", Opponent::crew(who.items()));
  }
};

const RegisterScreen<PvpZhenrongPanelScreen> registered;

}  // namespace

void PvpZhenrongPanel::lookUp(const std::string& playerUID) {
  auto& panel = static_cast<PvpZhenrongPanelScreen&>(gameUI().openOrGet(kCCB_PvpZhenrongPanel));
  PlayerSimpleInfoQueryRequestMessage who;
  who.set_playeruid(playerUID);
  panel.ask(who, [&panel](const PlayerSimpleInfoQueryResultMessage& found) { panel.show(found.playersimpleinfo()); });
}
