/*
 * Checks how the older event senders behave when listeners change them in the middle of a
 * delivery. Events is tried with listeners that leave, join and destroy it, TargetEvents with
 * priorities and a listener that ends the round. The last test follows the app's return from the
 * platform to a listener of the battle's centre.
 */
#include "events.h"

#include "../engine/fixture.h"
#include "platform.h"

namespace {

struct NamedEvents : EngineTest {};

TEST_F(NamedEvents, ListenersMayLeaveAndDestroyTheSender) {
  auto events = std::make_unique<legacy::Events>();
  int itself = 0;
  // The id is known only after add returns, so the listener reads it by reference when the event
  // comes.
  itself = events->add("over", [&](const legacy::Event& event) {
    heard.push_back("once " + std::any_cast<std::string>(event.data));
    events->remove(itself);
    events->remove("over", "skill");
    // Joins during the delivery and must wait for the next one, where it destroys the sender; the
    // listener behind it is then not called.
    events->add("over", [&](const legacy::Event&) {
      heard.push_back("added meanwhile");
      events.reset();
    });
    events->add("over", [&](const legacy::Event&) { heard.push_back("of the destroyed"); });
  });
  events->add(
      "over", [&](const legacy::Event&) { heard.push_back("removed"); }, "skill");
  events->add("other", [&](const legacy::Event&) { heard.push_back("other"); });
  events->dispatch(legacy::Event{"over", std::string("data")});
  EXPECT_EQ(takeHeard(), std::vector<std::string>{"once data"});
  events->dispatch("over");
  EXPECT_EQ(takeHeard(), std::vector<std::string>{"added meanwhile"});
}

TEST(TargetEvents, ComeInTheirOrderUntilOneEndsIt) {
  legacy::TargetEvents events;
  std::string heard;
  const auto add = [&](const char* who, int priority, bool goesOn = true) {
    events.addTargetEventListener(
        "hit", who,
        [&heard, who, goesOn](auto&) {
          heard += who;
          return goesOn;
        },
        priority);
  };
  // The pointer serves as the target's identity, so the same variables are used for adding and
  // removing.
  const char *a = "a", *b = "b", *c = "c", *d = "d", *e = "e";
  add(a, 5);
  add(b, 0);
  add(c, 5, false);
  add(d, -1);
  add(e, 5);
  events.dispatchTargetEvent({"miss", {}});
  events.dispatchTargetEvent({"hit", {}});
  // Lower priorities go first and equal ones in order of adding: d, b, a, c. There c returns
  // false, so e is not reached.
  EXPECT_EQ(std::exchange(heard, ""), "dbac");
  events.removeTargetEventListener("hit", c);
  // Removing once more finds nothing and must do no harm.
  events.removeTargetEventListener("hit", c);
  events.addTargetEventListener("hit", &events, [&](auto&) {
    events.removeTargetEventListener("hit", a);  // before its turn
    return true;
  });
  events.dispatchTargetEvent({"hit", {}});
  EXPECT_EQ(std::exchange(heard, ""), "dbe");
  events.removeAllTargetEventListenersForEvent("hit");
  events.dispatchTargetEvent({"hit", {}});
  EXPECT_EQ(heard, "");
}

TEST_F(NamedEvents, TheAppsAbsenceIsTold) {
  legacy::BattleEventCenter fight;
  fight.add(legacy::CommonEvent::ON_ENTER_FOREGROUND, [&](auto&) { heard.push_back("back"); });
  platform().enterBackground();
  platform().enterForeground();
  EXPECT_EQ(takeHeard(), std::vector<std::string>{"back"});
}

}  // namespace
