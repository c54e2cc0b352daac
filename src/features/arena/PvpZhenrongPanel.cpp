#include "PvpZhenrongPanel.h"

#include "ArenaClr.h"
#include "arena.pb.h"
#include "config.h"
#include "icons.h"
#include "keys.h"
#include "places.h"

namespace {

class Panel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PvpZhenrongPanel;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<PlayerSimpleInfoQueryResultMessage>([this](auto& found) {
      if (found.playersimpleinfo().playeruid() == awaited) show(found.playersimpleinfo());
    });
  }
  std::string awaited;  // who was asked for last

 private:
  void show(const PlayerSimpleInfo& who) {
    ui.get<Label>("nameTTF").setText(who.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", who.level()));
    ui.get<Label>("rankTTF").setText(fmt::format("第{}名", who.rank()));
    ui.get<Label>("zhanliTTF").setText(who.zhanli());
    ui.get<Label>("gainTTF").setText(who.totalgain());
    const Row title = config().arenaChenghao()[who.chenghaoid()];
    ui.get<Node>("titleNod").setVisible(bool(title));
    ui.get<Label>("titleTTF").setText(title.text("chenghaoName"));
    showIcon(outlet("headNod"), {who.headcardid() ? roundHead(who.headcardid(), 100) : nullptr});
    showArenaBadge(outlet("junxianSpr"), who.rank());
    showPlaces(*this, "item", Captain::crew(who.items()));
  }
};

const RegisterScreen<Panel> registered;

}  // namespace

void PvpZhenrongPanel::lookUp(const std::string& playerUID) {
  static_cast<Panel&>(gameUI().openOrGet(Panel::key)).awaited = playerUID;
  PlayerSimpleInfoQueryRequestMessage request;
  request.set_playeruid(playerUID);
  client().send(request);
}
