// Answers that come late: for pages that the player has closed meanwhile, and for a name where he has typed another.
#include "arena.pb.h"
#include "answered.h"
#include "arena/keys.h"
#include "edit_box.h"
#include "explore.pb.h"
#include "fb.pb.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "gonghui.pb.h"
#include "huodong.pb.h"
#include "huodong2.pb.h"
#include "events/keys.h"
#include "explore/keys.h"
#include "guild/keys.h"
#include "guild_dungeon/keys.h"
#include "login/keys.h"
#include "player/keys.h"
#include "protect.pb.h"
#include "protect/keys.h"
#include "rob.pb.h"
#include "rob/keys.h"
#include "shop.pb.h"
#include "shop/keys.h"

namespace {

struct LateAnswers : RoomTest {
  template <class Request, class Answer> void leave(Key page, const Answer& told = {}) {
    SCOPED_TRACE(page);
    hear(told);
    ASSERT_TRUE(gameUI().get(page));
    for (int i = 0; i < 2; ++i) client.send(Request());
    gameUI().remove(page);
    for (double later : {0., 0.1}) {  // while it closes, and afterwards
      director.step(later);
      ASSERT_TRUE(sent<Request>());
      answer(told);
      EXPECT_FALSE(std::ranges::count(open(), page));
    }
  }
};

TEST_F(LateAnswers, BringNoPageBack) {
  connect();
  role.set_level(60);
  dataCenter().setRoleBaseInfo(role);
  ShopQueryResultMessage shop;
  shop.set_type(1);
  leave<RobQueryRequestMessage, RobQueryResultMessage>(kCCB_RobItem);
  leave<ArenaQueryRequestMessage, ArenaQueryResultMessage>(kCCB_PvpItem);
  leave<ProtectQueryRequestMessage, ProtectQueryResultMessage>(kCCB_ProtectPrincessPanel);
  leave<ExploreQueryRequestMessage, ExploreQueryResultMessage>(kCCB_ExploreListItem);
  leave<ExploreMapQueryRequestMessage, ExploreMapQueryResultMessage>(kCCB_ExploreFubenItem);
  leave<GHFbMapInfoRequestMessage, GHFbMapInfoResultMessage>(kCCB_GhFubenItem);
  leave<GHFbMapRankRequestMessage, GHFbMapRankResultMessage>(kCCB_GhFubenRankPanel);
  leave<FB3StartCountRequestMessage, FB3StartCountResultMessage>(kCCB_ThreeStarRankPanel);
  leave<GHQueryRequestMessage, GHQueryResultMessage>(kCCB_NoHaveGonghuiItem);
  leave<SevenDayQueryRequestMessage, SevenDayQueryResultMessage>(kCCB_SevenDayItem);
  leave<SpringActivityQueryRequestMessage, SpringActivityQueryResultMessage>(kCCB_SpringActivityPanel);
  leave<RechargeAcitvityQueryRequestMessage, RechargeAcitvityQueryResultMessage>(kCCB_RechargeActivityItem);
  leave<ShopQueryRequestMessage>(kCCB_Shop, shop);
}

TEST_F(LateAnswers, ThatNeverComeKeepNoOtherPageClosed) {
  connect();
  client.send(VersionRequestMessage());
  ASSERT_TRUE(sent<VersionRequestMessage>());
  ShopQueryResultMessage shop;
  shop.set_type(1);
  for (int visit = 0; visit < 2; ++visit) {
    client.send(ShopQueryRequestMessage());
    ASSERT_TRUE(sent<ShopQueryRequestMessage>());
    answer(shop);
    ASSERT_TRUE(gameUI().get(kCCB_Shop)) << visit;
    hear(shop);  // news for the open page
    EXPECT_TRUE(answered(kCCB_Shop)) << visit;
    gameUI().remove(kCCB_Shop);
    director.step(0.1);
  }
}

TEST_F(LateAnswers, LeaveANameThatHeHasTypedMeanwhile) {
  connect();
  const struct {
    Key panel;
    const char *draw, *name;
  } kNames[] = {{kCCB_SelectNamePanel, "reNameMBn", "msgInput"}, {kCCB_ChangeNamePanel, "randomMBn", "account"}};
  for (auto& [panel, draw, name] : kNames) {
    SCOPED_TRACE(panel);
    auto& box = gameUI().add(panel).ui.get<EditBox>(name);
    RandomNameResultMessage drawn;
    drawn.set_name("浪里白条");
    tap(draw);
    answer(drawn);
    EXPECT_EQ(box.text(), "浪里白条");
    tap(draw);
    box.setText("老海狗");
    answer(drawn);
    EXPECT_EQ(box.text(), "老海狗");
    gameUI().removeNow(panel);
  }
}

}  // namespace
