// A small world of tables for one test, and the services that read them.
#pragma once
#include <fstream>

#include "config.h"
#include "data_center.h"
#include "files.h"
#include "fixtures.h"
#include "local_storage.h"
#include "log.h"
#include <gmock/gmock.h>

// Builds store, tables and model over a folder that is removed at the end; tests put their tables
// into it before they read them.
class DataTest : public testing::Test {
 protected:
  DataTest() {
    std::filesystem::create_directories(folder_ / "content/config");
    logging::clearRecent();
    files().init(folder_ / "content", folder_ / "writable");
    restart();
  }
  ~DataTest() override {
    // The store still writes while it closes, so it must go before its folder.
    stop();
    std::error_code error;
    std::filesystem::remove_all(folder_, error);
  }

  void table(const std::string& name, const std::string& json) { write("content/config/" + name + ".json", json); }
  void write(const std::string& name, const std::string& text) {
    std::filesystem::create_directories((folder_ / name).parent_path());
    std::ofstream(folder_ / name) << text;
  }
  // The program ends and starts again.
  void restart() {
    // Old before new: the closing store writes the values that the next one reads.
    stop();
    storage_ = std::make_unique<LocalStorage>();
    config_ = std::make_unique<Config>();
    model_ = std::make_unique<DataCenter>();
  }

 private:
  // Reverse of the order of building, so the store outlives what was built after it.
  void stop() {
    model_.reset();
    config_.reset();
    storage_.reset();
  }
  std::filesystem::path folder_ = freshFolder();
  std::unique_ptr<LocalStorage> storage_;
  std::unique_ptr<Config> config_;
  std::unique_ptr<DataCenter> model_;
};
