#include "bounds.h"
#include "common.h"
#include "config.h"
#include "data_center.h"
#include "explore.pb.h"
#include "ExploreFubenInfoPanel.h"
#include "help_panels.h"
#include "map_face.h"
#include "page.h"
#include "sound_handler.h"

namespace {

constexpr int kBoss = 3;  // a kind of place

// "冷却时间:01时02分05秒"; parts that are 0 are left out.
std::string cooldownText(int64_t seconds) {
  return "冷却时间:" + spanText(seconds, {{3600, "{:02}时"}, {60, "{:02}分"}, {1, "{:02}秒"}});
}

// One place on the map.
struct ExploreSpot : Piece {
  static constexpr auto layout = "ExploreSpot";
  using Piece::Piece;

  void show(const Row& stage) {
    const bool locked = dataCenter().level() < stage.num("levelLimit");
    const float size = showMapFace(*this, stage, today(stage.rows("fbshow")).num("showMonsterID"), locked);
    ui.get<Node>("lightSpr").setVisible(stage.num("fbType") == kBoss && !locked);
    auto& stars = ui.get<Node>("starNod");
    stars.setVisible(size > 0);
    stars.setY(node().height() / 2 - size / 2 - 8);
    showStar(ui, "xing", stage.num("star"), locked);
  }
};

// One map: its places, today's fights, and the rest after each.
class ExploreFubenItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_ExploreFubenItem;
  explicit ExploreFubenItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [this] {
      if (gameUI().get(kCCB_GhFubenListItem)) close();
      else client().send(ExploreQueryRequestMessage());  // the list takes this page's place
    });
    button("remarkMBn", [this] { ShuomingPanel::show(place().text("systemUsage")); });
    on<ExploreMapQueryResultMessage>([this](auto& map) { show(map); });
  }

 private:
  Row place() const { return config().exploreConfig()[map_.systemid()]; }

  void show(const ExploreMapQueryResultMessage& map) {
    map_ = map;
    gameUI().partOpened(talk());
    countBTF.setText(fmt::format("今日剩余次数: {}", map.remaincount()));
    cooldown_ = map.cdtime();
    timeBTF.setVisible(map.cdtime() > 0 && map.remaincount() > 0);
    left_.start(map.cdtime(), {.text = cooldownText, .over = [this] { timeBTF.setVisible(false); }});
    drawMap(config().exploreMapInfo()[place().num("mapID")]);
  }
  ExploreStage opened() const { return {stage_, spot_, map_.systemid(), map_.remaincount(), cooldown_}; }
  Key talk() const {
    static constexpr Key talks[] = {"Explore1_Open_Talk", "Explore2_Open_Talk", "Explore3_Open_Talk",
                                    "Explore4_Open_Talk"};
    return entryOr(talks, map_.systemid() - 1001, "");
  }

  void drawMap(const Row& map) {
    const auto picture = map.text("mapImage");
    sheet(fmt::format("map/map/{}.plist", picture));
    ui.get<Label>("titleTTF").setText(map.text("mapName"));
    ui.get<Sprite>("mapSpr").setFrame(picture + ".jpg");
    Node& ground = ui.get<Node>("spotsNod");
    ground.removeAllChildren();
    spots_.clear();
    for (Row spot : map.rows("mapItems")) {
      const Row stage = config().table("exploreFBInfo")[spot.num("fbID")];
      if (!stage) continue;
      auto& piece = *spots_.emplace_back(makePiece<ExploreSpot>());
      piece.show(stage);
      piece.node().name = fmt::format("stage{}", spots_.size());
      piece.node().setAnchor(anchor::centre);
      piece.node().setPosition(float(spot.num("posX")), float(spot.num("posY")));
      ground.addChild(piece.node().shared());
      piece.onTap(piece.node(), [this, stage, spot] { open(stage, spot); });
    }
  }

  void open(const Row& stage, const Row& spot) {
    const int level = stage.num("levelLimit");
    if (dataCenter().level() < level) return createAutoCloseAlert(fmt::format("本副本{}级开启", level));
    soundHandler().playUISound("ui_bt_normal");
    stage_ = stage;
    spot_ = spot;
    gameUI().follow<ExploreFubenInfoPanel>(*this, [this](auto& dialog) {
      dialog.show(opened());
      return true;
    });
  }

  ExploreMapQueryResultMessage map_;
  Row stage_, spot_;  // of the place that was looked at last
  TimeLeft cooldown_;
  std::vector<std::shared_ptr<ExploreSpot>> spots_;
  Label& countBTF = outlet("countBTF");
  Label& timeBTF = outlet("timeBTF");
  Countdown left_{timeBTF};
};

const RegisterScreen<ExploreFubenItem> registered;
const RegisterPiece<ExploreSpot> spot;

}  // namespace
