// What is left until a moment of the wall clock: right after an absence, and at any speed of a fight.
//   Countdown left{ui.get<Label>("timeTTF")};                             // in a screen, or in a row's piece
//   left.start(message.remaintime());                                     // "04:09"
//   left.start(message.remaintime(), {.text = hoursText, .over = [this] { goMBn.setEnabled(true); }});
//   left.start(message.remaintime(), {.ask = [] { client().send(RobQueryRequestMessage()); }});
#pragma once
#include "clock.h"
#include "common.h"
#include "label.h"

// Seconds until a moment of the wall clock, set and read as a number. 0: it is over; below 0: never.
class TimeLeft {
 public:
  TimeLeft(int64_t seconds = 0) : end_(seconds > 0 ? wallClock().now() + seconds : seconds) {}
  operator int64_t() const { return end_ > 0 ? std::max<int64_t>(end_ - wallClock().now(), 0) : end_; }

 private:
  int64_t end_;
};

// When a page may ask again by itself for what is due: every second at first, because the server's clock may be a little
// behind, then ever more rarely, and at last no more. Without an answer it waits longer: for the first ten seconds the
// question covers the screen, then the player has his turn.
class AskingAgain {
 public:
  bool may();       // true: it asks now
  void answered();  // and it is still due

 private:
  int asked_ = 0;
  TimeLeft pause_;
};

struct CountdownOptions {
  std::function<std::string(int64_t seconds)> text = minutesText;
  std::function<void()> over;  // once, at 0
  std::function<void()> ask;   // at 0, and again while the answer, by start(), leaves it there
};

class Countdown {
 public:
  explicit Countdown(Label& label) : label_(label) {}
  void start(int64_t seconds, CountdownOptions options = {});  // also from anew
  void stop() { frame_.stop(); }                               // the label stays as it is

 private:
  void tick();
  Label& label_;
  CountdownOptions options_;
  TimeLeft left_;
  AskingAgain again_;
  int64_t shown_ = 0;
  Connection frame_;
};
