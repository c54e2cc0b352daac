// How a record is played: casts that end at any moment or never, pause, skip, and records that say impossible things.
#include <google/protobuf/util/message_differencer.h>

#include "fixture.h"

namespace {

using netmessage::fight_pb::HurtDetail;

// A cast that ends when the test says so.
struct Held : SkillPlayer {
  // Takes over the cast's arguments so that end() can still play them long after the driver asked
  // for the cast.
  explicit Held(CastArgs args) : args(std::move(args)) {}
  // Only keeps the callback. As nothing calls it here, the driver sees a cast that is still
  // running until end() is called.
  void run(std::function<void()> over) override { onOver = std::move(over); }
  void abort() override { aborted = true; }
  // Needs run() first, since onOver is empty until then. Arguments and callback are kept, so a
  // test can call this twice and check that the second end counts for nothing. The step of 0
  // seconds gives the driver a frame to react in without moving the clock.
  void end() {
    InstantCast(args).run(onOver);
    director().step(0);
  }
  CastArgs args;
  std::function<void()> onOver;
  bool aborted = false;
};

class Driver : public BattleTest {
 protected:
  // One record, shared by pointer. `record` refers to the same object, so what a test changes
  // through it before begin() is what gets sent. It is initialised from `records` and has to be
  // declared after it.
  Records<FightRecordResult> records{std::make_shared<FightRecordResult>()};
  FightRecordResult& record = *records[0];
  std::vector<std::shared_ptr<Held>> held;

