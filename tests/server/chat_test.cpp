// Talk and friends on the practice server.
#include "fixture.h"

namespace {

struct TalkServer : PracticeTest {
  TalkServer() { useWorld(); }
  static TalkRequestMessage line(int type, const std::string& text, const std::string& to = "") {
    TalkRequestMessage talk;
    talk.set_type(type);
    talk.set_msg(text);
    talk.set_toplayername(to);
    return talk;
  }
};

TEST_F(TalkServer, CaptainsAnswerUnlessTheyAreBlocked) {
  auto me = play();
  EXPECT_EQ(me->ask<TalkResultMessage>(line(3, "你好", "没有这个人")).retstate(), 1);
  EXPECT_EQ(me->ask<TalkResultMessage>(line(3, std::string(100, 'a'), "鹿野")).retstate(), 3);
  EXPECT_EQ(me->ask<TalkResultMessage>(line(3, "你好", "鹿野")).retstate(), 0);
  server->command("clock +10");
  const auto reply = me->await<TalkResultMessage>();
  ASSERT_EQ(reply.msgitem_size(), 1);
  EXPECT_EQ(reply.msgitem(0).fromplayername(), "鹿野");
  TalkAddToBlackRequestMessage block;
  block.set_playeruid(reply.msgitem(0).fromplayeruid());
  me->ask<TalkAddToBlackResultMessage>(block);
  EXPECT_EQ(me->await<TalkBlackQueryResultMessage>().blackitem_size(), 1) << "for a list that is open";
  EXPECT_EQ(me->ask<TalkResultMessage>(line(3, "你好", "鹿野")).retstate(), 6);
}

TEST_F(TalkServer, SoupIsTakenAsOftenAsADayAllows) {
  auto me = play();
  server->command("friends 30");
  const auto soup = me->ask<FriendTiliQueryResultMessage>(FriendTiliQueryRequestMessage());
  ASSERT_EQ(soup.tilifrieds_size(), 30);
  for (int i = 0; i < 21; ++i) {
    FriendTiliDrawRequestMessage take;
    take.set_playeruid(soup.tilifrieds(i).playeruid());
    if (i < 20) me->ask<FriendTiliDrawResultMessage>(take);
    else EXPECT_EQ(me->ask<ErrorMessage>(take).msg(), "今天领取的次数已经用完");
  }
  EXPECT_EQ(me->ask<FriendTiliQueryResultMessage>(FriendTiliQueryRequestMessage()).tilifrieds_size(), 10);
}

TEST_F(TalkServer, TenLinesToEverybodyAreFree) {
  auto me = play();
  for (int i = 0; i < 10; ++i) {
    if (i % 5 == 0) server->command("clock +10");
    EXPECT_EQ(me->ask<TalkResultMessage>(line(1, "大家好")).retstate(), 0);
  }
  EXPECT_TRUE(me->ask<TalkQueryResultMessage>(TalkQueryRequestMessage()).nextwoldtalkcharge());
}

}  // namespace
