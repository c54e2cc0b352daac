#include "FubenItem.h"

#include "FubenMapItem.h"
#include "battle_handler.h"
#include "common.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "neighbours.h"
#include "page.h"
#include "rewards.h"
#include "sound_handler.h"
#include "thing_ids.h"

namespace {

constexpr int kChests = 3, kStarsForChest = 5, kAllStars = kChests * kStarsForChest;
using enum Chest;

using Map = std::shared_ptr<FBMapInfo>;

class FubenItemScreen final : public BaseItem, public FubenItem {
 public:
  using FubenItem::key;
  explicit FubenItemScreen(Layout& layout) : BaseItem(layout) {
    button("closeMBn", [this] { close(); });
    sound("ui_page");
    button("nextMBn", [this] { pages.turn(1); });
    button("lastMBn", [this] { pages.turn(-1); });
    button("qyMBn", [this] {
      const auto enemy = nearestEnemy();
      if (!enemy) return;
      show(config().fbInfo()[enemy->fbid()].num("mapID"));
      room<StagesClr>().open(enemy->fbid());
    });
    button("sjdtMBn", [] { openMapList(); });
    button("starrankMBn", [] { client().send(FB3StartCountRequestMessage()); });
    for (int n = 1; n <= kChests; ++n) onTap(outlet(fmt::format("chest{}Nod", n)), [this, n] { showChest(n); });
    ui.get<Node>("detailLyr").onTouch({.began = [](Point) { return true; }});
    button("detailCloseMBn", [this] { detailNod.setVisible(false); });
    button("lingquMBn", [this] { claim(); });

    on<FBQueryAllMapResultMessage>([this] { refresh(); });
    on<FBInfoResultMessage>([this] { refresh(); });
    on<FBSweepResultMessage>([this] { refresh(); });
    on<FBBuyChallengeResultMessage>([this] { refresh(); });
    on<FBDrawCompleteAwardResultMessage>([this] { refresh(); });
    every(1, [this] { showEnemy(); });
    gotoMapById();
    if (maps().empty()) client().send(FBQueryAllMapRequestMessage());
    after(1, [this] { arrive(); });
  }

  void gotoMapById() override {
    const int wanted = dataCenter().mapID;
    dataCenter().mapID = 0;
    show(wanted);
  }

 private:
  static std::vector<Map> maps() {
    std::vector<Map> all;
    for (auto& [id, map] : dataCenter().fbMapInfo()) all.push_back(map);
    return all;
  }
  static void openMapList() { dynamic_cast<BaseItem&>(gameUI().openOrGet(kCCB_WorldMapItem)).setHeadType(kType_Small); }
  int mapID() const { return dataCenter().mapID; }

  // Shows a map, or the newest one if there is no such map.
  void show(int id) {
    const auto all = maps();
    if (all.empty()) return showMap(nullptr);
    auto at = std::ranges::find(all, id, [](auto& map) { return map->mapid(); });
    if (at == all.end()) at = std::prev(all.end());
    pages.show(all, int(at - all.begin()));
    showMap(*at);
  }
  void refresh() { show(mapID()); }

  void showMap(const Map& map) {
    const Row row = config().fbMapInfo()[map ? map->mapid() : 0];
    dataCenter().mapID = map ? map->mapid() : 0;
    mapnameTTF.setText(map ? row.text("mapNumber") + " " + row.text("mapName") : "");
    lastMBn.setVisible(map && !pages.isFirst());
    nextMBn.setVisible(map && !pages.isLast());
    ui.get<Node>("lastRedSpr").setVisible(map && StagesClr::chestWaits(0, map->mapid() - 1));
    ui.get<Node>("nextRedSpr")
        .setVisible(map && (StagesClr::chestWaits(map->mapid() + 1) || StagesClr::goesOnAfter(map->mapid())));
    const int stars = map ? map->wanchengdu() : 0;
    wanchengduTTF.setText(fmt::format("{}/{}", stars, kAllStars));
    tansuoBar.setPercent(float(stars * 100) / kAllStars);
    for (int n = 1; n <= kChests; ++n) drawChest(n, stateOf(n));
    showEnemy();
    room<StagesClr>().mapShown();
    if (map && room<StagesClr>().justOpened == map->mapid()) welcome(row.text("welcome"));
  }

