// A director with an empty scene on a stepped clock, and a finger.
#pragma once
#include <gtest/gtest.h>

#include "director.h"

struct EngineTest : testing::Test {
  static constexpr double frame = 1.0 / 30;
  Director director;
  std::shared_ptr<Scene> scene = std::make_shared<Scene>();
  std::vector<std::string> heard;  // what the callbacks of a test have said, in order

  explicit EngineTest(Size window = {640, 960}) : director(window) { director.replaceScene(scene); }
  void pass(double seconds, double step = frame) {
    for (int n = int(std::lround(seconds / step)); n > 0; --n) director.step(step);
  }
  std::function<void()> says(std::string text) {
    return [this, text] { heard.push_back(text); };
  }
  std::vector<std::string> takeHeard() { return std::exchange(heard, {}); }

  void tap(Point p) {
    director.touches.began(p);
    director.step(frame);
    director.touches.ended(p);
  }
  // A finger that goes from one point to the other within the time, a frame at a time, and stays down.
  void pull(Point from, Point to, double seconds = 0.2) {
    director.touches.began(from);
    int n = std::max(1, int(std::lround(seconds / frame)));
    for (int i = 1; i <= n; ++i) {
      director.touches.moved(from + (to - from) * (float(i) / float(n)));
      director.step(frame);
    }
  }
  void drag(Point from, Point to, double seconds = 0.2) {
    pull(from, to, seconds);
    director.touches.ended(to);
  }
};

using Heard = std::vector<std::string>;
