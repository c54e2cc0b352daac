// Time and chance, replaceable in tests.
#pragma once
#include "pch.h"

// What this machine's clock shows: seconds since the epoch.
int64_t machineTime();
// Scripts and tests begin on a day of their own, always the same, wherever and whenever they run: no hour, week or
// season ends soon. From there its clock goes on.
void beginOnQuietDay();

class Clock {
 public:
  virtual ~Clock() = default;
  virtual int64_t now() const;                   // seconds since the epoch
  virtual std::tm local(int64_t seconds) const;  // the device's calendar
};
Clock& wallClock();
void setWallClock(std::shared_ptr<Clock> clock);  // nullptr: the real one again

// A clock that stands until it is moved.
class TestClock : public Clock {
 public:
  int64_t time = 1'700'000'000;
  int64_t now() const override { return time; }
  std::tm local(int64_t seconds) const override;  // UTC, so that texts are the same everywhere
};

std::string dateText(const char* pattern, int64_t seconds);  // "%x", "%H:%M:%S", "%Y年%m月%d日 %H:%M"
// Calendar fields to seconds; overflow is normalised: 24:60:60 is 01:01:00 of the next day.
int64_t timeOf(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

class Random {
 public:
  virtual ~Random() = default;
  virtual int between(int low, int high);  // both included
  virtual double fraction();               // 0 to below 1
  void seed(uint64_t value) { engine_.seed(value); }

 private:
  std::mt19937_64 engine_{std::random_device{}()};
};
Random& randomSource();
void setRandomSource(std::shared_ptr<Random> source);  // nullptr: a fresh one
