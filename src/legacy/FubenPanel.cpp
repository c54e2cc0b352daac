// The first chapter's map on one tall picture that is dragged up and down.
#include "account.pb.h"
#include "data_center.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "quality.h"
#include "sound_handler.h"
#include "stages/FubenMapItem.h"

namespace legacy {
namespace {

// One map and its three chests; the chests are numbered from 1.
constexpr int kMap = 10900001, kChests = 3;

class Panel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_FubenPanel;
  static constexpr auto layout = "legacy/FubenPanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    touchLyr.addChild(map_->node().shared());
    map_->node().setAnchor(anchor::centre);
    map_->node().setPosition(touchLyr.width() / 2, touchLyr.height() / 2);
    button("backMBn", [this] { close(); });
    button("tsMBn", [this] { tsNod.setVisible(true); });
    button("sjdtMBn", [] { addNotice("暂未开启！"); });
    on<FBInfoResultMessage>([this] { setData(); });
    on<FBDrawCompleteAwardResultMessage>([](auto& award) { addNotice(fmt::format("获得奖励:{}", award.stage())); });
    FBInfoRequestMessage ask;
    ask.set_mapid(kMap);
    client().send(ask);
    // Draws at once with what is already known; the answer to the request draws again.
    setData();
  }

 private:
  void setData() {
    // May be empty before the server has told of the map. The chests then show as not ready and
    // the map piece is left alone.
    const auto map = StagesClr::map(kMap);
    showIcon(outlet("lvNumNod"), {digits("num/n", dataCenter().level())});
    ui.get<Label>("tiliTTF").setText(
        fmt::format("{}/{}", dataCenter().tili(), dataCenter().roleBaseInfo()->tili_full()));
    ui.get<Label>("zuanshiTTF").setText(dataCenter().diamond());
    ui.get<Label>("nameTTF").setText(config().fbMapInfo()[kMap].text("mapName"));
    if (map) map_->show(map);
    for (int chest = 1; chest <= kChests; ++chest) {
      // The answer counts from 0: chest 3 reads complete(2) and needs at least three entries. Only
      // the value 1 makes a chest ready.
      const bool ready = map && map->complete_size() >= chest && map->complete(chest - 1) == 1;
      ui.get<Sprite>(fmt::format("item{}Spr", chest)).setFrame(ready ? "baoxiang.png" : "baoxiang_n.png");
      // Three chests have two bars between them, so the last chest has none.
      if (chest < kChests) ui.get<Bar>(fmt::format("progress{}Spr", chest)).setPercent(ready ? 100 : 0);
      button(fmt::format("item{}MBn", chest), [chest, ready] { draw(chest, ready); });
    }
  }

  static void draw(int chest, bool ready) {
    // A chest that is not ready ends here, with a notice and no request.
    if (!ready) return addNotice("不能领取");
    FBDrawCompleteAwardRequestMessage ask;
    ask.set_mapid(kMap);
    ask.set_stage(chest);
    client().send(ask);
  }

  void touchBegan(Point p) override {
    tsNod.setVisible(false);
    // The drag is measured from these two start values, not added up from move to move, so
    // limiting the position cannot build up an error.
    from_ = p.y;
    orgY_ = touchLyr.y();
  }
  void touchMoved(Point p) override {
    const Node& screen = *touchLyr.parent();
    // The layer may move by half of what it is taller than the screen. At 2000 against 1000, reach
    // and middle are both 500, so y runs from 0 to 1000. A layer that is not taller has reach 0
    // and stays in the middle.
    const float reach = std::max(0.f, (touchLyr.height() - screen.height()) / 2), middle = screen.height() / 2;
    // Both points are turned into the parent's coordinates, the ones in which the layer's y is
    // set, so the picture follows the finger at any scale.
    const float moved = screen.toLocal({0, p.y}).y - screen.toLocal({0, from_}).y;
    touchLyr.setY(std::clamp(orgY_ + moved, middle - reach, middle + reach));
  }

  Node& touchLyr = outlet("touchLyr");
  Node& tsNod = outlet("tsNod");
  std::shared_ptr<FubenMapItem> map_ = makePiece<FubenMapItem>();
  float from_ = 0, orgY_ = 0;
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
