// Feeding, rising, talents and the captain, against the practice server: what a screen foretells is what comes.
#include "fixture.h"

#include "cardpro.pb.h"
#include "equip.pb.h"
#include "fb.pb.h"
#include "item.pb.h"
#include "heroes/CardLevelUpPanel.h"
#include "raise/forecast.h"
#include "raise/keys.h"
#include "heroes/raise.h"
#include "server/answers.h"
#include "server/deeds.h"
#include "server/goods.h"
#include "server/world.h"
#include "zhenrong.pb.h"

namespace {

class RaiseTest : public RoomTest {
 protected:
  PracticeOptions options;
  practice::World world{options};
  practice::Player player{world, 1};

  RaiseTest() {
    player.role() = role;
    player.role().set_level(60);
    player.role().set_coin(2'000'000'000);
    player.role().set_diamond(100'000);
    client.connect([this](std::string_view frame) {
      std::string bytes(frame);
      for (auto& request : decodeFrames(bytes).messages)
        for (auto& answer : practice::respond(request, player)) {
          const uint32_t id = messageId(*answer);
          if (id == messageId<LoadPlayerResultMessage>())
            dataCenter().setRoleBaseInfo(player.role());  // without a main screen
          else client.receive(encodeFrame(id, uint32_t(headSid(*answer)), answer->SerializeAsString()));
        }
    });
    know();
  }
  ~RaiseTest() override { gameUI().clear(true); }  // as the game does, while everything that screens tell is there
  // The client learns of everything anew.
  void know() {
    player.takePushes();
    dataCenter().setRoleBaseInfo(player.role());
    dataCenter().setCardBagData(player.of<CardBagQueryResultMessage>().cards());
    dataCenter().setBeibaoData(player.of<EquipBagQueryResultMessage>().equips());
    dataCenter().setBaoguoData(player.of<ItemBagQueryResultMessage>().items());
    dataCenter().setCardDebrisData(player.of<CardSuipianBagQueryResultMessage>().cardsuipian());
  }
  std::shared_ptr<OneCardItem> join(int id, int level = 60, int quality = 0) {
    auto& card = *player.of<CardBagQueryResultMessage>().add_cards();
    card = practice::makeCard(player, id, quality, level);
    know();
    return dataCenter().cardBagData().find(card.carduid());
  }
  std::shared_ptr<OneCardItem> now(const std::shared_ptr<OneCardItem>& card) {
    return dataCenter().cardBagData().find(card->carduid());
  }
  template <class M> void ask(M request) {
    client.send(request);
    settle();
  }
  // Messages are handed on in their order, so whatever follows the last answer has come with the next one.
  void settle() {
    director.step(0.05);
    client.send(ItemBagQueryRequestMessage());
    until([this] { return !client.waiting(); });
  }
  template <class M> void askFor(const std::shared_ptr<OneCardItem>& card) {
    M request;
    request.set_carduid(card->carduid());
    ask(request);
  }
  // Enough of everything that the next step takes.
  void provide(const Rise& rise) {
    for (auto& one : rise.materials) practice::grant(player, one.id, one.need);
    player.takePushes();
  }
};

TEST_F(RaiseTest, WhatARiseForetellsIsWhatComes) {
  int steps = 0;
  for (const Row hero : config().cardinfo()) {
    if (hero.num("cardType") != 2) continue;
    auto card = join(hero.id(), 40 + hero.id() % 21);
    practice::grant(player, 10110001 + 10 * (hero.id() % 7 + 1));  // gear that adds to him
    auto& worn = *player.of<EquipBagQueryResultMessage>().mutable_equips()->rbegin();
    worn.set_onwhichcard(card->carduid());
    worn.set_pos(1);
    worn.set_level(1 + hero.id() % 30);
    auto& own = practice::hero(player, card->carduid());
    own.set_talentb(11200002);
    own.set_talentc(11200004);  // in percent
    practice::changed(player, own);
    know();
    card = now(card);
    own.set_cardlevel(60);
    practice::changed(player, own);
    know();
    card = now(card);
    for (Rise rise = riseOf(*card); !rise.highest; rise = riseOf(*card), ++steps) {
      provide(rise);
      rise.inStage ? askFor<CardStageUpRequestMessage>(card) : askFor<CardGradeUpRequestMessage>(card);
      card = now(card);
      const auto& told = card->fightdatainfo();
      ASSERT_EQ(std::tuple(card->colorid(), card->stage(), told.hplimit(), told.gongjili()),
                std::tuple(rise.color, rise.stage, rise.hp, rise.attack))
          << hero.text("cardName") << " to " << rise.target;
    }
  }
  EXPECT_GT(steps, 300);
}

TEST_F(RaiseTest, WhatFeedingForetellsIsWhatComes) {
  struct {
    int captain, level, exp;
    std::array<int, 3> bowls;
  } const cases[] = {
      {60, 1, 0, {1, 0, 0}},   {60, 1, 0, {0, 0, 1}},  {60, 10, 37, {3, 2, 1}}, {12, 11, 100, {0, 0, 9}},
      {12, 12, 0, {90, 0, 0}}, {12, 15, 5, {5, 0, 0}}, {60, 58, 0, {0, 0, 30}}, {60, 59, 1, {400, 0, 0}},
      {59, 58, 0, {0, 90, 0}}, {60, 60, 0, {1, 1, 1}}, {60, 1, 0, {0, 0, 900}},
  };
  for (auto& one : cases) {
    player.role().set_level(one.captain);
    auto card = join(10000001, one.level);
    practice::hero(player, card->carduid()).set_exp(one.exp);
    Progress progress{one.level, one.exp};
    CardProRequestMessage request;
    request.set_carduid(card->carduid());
    request.set_xiaojingyandannum(one.bowls[0]);
    request.set_zhongjingyandannum(one.bowls[1]);
    request.set_dajingyandannum(one.bowls[2]);
    for (int kind = 0; kind < 3; ++kind) {
      const int id = 10300004 + kind, count = one.bowls[size_t(kind)];
      practice::grant(player, id, count);
      for (int i = 0; i < count; ++i) progress = fed(progress, config().wupingConfig()[id].num("number"), one.captain);
    }
    know();
    ask(request);
    card = now(card);
    EXPECT_EQ(std::pair(card->cardlevel(), card->exp()), std::pair(progress.level, int(progress.exp)))
        << one.level << " fed " << one.bowls[0] << " " << one.bowls[1] << " " << one.bowls[2];
  }
}

struct FeedingTest : RaiseTest {
  std::shared_ptr<OneCardItem> card;
  void open(int bowls) {
    practice::grant(player, 10300004, bowls);
    card = join(10000001, 5);
    openLevelUp(card);
    director.step(0.05);
  }
  Point bowl() const {
    const auto box = shown("itemFUp1Spr")->screenBox();
    return {box.x + box.width / 2, box.y + box.height / 2};
  }
  void hold(double seconds) {
    director.touches.began(bowl());
    for (int frames = int(std::lround(seconds / 0.05)); frames > 0; --frames) director.step(0.05);
    director.touches.ended(bowl());
    director.step(0);
  }
};

TEST_F(FeedingTest, OneAtOnceThenTwentyASecondWhileHeld) {
  open(30);
  hold(0);
  EXPECT_EQ(text("itemCount1TTF"), "x29");
  hold(0.5);
  EXPECT_EQ(text("itemCount1TTF"), "x18");
  director.step(1);
  EXPECT_EQ(text("itemCount1TTF"), "x18");
  const int level = card->cardlevel(), exp = card->exp();
  tap("closeMBn");
  settle();
  EXPECT_EQ(practice::owned(player, 10300004), 18);
  EXPECT_EQ(practice::countedToday(player, practice::deed::fedHero), 12);  // each bowl, though they came together
  EXPECT_EQ(std::pair(now(card)->cardlevel(), now(card)->exp()), std::pair(level, exp));
}

TEST_F(FeedingTest, StopsAtTheCaptainsLevel) {
  player.role().set_level(6);
  know();
  open(900);
  EXPECT_FALSE(shown("经验已满，英雄等级不能超过战队等级！"));
  hold(3);
  EXPECT_TRUE(shown("经验已满，英雄等级不能超过战队等级！"));
  tap("确定");
  director.step(0.5);
  const auto left = text("itemCount1TTF");
  hold(1);
  EXPECT_TRUE(shown("经验已满，英雄等级不能超过战队等级！"));
  EXPECT_EQ(text("itemCount1TTF"), left);
}

TEST_F(FeedingTest, AChangedBagNeitherGivesBackNorForgetsWhatWasFed) {
  open(3);
  hold(0.05);
  const int exp = card->exp();
  ASSERT_EQ(text("itemCount1TTF"), "x1");
  practice::changed(player, practice::hero(player, card->carduid()));
  practice::grant(player, 10300005);
  ask(CardSuipianBagQueryRequestMessage());  // the changes follow any answer
  EXPECT_EQ(text("itemCount1TTF"), "x1");
  EXPECT_EQ(now(card)->exp(), exp);
  hold(0.5);
  EXPECT_EQ(text("itemCount1TTF"), "x0");
  EXPECT_TRUE(shown("小经验鱼汤已经用完!"));
}

TEST_F(FeedingTest, WhoCouldNotBeFedIsAsHungryAsBefore) {
  open(3);
  hold(0.05);
  ASSERT_GT(card->exp(), 0);
  practice::pay(player, 10300004, 3);  // the client doesn't know yet
  tap("closeMBn");
  settle();
  CardProResultMessage refused;
  refused.set_state(1);
  refused.set_carduid(card->carduid());
  hear(refused);
  settle();
  EXPECT_EQ(now(card)->exp(), 0);
}

TEST_F(RaiseTest, ARefusedRiseCanBeTriedAgain) {
  auto card = join(10000001, 60);
  const auto rise = riseOf(*card);
  provide(rise);
  know();
  openRise(card = now(card));
  player.role().set_coin(0);  // the client doesn't know yet
  tap("jhMBn");
  settle();
  EXPECT_EQ(now(card)->colorid(), 2);
  EXPECT_FALSE(gameUI().get(kCCB_StageUpPanel));
  player.role().set_coin(1'000'000);
  if (shown("确定")) tap("确定");
  know();
  tap("jhMBn");
  settle();
  EXPECT_EQ(now(card)->colorid(), 3);
  EXPECT_TRUE(gameUI().get(kCCB_StageUpPanel));
}

TEST_F(RaiseTest, ARiseMayNeedNoGear) {
  auto card = join(10000001, 60);
  table("cardGradeUpConfig", fmt::format(R"({{"{}_{}": {{"needEquips": []}}}})", card->cardid(), card->colorid()));
  for (const Row piece :
       world.tables.row("cardGradeUpConfig", fmt::format("{}_{}", card->cardid(), card->colorid())).rows("needEquips"))
    practice::grant(player, piece.num());  // this server wants them
  openRise(card);
  tap("jhMBn");
  settle();
  EXPECT_TRUE(gameUI().get(kCCB_StageUpPanel));
}

TEST_F(RaiseTest, ACaptainRebornKeepsAllButHisTalents) {
  const auto awaken = [&](int id) {
    CaptainAwakenBuildRequestMessage request;
    request.set_cardid(id);
    ask(request);
    return dataCenter().cardBagData().find(id);
  };
  const auto first = awaken(10000211);
  ASSERT_TRUE(first);
  auto& card = practice::hero(player, first->carduid());
  card.set_cardlevel(50);
  card.set_colorid(4);
  card.set_stage(5);
  card.set_talentb(11200001);
  const auto again = awaken(10000232);
  ASSERT_TRUE(again);
  EXPECT_EQ(std::tuple(again->carduid(), again->cardlevel(), again->stage(), again->talentb()),
            std::tuple(first->carduid(), 50, 5, 0));
  EXPECT_EQ(player.role().diamond(), 100'000 - 500 - 300);
  EXPECT_FALSE(awaken(10000299));
}

TEST_F(RaiseTest, TalentsOfOthersAreOnlyLookedAt) {
  auto card = join(10000001, 60, 4);
  card->set_stage(4);
  openTalents(card, Talents::look);
  tap("talentIcon41Nod");
  EXPECT_FALSE(shown("确定"));
  EXPECT_FALSE(shown("resetTalentMBn"));
  EXPECT_FALSE(shown("jjMBn"));
}

}  // namespace
