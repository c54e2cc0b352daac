#include "explore/keys.h"
#include "GhFubenInfoPanel.h"
#include "config.h"
#include "data_center.h"
#include "explore/map_face.h"
#include "keys.h"
#include "page.h"
#include "offers.h"

namespace {

// One stage on the map: a face, a flag where it is won.
struct GhFubenSpot : Piece {
  static constexpr auto layout = "GhFubenSpot";
  using Piece::Piece;

  void show(const Row& stage, bool won, bool current, bool ahead) {
    showMapFace(*this, stage, stage.num("showMonsterID"), ahead);
    ui.get<Node>("flagSpr").setVisible(won);
    ui.get<Node>("lightSpr").setVisible(current);
    ui.get<Node>("zhizhenSpr").setVisible(current);
    if (current) ui.run("pointTL");
  }
};

// One chapter's map.
class GhFubenItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_GhFubenItem;
  explicit GhFubenItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    sound("ui_page");
    sound("ui_getaward");
    button("closeMBn", [this] {
      if (!gameUI().get(kCCB_GhFubenListItem)) gameUI().openOrGet(kCCB_GhFubenListItem);
      close();
    });
    button("rankMBn", [this] {
      GHFbMapRankRequestMessage ranking;
      ranking.set_mapid(map_.mapid());
      client().send(ranking);
    });
    button("buyMBn", [this] { buyFight(); });
    on<GHFbMapInfoResultMessage>([this](auto& map) { show(map); });
  }

 private:
  void show(const GHFbMapInfoResultMessage& map) {
    map_ = map;
    ui.get<Node>("buyMBn").setVisible((!map.has_donecount() || map.donecount()) && map.progress() != 100);
    showCount();
    const Row row = config().GHFbMapInfo()[map.mapid()];
    ui.get<Label>("titleTTF").setText(row.text("mapNumber") + " " + row.text("mapName"));
    const auto picture = row.text("mapImage");
    if (row) sheet(fmt::format("map/map/{}.plist", picture));
    if (row) ui.get<Sprite>("mapSpr").setFrame(picture + ".jpg");
    Node& ground = ui.get<Node>("spotsNod");
    ground.removeAllChildren();
    spots_.clear();
    for (Row spot : row.rows("mapItems")) {
      const int id = spot.num("fbID");
      const Row stage = config().GHfbInfo()[id];
      if (!stage) continue;
      const bool over = map.progress() == 100;
      auto& piece = *spots_.emplace_back(makePiece<GhFubenSpot>());
      piece.show(stage, id < map.fbid() || (over && id == map.fbid()), id == map.fbid() && !over, id > map.fbid());
      piece.node().name = fmt::format("stage{}", spots_.size());
      piece.node().setAnchor(anchor::centre);
      piece.node().setPosition(float(spot.num("posX")), float(spot.num("posY")));
      ground.addChild(piece.node().shared());
      piece.onTap(piece.node(), [this, id] {
        gameUI().follow<GhFubenInfoPanel>(*this, [this, id](auto& dialog) {
          dialog.show(map_, id);
          return true;
        });
      });
    }
  }
  void showCount() { ui.get<Label>("countBTF").setText(map_.remaincount()); }

  void buyFight() {
    const int limit = config().buyTiliCoinLimit()[dataCenter().vip()].num("buyJuntuanFbLimit");
    const Row next = config().table("buyghfb")[map_.buycount() + 1];
    if (map_.buycount() >= limit || !next) return createAutoCloseAlert("今日购买次数已用完!");
    const int price = next.num("juntuanFbPrice");
    if (dataCenter().diamond() < price) return createAutoCloseAlert("钻石不足!");
    const auto question = [this, price, limit] {
      return fmt::format("花费{}钻石购买1次挑战次数,\n是否继续？(今日已购{}/{})", price, map_.buycount(), limit);
    };
    confirm(question, [this, price] {
      GHFbBuyRequestMessage more;
      more.set_mapid(map_.mapid());
      ask(more, [this](const GHFbBuyResultMessage& now) {
        map_.set_buycount(now.buycount());
        map_.set_remaincount(now.remaincount());
        showCount();
      });
      reportPurchase("公会副本次数购买", price);
    });
  }

  GHFbMapInfoResultMessage map_;
  std::vector<std::shared_ptr<GhFubenSpot>> spots_;
};

const RegisterScreen<GhFubenItem> registered;
const RegisterPiece<GhFubenSpot> spot;

}  // namespace
