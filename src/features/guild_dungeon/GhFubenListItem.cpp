#include "account.pb.h"
#include "config.h"
#include "explore/keys.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "help_panels.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "ways.h"

namespace {

using Chapter = netmessage::ghfb_pb::GHFbMapStruct;
enum State { kOpen = 1, kLacksStars, kClosed };

void enter(int chapter) {
  GHFbMapInfoRequestMessage map;
  map.set_mapid(chapter);
  client().send(map);
}

struct GhFubenListCell : Piece {
  static constexpr auto layout = "GhFubenListCell";
  using Piece::Piece;

  void show(const Chapter& chapter) {
    const Row row = config().GHFbMapInfo()[chapter.mapid()];
    const int state = chapter.mapstate();
    ui.get<Label>("numberTTF").setText(row.text("mapNumber"));
    ui.get<Label>("nameTTF").setText(row.text("mapName"));
    ui.get<Sprite>("headSpr").setFrame(row.text("headImage") + ".png");
    ui.get<Sprite>("headSpr").setColor(state == kOpen         ? Color{255, 255, 255}
                                       : state == kLacksStars ? Color{163, 187, 219}
                                                              : Color{101, 128, 173});
    ui.get<Node>("openNod").setVisible(state == kOpen);
    ui.get<Node>("lockedNod").setVisible(state == kLacksStars);
    ui.get<Node>("closedNod").setVisible(state != kOpen && state != kLacksStars);
    ui.get<Label>("progressTTF").setText(fmt::format("{}%", chapter.progress()));
    ui.get<Bar>("progressBar").setPercent(float(chapter.progress()));
    ui.get<Label>("starTTF").setText(fmt::format("{}/15", chapter.star()));
    button("goMBn", [id = chapter.mapid()] { enter(id); });
    onTap(node(), [this, state, id = chapter.mapid()] {
      if (state == kOpen) enter(id);
      if (state == kLacksStars) say("本章普通副本探索15星后，开启团队副本，请君继续努力！");
    });
  }
};

// The dungeon's chapters.
class GhFubenListItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_GhFubenListItem;
  explicit GhFubenListItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("shuomingMBn", [] { showRules("juntuanfuben"); });
    button("closeMBn", [this] {
      if (!gameUI().get(kCCB_HaveGonghuiItem)) client().send(GHQueryRequestMessage());
      close();
    });
    ask(GHFbQueryRequestMessage(), [this](const GHFbQueryResultMessage& all) { list.show(all.ghfbmaps()); });
  }

 private:
  Rows<GhFubenListCell> list = rows<GhFubenListCell>("listNod");
};

const RegisterScreen<GhFubenListItem> registered;
const RegisterPiece<GhFubenListCell> cell;

// A player without a guild is led to the list of guilds.
const RegisterWay way{kCCB_GhFubenListItem, [](Key key) {
                        const auto role = dataCenter().roleBaseInfo();
                        if (!role || !role->gonghuiid()) return goTo(kCCB_HaveGonghuiItem);
                        if (levelOpens(systemLevel(kCCB_HaveGonghuiItem))) gameUI().removeAllUIAndOpen(key);
                      }};

}  // namespace
