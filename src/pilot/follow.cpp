#include "bot.h"

#include <fmt/ranges.h>

#include "data_center.h"
#include "guide.pb.h"
#include "guide/keys.h"
#include "guide/lessons.h"
#include "sight.h"
#include "ui_keys.h"

namespace {

constexpr double kComes = 5;                // seconds until a spotlight has come, if one does
constexpr int kTaps = 2000, kSameTap = 15;  // at most
constexpr int kCalm = 30;                   // taps between two mishaps, more or less

// The first lesson that he hasn't had, by its module; 0: none.
int lessonLeft() {
  const auto& guide = *dataCenter().guideData();
  for (auto& lesson : lessons()) {
    const bool told = lesson.module <= guide.modulestate_size() && guide.modulestate(lesson.module - 1);
    if (!told && !lesson.learned()) return lesson.module;
  }
  return 0;
}

}  // namespace

std::string follow(Pilot& pilot, unsigned seed) {
  Bot bot(pilot, fmt::format("newcomer{}", seed), seed);
  const bool disturbed = seed % 2;
  if (!disturbed) bot.loseAnswer(27);
  bot.goAbroad(seed, 27);
  if (auto wrong = bot.signUp(); !wrong.empty()) return wrong;
  bot.act("server grant 10300003 20");  // more than the lessons need
  std::map<std::string, int> shown;     // so often the same
  Bot::Tries tries;
  double alone = 0;
  bool again = false;  // he has come back to what he couldn't learn, or what a lost link has undone
  for (int taps = 0; taps < kTaps;) {
    if (disturbed && !again && bot.roll(kCalm) == 0) {
      bot.tapDisturbed(spotlight());
      alone = 0;
    }
    if (auto endless = bot.wait(); !endless.empty()) return bot.fail(endless);
    if (layers().back() == kCCB_LoadGamePanel) shown.clear();  // each start may lead him there again
    if (auto* spot = spotlight()) {
      const auto at = middleOf(*spot);
      if (++shown[fmt::format("{} {} {}", fmt::join(layers(), " "), at.x, at.y)] > kSameTap)
        return bot.fail("he is led in circles");
      bot.tap(*spot);
      bot.act("pass .4");
      tries.clear();
      ++taps;
      alone = 0;
    } else if (!layers().empty() && layers().back() == kCCB_FubenDialogPanel) {
      bot.tapAnywhere();
    } else if (alone < kComes) {
      alone += 0.5;
      bot.act("pass .5");
    } else if (layers().back() != kCCB_MainPanel) {
      bot.leave(tries);
      ++taps;
      alone = 0;
    } else {
      const int left = bot.isBarred() ? 0 : lessonLeft();
      if (left && (again || !disturbed)) return bot.fail(fmt::format("nobody leads him on to lesson {}", left));
      if (!left && !bot.isBarred()) return lookAnew(bot);
      if (std::exchange(again, true)) return "";
      bot.act("restart");  // he is led on, but not for ever
      alone = 0;
    }
  }
  return bot.fail("the tutorial has no end");
}
