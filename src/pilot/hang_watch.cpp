#include "hang_watch.h"

#include <condition_variable>
#include <fmt/ranges.h>
#include <iostream>

#include "director.h"
#include "trace.h"

HangWatch::HangWatch(std::function<std::string()> doing, int patience)
    : eachFrame_(director().pollEachFrame([this] { ++frames_; })),
      thread_([this, doing = std::move(doing), patience, game = pthread_self()](const std::stop_token& ended) {
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any nap;
        // Naps are counted, not the time: a debugger that holds the program may take as long as it likes.
        for (int frame = -1, naps = 0; naps < patience; naps = frame == frames_ ? naps + 1 : 0) {
          frame = frames_;
          nap.wait_for(lock, ended, std::chrono::seconds(1), [] { return false; });
          if (ended.stop_requested()) return;
        }
        std::cerr << fmt::format("{}: the game stands still in\n  {}\n", doing(), fmt::join(whereIsNow(game), "\n  "));
        std::_Exit(1);
      }) {}
