/*
 * Takes battle cards through falls, revivals, movements and states, and checks where the slots
 * lie. card() puts a card with 100 hit points into the director's scene; a test then calls it
 * directly and lets time pass, since a fall or a state shows its full effect only after a while.
 * The slots need no card, only a director.
 */
#include "fixture.h"
#include "slots.h"

namespace {

class Cards : public BattleTest {
 protected:
  Cards() {
    skeletons().load("armature/CardAction/xiangmudongzuo2.json");
    for (auto* sheet : {"card/card_frame/card_frame.plist", "skill/effect/poison/poison.plist"})
      sheetRegistry().addPlistToCache(sheet);
  }
  std::shared_ptr<Card> card(int id, int slot = 1) {
    auto card = std::make_shared<Card>(FightCard{.cardID = id, .pos = slot, .hp = 100, .hpLimit = 100, .rageLimit = 5},
                                       slot, false);
    director.scene()->addChild(card->node().shared());
    return card;
  }
};

TEST_F(Cards, TheTwoLivedFallsGetsUpAndFallsForGood) {
  const int skill = config().cardinfo()[10000001].num("passive");  // says who has two lives
  // Gives two lives to the skill that the hero's row names; the other card must die at once.
  files().write("upd/config/passiveSkill.json", fmt::format(R"({{"{}": {{"lives": 2}}}})", skill));
  auto hero = card(10000001), other = card(10000031);
  other->setHP(0);
  EXPECT_TRUE(other->dead());
  hero->setHP(0);
  // The first fall hides it without making it dead; only the second, after the revival, is final.
  EXPECT_FALSE(hero->dead());
  pass(1);
  EXPECT_FALSE(hero->node().visible());
  hero->setCardPeoVisible(true);  // a revival shows it before its hit points come
  hero->setHP(30);
  pass(1);
  EXPECT_TRUE(hero->node().visible());
  hero->setHP(0);
  EXPECT_TRUE(hero->dead());
  pass(1);
  hero->setCardPeoVisible(true);  // as a cast does with its attacker
  EXPECT_FALSE(hero->node().visible());
}

TEST_F(Cards, WithoutPassiveSkillsOneHeroHasTwoLives) {
  // Neither row names a passive skill, so the number 10000001 alone decides.
  files().write("upd/config/cardInfo.json", R"({"10000001": {"resourceID": "a"}, "10000031": {"resourceID": "b"}})");
  for (int id : {10000001, 10000031}) {
    auto hero = card(id);
    hero->setHP(0);
    EXPECT_EQ(hero->dead(), id == 10000001);
  }
}

TEST_F(Cards, EveryMovementsEndIsToldOnceAlsoWhenAnotherReplacesIt) {
  auto hero = card(10000001);
  int ends = 0;
  hero->playStudioAction(kCardActionType_BeAttacked, [&] { ++ends; });
  EXPECT_FALSE(hero->isOver());
  hero->addBuff(21);  // its golden frame must wait
  // Replaces the first movement before any time has passed. The end of that one must still be
  // told, and not a second time when the new one is over.
  hero->playStudioAction(kCardActionType_Dead, {}, true);
  pass(2);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(hero->isOver());
}

TEST_F(Cards, StatesShowOnceAndGoWithoutATrace) {
  auto hero = card(10000001);
  const float size = hero->node().scale();
  const auto before = Node::alive();
  // One state is added twice, and the scale and the count of nodes below must not show it.
  for (int buff : {7, 22, 21, 5, 20010004, 20010004}) hero->addBuff(buff);
  pass(0.5);
  EXPECT_FLOAT_EQ(hero->node().scale(), size * 0.8f);
  EXPECT_EQ(Node::alive(), before + 1);
  // 0 takes off all states at once, and scale, nodes and opacity must be as before.
  hero->removeBuff(0);
  pass(0.1);
  EXPECT_FLOAT_EQ(hero->node().scale(), size);
  EXPECT_EQ(Node::alive(), before);
  auto* body = dynamic_cast<Skeleton*>(hero->node().children().front().get());
  ASSERT_TRUE(body);
  EXPECT_EQ(body->bone("cardSprBone")->opacity(), 255);
  EXPECT_EQ(body->bone("goldBone")->opacity(), 0);
}

TEST(Slots, FaceEachOther) {
  Director director({640, 960});
  // The enemy's slots are the player's turned about the middle: x adds up to 640 and y to 995, as
  // 142 + 498 and 338 + 657 for 1 and -1. On either side the row with the smaller y has the
  // greater depth.
  const struct {
    int slot;
    Point at;
    int depth;
  } places[] = {{1, {142, 338}, -2},  {2, {320, 338}, -2},  {4, {142, 150}, -1},
                {-1, {498, 657}, -1}, {-2, {320, 657}, -1}, {-4, {498, 845}, -2}};
  for (auto& [slot, at, depth] : places) {
    EXPECT_EQ(slots::positionOf(slot), at) << slot;
    EXPECT_EQ(slots::depthOf(slot), depth) << slot;
  }
}

}  // namespace
