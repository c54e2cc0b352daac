#include "samples.h"

#include "FubenInfoPanel.h"
#include "config.h"
#include "data_center.h"
#include "fb.pb.h"
#include "fight_keys.h"
#include "StagesClr.h"
#include "keys.h"
#include "page.h"
#include "result.h"
#include "sweep.h"

namespace {

constexpr int kFirstMap = 10900001, kHidden = 10700110;

// The last chapter is won up to its sixth stage, those before it are whole, and somebody hides in the second.
void sail(int chapters = 2) {
  PlayerState::FBMaps maps;
  for (int n = 0; n < chapters; ++n) {
    const bool last = n == chapters - 1;
    auto& map = maps[kFirstMap + n] = std::make_shared<FBMapInfo>();
    map->set_mapid(kFirstMap + n);
    for (int state : last ? std::array{1, 0, 0} : std::array{2, 2, 1}) map->add_complete(state);
    const int first = 10700001 + 100 * n;
    for (int id : {first, first + 1, first + 2, first + 3, first + 4, first + 5, first + 8, first + 6, first + 7}) {
      if (last && id > first + 5 && id != first + 8) continue;
      auto& stage = *map->add_fbitem();
      const bool won = !last || id < first + 5;
      stage.set_fbid(id);
      stage.set_done(3);
      stage.set_star(won ? 3 : 0);
      if (kindOf(config().fbInfo()[id]) != StageKind::normal) map->set_wanchengdu(map->wanchengdu() + stage.star());
    }
  }
  dataCenter().setFbMapInfo(std::move(maps));
  auto& enemy = room<StagesClr>().hideFb[kFirstMap + 1] = std::make_shared<FBItem>();
  enemy->set_fbid(kHidden);
  enemy->set_done(1);
  enemy->set_remainopentime(1476);
}

template <class M> void addItem(M& list, int id, int count = 1) {
  auto& item = *list.Add();
  item.set_itemid(id);
  item.set_itemnum(count);
}

void showPage(Key key, int chapters) {
  sail(chapters);
  dynamic_cast<BaseItem&>(gameUI().add(key)).setHeadType(kType_Small);
}

void showResult() {
  auto result = std::make_shared<FBOverResultMessage>();
  result->set_success(true);
  result->set_awardcoin(12800);
  result->set_awardexp(240);
  result->mutable_fbitem()->set_star(3);
  for (int id : {10300004, 10110041, 10500051}) addItem(*result->mutable_items(), id, id == 10300004 ? 20 : 1);
  dynamic_cast<FightResult&>(gameUI().add(kCCB_ResultPanel)).setData({result});
}

void showSweep() {
  FBSweepResultMessage swept;
  for (int round = 0; round < 3; ++round) {
    auto& items = *swept.add_itemlist()->mutable_items();
    for (int id : {10300005, 10110032, 10300001, 10110033}) addItem(items, id, 1 + round);
    swept.add_awardexp(360);
    swept.add_awardcoin(4800 + 100 * round);
  }
  gameUI().add<SaodangPanel>().setData(roundsOf(swept));
}

const Sample result{kCCB_ResultPanel, showResult};
const Sample chapters{kCCB_FubenItem, [] { showPage(kCCB_FubenItem, 2); }};
const Sample list{kCCB_WorldMapItem, [] { showPage(kCCB_WorldMapItem, 5); }};
const Sample stage(kCCB_FubenInfoPanel, [] {
  sail();
  gameUI().add<FubenInfoPanel>().show(10700105);
});
const Sample entries(kCCB_ChongzhiPanel, [] {  // there are none left today
  sail();
  for (auto& known : *dataCenter().fbMapInfo()[kFirstMap]->mutable_fbitem()) known.set_done(0);
  gameUI().add<FubenInfoPanel>().show(10700005);
  gameUI().get(kCCB_FubenInfoPanel)->ui.get<Button>("czMBn").tap();
  gameUI().removeNow(kCCB_FubenInfoPanel);
});
const Sample sweep{kCCB_SaodangPanel, showSweep};

}  // namespace
