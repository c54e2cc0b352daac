#include "GhFubenInfoPanel.h"

#include "arena/places.h"
#include "battle_handler.h"
#include "config.h"
#include "icons.h"
#include "lineup/LineupPanel.h"
#include "ranking.h"
#include "rewards.h"

namespace {

void fight(int map, int stage, bool finished) {
  GHFbStartFightRequestMessage start;
  start.set_mapid(map);
  start.set_fbid(stage);
  battleHandler().begin({.mode = kBattle_GHFb, .stage = stage, .map = map, .maySkip = finished}, start);
}

class GhFubenInfoPanelScreen final : public BasePanel, public GhFubenInfoPanel {
 public:
  using GhFubenInfoPanel::key;
  explicit GhFubenInfoPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("fightMBn", [this] { onFight(); });
    button("rankMBn", [this] { askStageRecord(map_.mapid(), stage_); });
  }

  void show(const GHFbMapInfoResultMessage& map, int stage) override {
    map_ = map;
    stage_ = stage;
    const Row row = config().GHfbInfo()[stage];
    ui.get<Label>("nameTTF").setText(row.text("fbName"));
    ui.get<Label>("contentTTF").setText(row.text("fbDesc"));
    ui.get<Button>("fightMBn").setEnabled(stage <= map.fbid());
    const int done = stage > map.fbid() ? 0 : stage < map.fbid() || map.progress() == 100 ? 100 : map.fbprogress();
    ui.get<Label>("progressTTF").setText(fmt::format("{}%", done));
    ui.get<Bar>("progressBar").setPercent(float(done));
    const auto picture = config().GHFbMapInfo()[map.mapid()].text("mapImage");
    sheet(fmt::format("map/map/{}.plist", picture));
    ui.get<Sprite>("mapSpr").setFrame(picture + ".jpg");
    showIcon(outlet("headiconNod"),
             getLayerByItemID(row.num("showMonsterID"), {.quality = row.num("showMonsterColor")}), 1.2f);
    showRewards(outlet("dropNod"), drops(awardViews(config().table("GHfbAward")[stage].rows("dropItems"))),
                {.step = 124, .names = true});
    const auto at = std::ranges::find(map.ghfbs(), stage, [](auto& one) { return one.fbid(); });
    showPlaces(*this, "item", at == map.ghfbs().end() ? std::vector<Opponent::Hero>{} : Opponent::crew(at->enemys()),
               {.facing = true, .noRage = true});
  }

 private:
  void onFight() {
    if (!map_.has_fbid() || stage_ > map_.fbid()) return;
    if (stage_ < map_.fbid() || map_.progress() == 100) return say("当前副本已通关不可再次挑战，请在副本刷新后再来!。");
    gameUI().openOrGet<LineupPanel>().show(
        {.type = kCardPos_GhFB,
         .fight = [map = map_.mapid(), stage = stage_, finished = map_.isfinished()] { fight(map, stage, finished); }});
  }

  GHFbMapInfoResultMessage map_;
  int stage_ = 0;
};

const RegisterScreen<GhFubenInfoPanelScreen> registered;

}  // namespace
