// The client and a peer on a clock that the test steps; the screens above are noted as words.
#pragma once
#include <gmock/gmock.h>

#include <thread>

#include "client.h"
#include "clock.h"
#include "director.h"
#include "files.h"
#include "fixtures.h"
#include "local_storage.h"
#include "peer.h"
#include "tick_handler.h"

struct SettingsFolder {
  std::filesystem::path path = freshFolder();
  SettingsFolder() {
    std::filesystem::create_directories(path);
    files().init(path, path);
  }
  ~SettingsFolder() { std::filesystem::remove_all(path); }
};

struct NetTest : testing::Test {
  SettingsFolder folder;
  std::shared_ptr<TestClock> wall = std::make_shared<TestClock>();
  Director director{Size{640, 960}};
  LocalStorage storage;
  TickHandler ticks;
  Client client;
  Peer peer;
  int fighting = 0;  // which fight runs
  bool caredFor = false, masked = false;
  std::vector<std::string> told;

  NetTest() {
    setWallClock(wall);
    client.screens = {
        .fight = [this] { return fighting; },
        .leaveFight = [this] { told.push_back("leave fight"); },
        .showWaiting = [this](bool on) { masked = on; },
        .isLinkCaredFor = [this] { return caredFor; },
        .cannotConnect = [this](auto& text) { told.push_back(text); },
        .askReconnect = [this](auto& text) { told.push_back(text); },
        .unanswered = [this] { told.push_back("unanswered"); },
    };
  }
  ~NetTest() override { setWallClock(nullptr); }

  void pass(double seconds) {
    for (int frame = 0, frames = int(std::lround(seconds * 20)); frame < frames; ++frame) {
      director.step(0.05);
      if (++frames_ % 20 == 0) ++wall->time;
    }
  }
  // Real time only: the game's clocks stand. A machine may be busy; only what hangs reaches the end.
  template <class F> bool until(F condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (std::chrono::steady_clock::now() < end) {
      director.step(0);
      if (condition()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  WireMessage next() {
    std::optional<WireMessage> message;
    until([&] { return (message = peer.next()).has_value(); });
    return message.value_or(WireMessage{});
  }
  bool connect() {
    bool stands = false;
    client.connect("127.0.0.1", peer.port, [&] { stands = true; });
    return until([&] {
      peer.next();
      return stands;
    });
  }

 private:
  int frames_ = 0;
};
