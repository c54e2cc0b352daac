#include "events.h"

#include "../engine/fixture.h"

namespace {

struct NamedEvents : EngineTest {};

TEST_F(NamedEvents, ListenersMayLeaveAndDestroyTheSender) {
  auto events = std::make_unique<legacy::Events>();
  int itself = 0;
  itself = events->add("over", [&](const legacy::Event& event) {
    heard.push_back("once " + std::any_cast<std::string>(event.data));
    events->remove(itself);
    events->remove("over", "skill");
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

}  // namespace
