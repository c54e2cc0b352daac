#include "FubenItem.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "sound_handler.h"

namespace {

constexpr int kAllStars = 15;
using Map = std::shared_ptr<FBMapInfo>;

struct WorldMapCell : Piece {
  static constexpr auto layout = "WorldMapCell";
  using Piece::Piece;

  void show(const Map& map) {
    const Row row = config().fbMapInfo()[map->mapid()];
    numberTTF.setText(row.text("mapNumber"));
    nameTTF.setText(row.text("mapName"));
    iconSpr.setFrame(row.text("headImage") + ".png");
    degreeTTF.setText(fmt::format("{}/{}", map->wanchengdu(), kAllStars));
    perfectNod.setVisible(map->wanchengdu() >= kAllStars);
    onTap(node(), [id = map->mapid()] {
      soundHandler().playUISound("ui_bt_normal");
      dataCenter().mapID = id;
      if (auto* chapters = gameUI().get<FubenItem>()) chapters->gotoMapById();
      gameUI().remove(kCCB_WorldMapItem);
    });
  }

  Label& numberTTF = outlet("numberTTF");
  Label& nameTTF = outlet("nameTTF");
  Label& degreeTTF = outlet("degreeTTF");
  Sprite& iconSpr = outlet("iconSpr");
  Node& perfectNod = outlet("perfectNod");
};

// The maps that the player has reached, the newest first.
class WorldMapItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_WorldMapItem;
  explicit WorldMapItem(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    std::vector<Map> maps;
    for (auto& [id, map] : dataCenter().fbMapInfo()) maps.insert(maps.begin(), map);
    list.show(maps);
  }

 private:
  Rows<WorldMapCell> list = rows<WorldMapCell>("listNod", {.gap = 6});
};

const RegisterScreen<WorldMapItem> registered;
const RegisterPiece<WorldMapCell> cell;

}  // namespace
