#include "config.h"
#include "data_center.h"
#include "explore.pb.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "sound_handler.h"
#include "ways.h"

namespace {

constexpr int kBoss = 1005;
constexpr float kFirstMore = 158;   // the first row is so much higher
constexpr float kPictureOver = 98;  // the other pictures begin so far above their rows

struct Land {
  Row row;
  std::string name, caption;
  bool listed = false;  // the server has named it
  bool done = false;    // no fight is left there today
  float height = 0;
  bool first = false;
};

struct ExploreCell : Piece {
  static constexpr auto layout = "ExploreCell";
  using Piece::Piece;
  static float heightOf(const Land& land) { return land.height; }

  void show(const Land& land) {
    const int level = land.row.num("levelLimit"), id = land.row.num("id");
    const bool open = dataCenter().level() >= level;
    node().setSize({node().width(), land.height});
    auto& picture = ui.get<Sprite>("bgSpr");
    picture.setFrame(land.row.text("pic") + ".png");
    picture.setGrey(!open);
    picture.setY(land.height + (land.first ? 0 : kPictureOver));
    ui.get<Node>("textNod").setY(land.height - (land.first ? kFirstMore : 0));
    ui.get<Label>("nameTTF").setText(land.name);
    ui.get<Label>("dropBTF").setText(land.caption);
    ui.get<Node>("goNod").setVisible(open && !land.done);
    ui.get<Node>("isexploreSpr").setVisible(land.listed && !land.done && id != kBoss);
    ui.get<Node>("doneNod").setVisible(open && land.done);
    ui.get<Node>("lockNod").setVisible(!open);
    ui.get<Label>("levelTTF").setText(fmt::format("{}级开启", level));
    onTap(node(), [land, level, id] {
      soundHandler().playUISound("ui_bt_normal");
      if (dataCenter().level() < level) return createAutoCloseAlert(fmt::format("该副本{}级开启!", level));
      if (!land.listed || id == kBoss) return void(gameUI().openOrGet(kCCB_WorldBossPanel));
      ExploreMapQueryRequestMessage map;
      map.set_systemid(id);
      client().send(map);
    });
  }
};

// The places to explore, each a piece of its landscape.
class ExploreListItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_ExploreListItem;
  explicit ExploreListItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    on<ExploreQueryResultMessage>([this](auto& all) { show(all); });
  }

 private:
  void show(const ExploreQueryResultMessage& all) {
    std::vector<Land> lands;
    for (Row row : config().exploreConfig())
      lands.push_back({.row = row, .name = nameOf(row), .caption = row.text("slogan")});
    std::ranges::stable_sort(lands, {}, [](auto& land) { return land.row.num("levelLimit"); });
    const float each = (list.view().height() - kFirstMore) / float(std::max<size_t>(1, lands.size()));
    for (auto& land : lands) {
      land.first = &land == &lands.front();
      land.height = each + (land.first ? kFirstMore : 0);
      if (land.row.num("id") == kBoss) land.caption.clear();
      for (auto& told : all.explores()) {
        if (told.id() != land.row.num("id")) continue;
        land.listed = true;
        land.done = told.isexplore();
        if (told.id() == kBoss) land.caption = told.name();
      }
    }
    list.show(lands, Reload::keepPlace);
  }
  static std::string nameOf(const Row& row) {
    return row.num("id") == kBoss ? "世界首领" : config().exploreMapInfo()[row.num("mapID")].text("mapName");
  }

  Rows<ExploreCell> list = rows<ExploreCell>("listNod");
};

const RegisterScreen<ExploreListItem> registered;
const RegisterPiece<ExploreCell> cell;

// Opens at the level of the first place.
const RegisterWay way{kCCB_ExploreListItem, asks<ExploreQueryRequestMessage>, [](auto) {
                        int lowest = 1000;
                        for (const Row map : config().exploreConfig()) lowest = std::min(lowest, map.num("levelLimit"));
                        return lowest;
                      }};

}  // namespace