  Driver() {
    battleHandler_.createCast = [](Battlefield&, CastArgs args) {
      return std::make_unique<InstantCast>(std::move(args));
    };
    record.set_winpos(1);
    // The sign of the slot chooses the side: 1 and 2 go to the player's list, -1 and -2 to the
    // enemy's. All four start with 100 of 100 hit points.
    for (int slot : {1, 2, -1, -2}) {
      auto& card = *(slot > 0 ? record.add_selfcardinfo() : record.add_othercardinfo());
      card.set_cardid(10000001);
      card.set_pos(slot);
      card.set_hp(100);
      card.set_hplimit(100);
    }
  }
  // From here on casts stay open until the test ends them. The driver owns a Handle, while the
  // test shares the Held behind it and can therefore end a cast that the driver has already
  // dropped. Each cast that is created adds one entry, so held.size() tells how many have begun.
  void hold() {
    struct Handle : SkillPlayer {
      explicit Handle(std::shared_ptr<Held> held) : held(std::move(held)) {}
      void run(std::function<void()> over) override { held->run(std::move(over)); }
      void abort() override { held->abort(); }
      std::shared_ptr<Held> held;
    };
    battleHandler_.createCast = [this](Battlefield&, CastArgs args) {
      return std::make_unique<Handle>(held.emplace_back(std::make_shared<Held>(std::move(args))));
    };
  }
  // Adds a cast to round 0, creating that round on first use. `hp` is what the target has
  // afterwards, not the damage: 0 kills it, 50 leaves it half. The attacker keeps 100 unless the
  // test changes the returned detail.
  HurtDetail& cast(int attacker, int attacked, int hp) {
    auto& round = record.hurtround().empty() ? *record.add_hurtround() : *record.mutable_hurtround(0);
    auto& detail = *round.add_hurtdetail();
    detail.set_skillid(10210001);
    detail.set_attacker(attacker);
    detail.set_show(true);
    detail.set_currenthp(100);
    detail.set_currenthplimit(100);
    auto& hurt = *detail.add_hurt();
    hurt.set_attacked(attacked);
    hurt.set_currenthp(hp);
    hurt.set_currenthplimit(100);
    return detail;
  }
  void beginPlaying() {
    begin(kBattle_Guozhan, records);
    pass(5);
  }
};

// An InstantCast may call back before run() returns. A driver that began the next cast inside that
// callback would nest 5000 calls deep here.
TEST_F(Driver, ThousandsOfCastsMayEndWhileTheyStart) {
  for (int i = 0; i < 5000; ++i) cast(1, -1, 50);
  begin(kBattle_Guozhan, records);
  toTheEnd();
  EXPECT_EQ(count("after"), 5000);
}

TEST_F(Driver, ACastThatNeverEndsIsEndedWithItsOutcome) {
  hold();
  cast(1, -1, 0);
  cast(1, -2, 30);
  beginPlaying();
  ASSERT_EQ(held.size(), 1u);
  // That is 930 frames. By then the driver has to have given up on the first cast, applied its
  // outcome, which is the death of -1, and begun the second.
  pass(31);
  ASSERT_EQ(held.size(), 2u);
  EXPECT_EQ(count("death -1"), 1);
  held[0]->end();  // too late
  EXPECT_EQ(held.size(), 2u);
  held[1]->end();
  held[1]->end();  // and once more
  EXPECT_EQ(count("after"), 2);
  toTheEnd();
}

// Its blows come one after the other; a duel may take far longer than any other cast.
TEST_F(Driver, ALongDuelIsFoughtToItsEnd) {
  battleHandler_.createCast = createSkill;
  auto& duel = cast(1, -1, 50);
  duel.set_skillid(10200044);
  duel.set_skilltype(1);
  auto& blows = *duel.mutable_hurt(0)->add_hurtresult();
  blows.set_hurttype(25);
  // Each round adds a blow and an answer to it, so 14 rounds make a duel of 28 strikes.
  for (int i = 0; i < 14; ++i) {
    blows.add_hurtvalue(1);
    blows.add_reserve(1);
  }
  begin(kBattle_Guozhan, records);
  toTheEnd();
  // toTheEnd() would also succeed if the driver had cut the duel short. Only the log tells the two
  // apart.
  EXPECT_THAT(logging::recent(), testing::Not(testing::Contains(testing::HasSubstr("did not end"))));
}

TEST_F(Driver, AnEndDuringAPauseCountsWhenTheFightGoesOn) {
  hold();
  cast(1, -1, 50);
  cast(1, -1, 40);
  beginPlaying();
  battleHandler().playing()->pauseGame();
  // The end arrives while the game is paused and must be remembered: a second later there is still
  // one cast. resumeGame() then has to begin the second by itself, as no frame is stepped before
  // the check.
  held[0]->end();
  pass(1);
  EXPECT_EQ(held.size(), 1u);
  battleHandler().playing()->resumeGame();
  EXPECT_EQ(held.size(), 2u);
}

TEST_F(Driver, SkippingBringsWhatTheRecordEndsWith) {
  hold();
  cast(1, -1, 0);
  cast(-2, 1, 0);
  cast(1, 1, 60);  // revived
  auto& suicide = cast(2, -2, 20);
  // The attacker's own hit points are set to 0, so card 2 dies of its own cast. With -1 killed and
  // 1 brought back to 60, exactly two deaths remain for the skip to report.
  suicide.set_currenthp(0);
  beginPlaying();
  battleHandler().playing()->skipGame();
  EXPECT_TRUE(held[0]->aborted) << "nothing goes on behind the result";
  EXPECT_EQ(count("death"), 2);
  EXPECT_EQ(count("death -1") + count("death 2"), 2);
  held[0]->end();  // too late
  toTheEnd();
  EXPECT_EQ(held.size(), 1u);
  EXPECT_EQ(events.back(), "clear");
}

TEST_F(Driver, ARecordIsTakenOnlyWhenOneIsDue) {
  receive(record);  // no fight was asked for
  pass(0.1);
  EXPECT_FALSE(battleHandler().isInBattle());
  cast(1, -1, 50);
  begin(kBattle_Guozhan, records);
  // begin() clears the events, so the single "record" counted below is the one that belongs to the
  // fight. This extra one must neither be played nor be stored as a second wave.
  receive(record);  // one is on already
  toTheEnd();
  EXPECT_EQ(count("record"), 1);
  EXPECT_EQ(battleHandler().last->waves.size(), 1u);
}

TEST_F(Driver, WhatTheRecordCannotMeanIsLeftOut) {
  record.mutable_othercardinfo(1)->set_pos(7);
  record.mutable_othercardinfo(0)->set_cardid(5);
  record.add_othercardinfo()->set_pos(INT_MIN);
  // No card of the record stands at 9 or -7, and of the four casts only three are played. The next
  // one has an unknown skill and shows up in the trace as 10200001_0 instead.
  cast(9, -7, 50);
  cast(-1, 1, 50).set_skillid(99);
  cast(1, -1, 50).set_skilltype(2);  // the stored record keeps it
  // INT_MIN has no positive counterpart in an int, so it catches code that negates a slot or takes
  // its absolute value.
  cast(INT_MIN, -1, -20);
  record.add_hurtround();
  // Copied after the last change, to compare with the wave the client has stored. Leaving things
  // out is for the playing only and must not alter that wave.
  const auto before = record;
  begin(kBattle_Guozhan, records);
  toTheEnd();
  EXPECT_EQ(count("after"), 3);
  EXPECT_EQ(count("cast round 0 by -1 10200001_0"), 1);
  EXPECT_EQ(count("death -1"), 1);  // hit points below 0 are none
  EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(before, *battleHandler().last->waves[0]));
}

