/*
 * Shows the maps as pages side by side, with the chests for their stars and the enemy who may hide
 * there. The map in view is kept in dataCenter().mapID, which showMap() writes and nearly
 * everything else here reads. Answers from the server lead to refresh(), which looks that map up
 * again and redraws it. Turning a page goes through the callback of pages to the same showMap(). A
 * tap on a chest opens its details, from where claim() asks for the contents.
 */
#include "FubenItem.h"

#include "FubenMapItem.h"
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
constexpr double kArrival = 1;  // second until the player is told what waits here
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
      // Looked up at the tap, since the enemy may have gone since the button was drawn.
      if (const auto enemy = StagesClr::hidden(mapID())) room<StagesClr>().open(enemy->fbid());
    });
    button("sjdtMBn", [] { openMapList(); });
    button("starrankMBn", [] { client().send(FB3StartCountRequestMessage()); });
    button("tsMBn", [this] { tsNod.setVisible(true); });
    button("visibleMBn", [this] { tsNod.setVisible(false); });
    ui.get<Node>("tsLyr").onTouch(
        {.began = [](Point) { return true; }, .ended = [this](Point) { tsNod.setVisible(false); }});
    for (int n = 1; n <= kChests; ++n) onTap(outlet(fmt::format("chest{}Nod", n)), [this, n] { showChest(n); });
    // Takes the touches on the open details and does nothing with them.
    ui.get<Node>("detailLyr").onTouch({.began = [](Point) { return true; }});
    button("detailCloseMBn", [this] { closeChest(); });
    button("lingquMBn", [this] { claim(); });

    on<FBQueryAllMapResultMessage>([this] { refresh(); });
    on<FBInfoResultMessage>([this] { refresh(); });
    on<FBSweepResultMessage>([this] { refresh(); });
    on<FBBuyChallengeResultMessage>([this] { refresh(); });
    on<FBDrawCompleteAwardResultMessage>([this] { refresh(); });
    // Each second the enemy's remaining time and the dots on the arrows are brought up to date.
    every(1, [this] { showEnemy(); });
    gotoMapById();
    // What is known is shown at once. The maps are asked for only if there are none, and the
    // answer brings refresh().
    if (maps().empty()) client().send(FBQueryAllMapRequestMessage());
    // The wish is cleared as it is read, so opening the chapters again doesn't open the same stage
    // again.
    if (const int stage = std::exchange(dataCenter().mapFbID, 0))  // to which the player was sent
      after(kArrival, [stage] { room<StagesClr>().open(stage); });
    room<StagesClr>().tellEncounters(kArrival);
  }

  void gotoMapById() override {
    // Taken out before show(), because showMap() writes mapID itself.
    const int wanted = dataCenter().mapID;
    dataCenter().mapID = 0;
    show(wanted);
  }

 private:
  // The order is that of fbMapInfo(), and the last map counts as the newest. The callback of pages
  // uses its index on a fresh list, so both have to keep this order.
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
    // The pages come first: showMap() asks them whether this is the first or the last one to set
    // the arrows.
    pages.show(all, int(at - all.begin()));
    showMap(*at);
  }
  void refresh() { show(mapID()); }

  void showMap(const Map& map) {
    const Row row = config().fbMapInfo()[map ? map->mapid() : 0];
    // Must be set before the chests and the enemy are drawn, as stateOf() and showEnemy() work on
    // mapID. Without a map it is 0.
    dataCenter().mapID = map ? map->mapid() : 0;
    mapnameTTF.setText(map ? row.text("mapNumber") + " " + row.text("mapName") : "");
    lastMBn.setVisible(map && !pages.isFirst());
    nextMBn.setVisible(map && !pages.isLast());
    const int stars = map ? map->wanchengdu() : 0;
    wanchengduTTF.setText(fmt::format("{}/{}", stars, kAllStars));
    // The two arguments are the ends of a range of maps, here just this one.
    const bool chestWaits = map && StagesClr::chestWaits(map->mapid(), map->mapid());
    for (auto* sign : {"tsglowSpr", "tsredSpr"}) ui.get<Node>(sign).setVisible(chestWaits);
    for (int n = 1; n <= kChests; ++n) drawChest(n, stateOf(n));
    // The first bar covers 5 to 10 stars, the second 10 to 15. With 8 stars the first gets (8 - 5)
    // * 100 / 5 = 60.
    for (int n = 1; n < kChests; ++n)  // the way from one chest to the next
      ui.get<Bar>(fmt::format("progress{}Bar", n)).setPercent(float(stars - n * kStarsForChest) * 100 / kStarsForChest);
    showEnemy();
    if (map && room<StagesClr>().justOpened == map->mapid()) welcome(row["welcome"].text());
  }

  void welcome(const std::string& text) {
    // Cleared even if there is no text, so a map is greeted once and not at each refresh.
    room<StagesClr>().justOpened = 0;
    welcomeTTF.setText(text);
    if (!text.empty()) ui.run("welcomeTL");
  }

  // Somebody hides on this map; the dots on the arrows tell where else something waits.
  void showEnemy() {
    const auto enemy = StagesClr::hidden(mapID());
    qyNod.setVisible(enemy != nullptr);
    if (enemy) qytimeTTF.setText(minutesText(enemy->remainopentime()));
    // The ranges go by map id and leave out the map in view: on map 4 they are 0 to 3 and 5
    // upwards.
    ui.get<Node>("lastRedSpr").setVisible(StagesClr::calls(0, mapID() - 1));
    ui.get<Node>("nextRedSpr").setVisible(StagesClr::calls(mapID() + 1, INT_MAX));
  }

  // Chests

  Chest stateOf(int chest) const { return StagesClr::chest(mapID(), chest); }

  void drawChest(int n, Chest state) {
    // The part's name comes before the number: "open" and 2 give chestopen2Spr, and an empty name
    // gives chest2Spr, the closed chest.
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
    // The key is made of the map and the stars needed: the second chest of map 3 is "3_10".
    const Row row = config().table("fbCompleteAward")[fmt::format("{}_{}", mapID(), n * kStarsForChest)];
    auto awards = awardViews(row.rows("awardItems"));
    // Each goes to the front, so gold ends up first and diamonds second. Amounts of 0 are left
    // out.
    for (auto [id, count] : {std::pair{coin::diamond, row.num("diamond")}, {coin::gold, row.num("coin")}})
      if (count) awards.insert(awards.begin(), {.id = id, .num = count});
    // Emptied first, or the hero of a chest looked at before would be announced for this one. If
    // there are several heroes, the last one counts.
    hero_ = {};
    for (auto& award : awards)
      if (isHero(award.id)) hero_ = award;
    showRewards(detailAwardNod, awards, {.names = true});
    ui.get<Label>("detailTTF").setText(fmt::format("{}星宝箱", n * kStarsForChest));
    ui.get<Label>("lingquBTF").setText(stateOf(n) == ready ? "领取" : "确定");
    tsNod.setVisible(false);
    detailNod.setVisible(true);
  }
  void closeChest() {
    detailNod.setVisible(false);
    tsNod.setVisible(true);
  }

  void claim() {
    closeChest();
    // Checked again here, because the state may have changed while the details were open.
    if (stateOf(chest_) != ready) return createAutoCloseAlert("不能领取");
    rememberHeroes();
    FBDrawCompleteAwardRequestMessage claimed;
    claimed.set_mapid(mapID());
    claimed.set_stage(chest_);
    // The hero is copied into the callback, as hero_ changes when another chest is opened before
    // the answer comes.
    ask(claimed, [hero = hero_] { showArrival(hero); });
  }

  int chest_ = 1;
  AwardView hero_;  // in the chest that is looked at
  Label& mapnameTTF = outlet("mapnameTTF");
  Label& wanchengduTTF = outlet("wanchengduTTF");
  Label& qytimeTTF = outlet("qytimeTTF");
  Label& welcomeTTF = outlet("welcomeTTF");
  Button& lastMBn = outlet("lastMBn");
  Button& nextMBn = outlet("nextMBn");
  Node& qyNod = outlet("qyNod");
  Node& tsNod = outlet("tsNod");
  Node& detailNod = outlet("detailNod");
  Node& detailAwardNod = outlet("detailAwardNod");
  // Title, stars and chests change when the turn starts, not when it ends. The arrows only turn
  // the pages and leave the rest to this callback.
  Neighbours<FubenMapItem> pages{*this, "mapsNod", {.seconds = 0.4, .started = [this](int at) {
                                                      soundHandler().playUISound("ui_page");
                                                      showMap(maps()[size_t(at)]);
                                                    }}};
};

const RegisterScreen<FubenItemScreen> registered;

}  // namespace
