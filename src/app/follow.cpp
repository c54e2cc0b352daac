#include "crowd.h"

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

// The first lesson that he hasn't had, by its module; 0: none. A chapter's chest comes when he has come that far.
int lessonLeft() {
  const auto& guide = *dataCenter().guideData();
  for (auto& lesson : lessons()) {
    const bool told = lesson.module <= guide.modulestate_size() && guide.modulestate(lesson.module - 1);
    if (!told && !lesson.learned() && lesson.module != kChestGuide) return lesson.module;
  }
  return 0;
}

}  // namespace

std::string follow(Pilot& pilot, unsigned seed) {
  Player player(pilot, fmt::format("newcomer{}", seed), seed);
  const bool disturbed = seed % 2;
  if (auto wrong = player.signUp(); !wrong.empty()) return wrong;
  std::map<std::string, int> shown;  // so often the same
  Player::Tries tries;
  double alone = 0;
  for (int taps = 0; taps < kTaps;) {
    if (disturbed && player.roll(kCalm) == 0) {
      player.isDisturbed(spotlight());
      alone = 0;
    }
    if (auto endless = player.wait(); !endless.empty()) return player.fail(endless);
    if (auto* spot = spotlight()) {
      const auto at = middleOf(*spot);
      if (++shown[fmt::format("{} {} {}", fmt::join(layers(), " "), at.x, at.y)] > kSameTap)
        return player.fail("he is led in circles");
      player.tap(*spot);
      player.act("pass .4");
      tries.clear();
      ++taps;
      alone = 0;
    } else if (!layers().empty() && layers().back() == kCCB_FubenDialogPanel) {
      player.tapAnywhere();
    } else if (alone < kComes) {
      alone += 0.5;
      player.act("pass .5");
    } else if (layers().back() != kCCB_MainPanel) {
      player.leave(tries);
      ++taps;
      alone = 0;
    } else if (const int left = lessonLeft()) {
      return player.fail(fmt::format("nobody leads him on to lesson {}", left));
    } else {
      return lookAnew(player);
    }
  }
  return player.fail("the tutorial has no end");
}
