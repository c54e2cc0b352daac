// A device of its own for each test: an empty writable folder, content to fill, a stepped director.
#pragma once
#include <fstream>
#include <gmock/gmock.h>

#include "director.h"
#include "files.h"
#include "fixtures.h"

struct Device : testing::Test {
  Device() {
    files().init(root / "content", root / "own");
    logging::clearRecent();
  }
  ~Device() override { std::filesystem::remove_all(root); }

  void put(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((root / name).parent_path());
    std::ofstream(root / name) << text;
  }
  void frames(int n) {
    for (int i = 0; i < n; ++i) director.step(1.0 / 30);
  }

  const std::filesystem::path root = freshFolder();
  Director director{Size{640, 960}};
};