// Numbers changed at random, entries doubled, dropped and swapped: every such record ends, with the real casts.
void mutate(Message& message, std::mt19937& random) {
  static constexpr int numbers[] = {0, 1, -1, 2, 3, 7, -6, 25, 100, 10200044, 10000031, INT_MAX, INT_MIN};
  auto* reflection = message.GetReflection();
  // Gives 0 to n - 1, so odds(40) == 0 is a chance of one in forty.
  const auto odds = [&](int n) { return int(random() % unsigned(n)); };
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    auto* field = message.GetDescriptor()->field(i);
    const bool isNumber = field->cpp_type() == field->CPPTYPE_INT32;
    if (isNumber && !field->is_repeated() && odds(40) == 0)
      reflection->SetInt32(&message, field, numbers[odds(std::size(numbers))]);
    if (!field->is_repeated()) continue;
    const int size = reflection->FieldSize(message, field);
    if (isNumber && odds(20) == 0) reflection->AddInt32(&message, field, numbers[odds(std::size(numbers))]);
    if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
    for (int n = 0; n < size; ++n) mutate(*reflection->MutableRepeatedMessage(&message, field, n), random);
    if (size > 1 && odds(10) == 0) reflection->SwapElements(&message, field, odds(size), odds(size));
    if (size > 0 && odds(30) == 0) reflection->RemoveLast(&message, field);
    else if (size > 0 && odds(30) == 0) {
      // The two draws may pick different entries. That does no harm, as New() takes only the type
      // from the first, which all entries of a field share.
      std::unique_ptr<Message> twice(reflection->GetRepeatedMessage(message, field, odds(size)).New());
      twice->CopyFrom(reflection->GetRepeatedMessage(message, field, odds(size)));
      // The message takes ownership of the pointer, hence the release().
      reflection->AddAllocatedMessage(&message, field, twice.release());
    }
  }
}

TEST_F(Driver, EveryRecordEnds) {
  battleHandler_.createCast = createSkill;
  player(30, 5);
  Crew crew(everyKind);
  const auto whole = crew.meets(practice::strangers(crew.player, 24));
  std::mt19937 random(7);
  for (int n = 0; n < 60; ++n) {
    SCOPED_TRACE(n);
    // Every round spoils a fresh copy, so changes don't add up from one round to the next. With
    // the fixed seed a round that fails can be played again.
    auto spoilt = std::make_shared<FightRecordResult>(*whole);
    mutate(*spoilt, random);
    begin(n % 3 ? kBattle_Guozhan : 10700008, {spoilt, spoilt});  // the stage has two waves
    toTheEnd();
    battleHandler().leave();
  }
}

}  // namespace
