#include "events.h"

#include "../engine/stage.h"

namespace {

struct NamedEvents : Stage {};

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
  EXPECT_EQ(takeHeard(), Heard{"once data"});
  events->dispatch("over");
  EXPECT_EQ(takeHeard(), Heard{"added meanwhile"});
}

}  // namespace