  void welcome(const std::string& text) {
    room<StagesClr>().justOpened = 0;
    welcomeTTF.setText(text);
    if (!text.empty()) ui.run("welcomeTL");
  }

  // The one on this map, or else on another.
  std::shared_ptr<FBItem> nearestEnemy() const {
    const auto& all = room<StagesClr>().hideFb;
    const auto here = StagesClr::hidden(mapID());
    return here || all.empty() ? here : all.rbegin()->second;
  }

  void showEnemy() {
    const auto enemy = nearestEnemy();
    qyNod.setVisible(enemy != nullptr);
    if (enemy) qytimeTTF.setText(minutesText(enemy->remainopentime()));
  }

  // Opens the stage that the player was sent to, and tells what has turned up in the last fight.
  void arrive() {
    if (battleHandler().isInBattle()) return;
    if (const int stage = dataCenter().mapFbID) {
      dataCenter().mapFbID = 0;
      room<StagesClr>().open(stage);
    }
    room<StagesClr>().tellEncounters();
  }

  // Chests

  Chest stateOf(int chest) const { return StagesClr::chest(mapID(), chest); }

  void drawChest(int n, Chest state) {
    const auto part = [&](const char* what) -> Sprite& { return ui.get<Sprite>(fmt::format("chest{}{}Spr", what, n)); };
    part("").setVisible(state != claimed);
    part("").setGrey(state == early);
    part("open").setVisible(state == claimed);
    part("glow").setVisible(state == ready);
    part("red").setVisible(state == ready);
    part("star").setFrame(state == early ? "FB_xing_n.png" : "FB_xing_h.png");
  }

  void showChest(int n) {
    if (stateOf(n) == claimed) return;
    soundHandler().playUISound("ui_bt_normal");
    chest_ = n;
    const Row row = config().table("fbCompleteAward")[fmt::format("{}_{}", mapID(), n * kStarsForChest)];
    auto awards = awardViews(row.rows("awardItems"));
    for (auto [id, count] : {std::pair{coin::diamond, row.num("diamond")}, {coin::gold, row.num("coin")}})
      if (count) awards.insert(awards.begin(), {.id = id, .num = count});
    hero_ = {};
    for (auto& award : awards)
      if (isHero(award.id)) hero_ = award;
    showRewards(detailAwardNod, awards, {.names = true});
    ui.get<Label>("detailTTF").setText(fmt::format("{}星宝箱", n * kStarsForChest));
    ui.get<Label>("lingquBTF").setText(stateOf(n) == ready ? "领取" : "确定");
    detailNod.setVisible(true);
  }

  void claim() {
    detailNod.setVisible(false);
    if (stateOf(chest_) != ready) return createAutoCloseAlert("不能领取");
    rememberHeroes();
    FBDrawCompleteAwardRequestMessage claimed;
    claimed.set_mapid(mapID());
    claimed.set_stage(chest_);
    ask(claimed, [hero = hero_] { showArrival(hero); });
  }

  int chest_ = 1;
  AwardView hero_;  // in the chest that is looked at
  Label& mapnameTTF = outlet("mapnameTTF");
  Label& wanchengduTTF = outlet("wanchengduTTF");
  Label& qytimeTTF = outlet("qytimeTTF");
  Label& welcomeTTF = outlet("welcomeTTF");
  Bar& tansuoBar = outlet("tansuoBar");
  Button& lastMBn = outlet("lastMBn");
  Button& nextMBn = outlet("nextMBn");
  Node& qyNod = outlet("qyNod");
  Node& detailNod = outlet("detailNod");
  Node& detailAwardNod = outlet("detailAwardNod");
  Neighbours<FubenMapItem> pages{*this, "mapsNod", {.seconds = 0.4, .started = [this](int at) {
                                                      soundHandler().playUISound("ui_page");
                                                      showMap(maps()[size_t(at)]);
                                                    }}};
};

const RegisterScreen<FubenItemScreen> registered;

}  // namespace
