#include "gear/SuipianDialogPanel.h"

#include "build.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "fragments.h"
#include "gear/show_hero.h"
#include "icons.h"
#include "item_detail.h"
#include "page.h"
#include "gear/PeopleInfoPanel.h"
#include "rows.h"
#include "stages/StagesClr.h"
#include "stages/keys.h"

namespace {

enum DropType { kStage = 1, kElsewhere = 2 };
constexpr int kCaptains = 105002, kCaptain = 10500211;  // all captains have the first one's fragments

// Where a thing can be found: a stage, or a word about another place.
struct Source {
  Row row;
  int item = 0;
};

// A stage that the player can fight now, and how often he has done so today.
struct Reach {
  bool open = false;
  int done = 0, limit = 0;
};
Reach reachOf(const Row& stage) {
  const auto& maps = dataCenter().fbMapInfo();
  const auto map = maps.find(stage.num("mapID"));
  if (map == maps.end() || !map->second) return {};
  const auto& stages = map->second->fbitem();
  const auto found = [&](int id) { return std::ranges::find_if(stages, [id](auto& one) { return one.fbid() == id; }); };
  const auto here = found(stage.num("fbID"));
  const bool plain = kindOf(stage) == StageKind::normal;
  if (here == stages.end() || (plain && found(stage.num("nextFBID")) != stages.end())) return {};
  return {true, here->done(), StagesClr::isOnce(stage) ? 1 : 5};
}

struct SuipianGetWayCell : Piece {
  static constexpr float kAboveChapter = 62;
  static constexpr auto layout = "SuipianGetWayCell";
  using Piece::Piece;
  Label& fbnameTTF = outlet("fbnameTTF");
  Label& chaBTF = outlet("chaBTF");
  Label& countBTF = outlet("countBTF");
  Label& typeBTF = outlet("typeBTF");
  Node& headNod = outlet("headNod");
  Node& typeNod = outlet("typeNod");
  Node& goMBn = outlet("goMBn");

  void show(const Source& source) {
    const bool isStage = source.row.num("dropType") == kStage;
    typeNod.setVisible(isStage);
    fbnameTTF.setY(isStage ? kAboveChapter : node().height() / 2);
    isStage ? showStage(config().fbInfo()[source.row.text("dropDetail")]) : showPlace(source);
  }

 private:
  void showStage(const Row& stage) {
    fbnameTTF.setText(stage.text("fbName"));
    typeBTF.setText(kindOf(stage) == StageKind::branch ? "支线" : "主线");
    const Row map = config().fbMapInfo()[stage.num("mapID")];
    chaBTF.setText(map.text("mapNumber") + " " + map.text("mapName"));
    showHead(headNod, stage.num("showMonsterID"), headNod.width());
    const Reach reach = reachOf(stage);
    goMBn.setVisible(reach.open);
    countBTF.setVisible(reach.open);
    countBTF.setText(fmt::format("({}/{})", reach.done, reach.limit));
    button("goMBn", [stage] { go(stage); });
  }

  void showPlace(const Source& source) {
    fbnameTTF.setText(source.row.text("dropDetail"));
    chaBTF.setText("");
    countBTF.setVisible(false);
    goMBn.setVisible(false);
    showIcon(headNod, getLayerByItemID(source.item), headNod.width() / 100);
  }

  static void go(const Row& stage) {
    dataCenter().mapID = stage.num("mapID");
    dataCenter().mapFbID = stage.num("fbID");
    gameUI().remove(kCCB_FubenItem);  // it opens at that stage
    openPage(kCCB_FubenItem, kType_Small);
  }
};

class SuipianDialogPanelScreen final : public BasePanel, public SuipianDialogPanel {
 public:
  using SuipianDialogPanel::key;
  explicit SuipianDialogPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("xqMBn", [this] {
      gameUI().openOrGet<PeopleInfoPanel>().show({.card = stubCard(hero_), .view = HeroView::notOwned});
    });
  }

  void show(int id, bool details) override {
    if (id / 100 == kCaptains) id = kCaptain;
    hero_ = heroOfFragment(id);
    ui.get<Label>("nameBTF").setText(showIcon(outlet("iconNod"), getLayerByItemID(id)));
    ui.get<Node>("xqMBn").setVisible(kindOf(id) == thing::hero || (kindOf(id) == thing::heroFragment && details));
    std::vector<Source> sources;
    for (const Row row : config().table("itemDrop")[id].rows("dropInfo"))
      if (row["edition"].num() <= build().GAME_NUM) sources.push_back({row, id});
    ui.get<Node>("noWayBTF").setVisible(sources.empty());
    list_.show(sources, Reload::top);
  }

 private:
  int hero_ = 0;
  Rows<SuipianGetWayCell> list_ = rows<SuipianGetWayCell>("listNod", {.gap = 4});
};

const RegisterScreen<SuipianDialogPanelScreen> registered;
const RegisterPiece<SuipianGetWayCell> cell;
const RegisterItemDetail<SuipianDialogPanel> fragments(thing::heroFragment,
                                                       [](SuipianDialogPanel& panel, const ItemTap& tap) {
                                                         panel.show(tap.id);
                                                       });

}  // namespace
