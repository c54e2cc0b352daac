#include "clock.h"

#include <gtest/gtest.h>

namespace {

// Clocks go forward at 02:00 on 31 March 2024 (to 03:00) and back at 03:00 on 27 October.
class Berlin : public Clock {
  std::tm local(int64_t seconds) const override {
    const std::time_t t = seconds + (seconds >= 1711846800 && seconds < 1729990800 ? 7200 : 3600);
    std::tm fields{};
    gmtime_r(&t, &fields);
    return fields;
  }
};

struct Restore {
  ~Restore() { setWallClock(nullptr); }
};

}  // namespace

TEST(Calendar, OverflowIsNormalised) {
  Restore restore;
  setWallClock(std::make_shared<TestClock>());
  constexpr auto pattern = "%Y年%m月%d日 %H:%M";
  EXPECT_EQ(dateText(pattern, timeOf(2024, 2, 28, 24, 60, 60)), "2024年02月29日 01:01");
  EXPECT_EQ(dateText("%x %H:%M:%S", timeOf(2023, 12, 32)), "01/01/24 00:00:00");
}

TEST(Calendar, FieldsAndSecondsAgreeAcrossClockChanges) {
  Restore restore;
  setWallClock(std::make_shared<Berlin>());
  for (int hour : {0, 1, 3, 4, 12})
    for (auto [month, day] : {std::pair{3, 30}, {3, 31}, {4, 1}, {10, 27}, {10, 28}})
      EXPECT_EQ(dateText("%m-%d %H", timeOf(2024, month, day, hour)),
                fmt::format("{:02}-{:02} {:02}", month, day, hour));
}

TEST(Random, BothEndsAreIncludedAndAnEmptyRangeIsItsLowEnd) {
  Random random;
  random.seed(1);
  std::set<int> seen;
  for (int i = 0; i < 200; ++i) seen.insert(random.between(-1, 2));
  EXPECT_EQ(seen, (std::set{-1, 0, 1, 2}));
  EXPECT_EQ(random.between(5, 3), 5);
}
