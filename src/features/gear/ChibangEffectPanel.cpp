#include "ChibangEffectPanel.h"

#include "action.h"
#include "build.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "equip_types.h"
#include "growth.h"
#include "masks.h"
#include "sound_handler.h"

namespace {

constexpr auto kBurst = "shilianchou_baodian";
constexpr double kOpens = .24;  // then the piece comes out, and the music returns

// The piece just made: a gem or crystal by its own UID, wings by that of the hero who wears them. If the server names
// none, the last one of this kind that nobody wears will do. Wings are made for one hero: all of this kind are his.
std::shared_ptr<EquipItem> made(int equipId, const std::string& uid) {
  std::shared_ptr<EquipItem> named, last;
  for (const auto& piece : dataCenter().beibaoData()) {
    if (piece->equipid() != equipId) continue;
    if (piece->equipuid() == uid) return piece;
    if (piece->onwhichcard() == uid) named = piece;
    last = piece;
  }
  const bool wings = config().equipConfig()[equipId].num("type") == kWings;
  return named || !wings ? named : last;
}

class ChibangEffectPanelScreen final : public BasePanel, public ChibangEffectPanel {
 public:
  using ChibangEffectPanel::key;
  explicit ChibangEffectPanelScreen(Layout& layout) : BasePanel(layout) {
    soundHandler().playFanfare("ui_composewing", kOpens * slowness, *this);
    layerTouch()->setOpacity(0);
  }

  void show(int equipId, const std::string& uid) override {
    SmallLoading2::remove();
    cgSpr.setVisible(false);
    effect(kBurst, ui.get<Node>("burstNod"), {}, {.frameTime = .06 * slowness, .scale = 4});
    opening = after(kOpens * slowness, [this, equipId, uid] { reveal(equipId, uid); });
    ending = after(.84 * slowness, [this] { close(); });
  }

 private:
  void reveal(int equipId, const std::string& uid) {
    cgSpr.setVisible(true);
    cgSpr.run(act::moveBy(.6 * slowness, {0, 100}));
    gameUI().remove(kCCB_BeishiComposePanel);
    showMade(made(equipId, uid));
    told = dataCenter().equipBagChanged.connect([=] { showMade(made(equipId, uid)); });  // perhaps only now
  }

  const double slowness = build().platform == "android" ? 5 : 2;
  Node& cgSpr = outlet("cgSpr");
  Timer opening, ending;
  Connection told;
};

const RegisterScreen<ChibangEffectPanelScreen> registered;

}  // namespace
