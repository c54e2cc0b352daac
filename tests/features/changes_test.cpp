// What the player changes, and the open page that shows it: it asks again, since no server must tell by itself.
#include "chat/keys.h"
#include "escort/EscortClr.h"
#include "fixture.h"
#include "gonghui.pb.h"
#include "guild/keys.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "navigation.pb.h"
#include "rob.pb.h"
#include "rob/keys.h"
#include "talk.pb.h"
#include "war/keys.h"

namespace {

struct Changes : RoomTest {
  Changes() { connect(); }

  template <class Question, class Shown, class... Changed> void renew(Key page) {
    SCOPED_TRACE(page);
    gameUI().openOrGet(page);
    client.send(Question());
    ASSERT_TRUE(sent<Question>());
    answer(Shown());
    (asks<Question, Shown, Changed>(), ...);
    gameUI().removeNow(page);
  }

 private:
  template <class Question, class Shown, class Changed> void asks() {
    hear(Changed());
    EXPECT_TRUE(sent<Question>()) << Changed().GetTypeName();
    answer(Shown());
  }
};

TEST_F(Changes, AreAskedForByTheOpenPage) {
  renew<ProduceQueryRequestMessage, ProduceQueryResultMessage, ProduceResultMessage, ProduceTimeReduceResultMessage,
        MakeFormationResultMessage, BackFormationResultMessage, CardReviveResultMessage>(kCCB_FormationItem);
  renew<TechQueryRequestMessage, TechQueryResultMessage, TechLevelUpResultMessage, TechTimeReduceResultMessage>(
      kCCB_TechItem);
  hear(TechLevelUpResultMessage());
  EXPECT_TRUE(isSilent()) << "though nobody looks";
  renew<HallQueryRequestMessage, HallQueryResultMessage, FormationToHallResultMessage>(kCCB_HallItem);
  renew<TalkBlackQueryRequestMessage, TalkBlackQueryResultMessage, TalkAddToBlackResultMessage,
        TalkDismissFromBlackResultMessage>(kCCB_FriendItem);
  renew<GHQueryRequestMessage, GHQueryResultMessage, GHCreateResultMessage>(kCCB_NoHaveGonghuiItem);
  renew<RobQueryRequestMessage, RobQueryResultMessage, TakeBoxInProtectedResultMessage>(kCCB_RobItem);
}

TEST_F(Changes, AShipThatHasLeftIsSeenOnItsRoute) {
  role.set_level(40);
  dataCenter().setRoleBaseInfo(role);
  auto& escorts = room<EscortClr>();
  NavQueryResultMessage sea;
  sea.set_goodsid(1);
  sea.set_routetype(1);
  escorts.queryNavDataAndOpenPanel();
  ASSERT_TRUE(sent<NavQueryRequestMessage>());
  answer(sea);
  ASSERT_TRUE(gameUI().get(kItem_Navigation));

  escorts.start();
  ASSERT_TRUE(sent<NavHusongStartRequestMessage>());
  answer(NavHusongStartResultMessage());
  ASSERT_TRUE(sent<NavQueryRequestMessage>());
  auto& ship = *sea.add_navitems();
  ship.set_husongid("7");
  ship.set_routetype(1);
  ship.add_navplayer()->set_playeruid(role.playeruid());
  answer(sea);
  EXPECT_TRUE(gameUI().get(kItem_NavigationLine));

  escorts.drop(ship);
  EXPECT_EQ(sent<NavDropRequestMessage>()->husongid(), "7");
  answer(NavDropResultMessage());
  ASSERT_TRUE(sent<NavQueryRequestMessage>());
  sea.clear_navitems();
  answer(sea);
  EXPECT_FALSE(gameUI().get(kItem_NavigationLine));
}

}  // namespace
