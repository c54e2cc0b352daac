// A device of its own for each test: content and writable folder, both empty, with settings of the build's own.
#pragma once
#include <gmock/gmock.h>

#include <fstream>

#include "build.h"
#include "channel.h"
#include "director.h"
#include "files.h"
#include "fixtures.h"
#include "http.h"
#include "platform.h"

inline void put(const std::filesystem::path& file, const std::string& text) {
  std::filesystem::create_directories(file.parent_path());
  std::ofstream(file) << text;
}

struct Device : testing::Test {
  const std::filesystem::path root = freshFolder();
  const std::filesystem::path content = root / "content", own = root / "own";
  Device() {
    files().init(content, own);
    std::filesystem::create_directories(content);
    std::filesystem::create_symlink(fixtures("../content/layouts"), content / "layouts");
    std::filesystem::create_symlink(fixtures("../content/style.xml"), content / "style.xml");
    logging::clearRecent();
  }
  ~Device() override {
    build() = Build();
    channel() = Channel(build());
    std::filesystem::remove_all(root);
  }
};

// Services in the test's hands: `answer` says what comes for an address, one frame after the request.
struct FakeHttp : Http {
  std::function<HttpResult(const std::string& url)> answer = [](auto&) { return HttpResult{}; };
  std::vector<std::string> asked;
  static HttpResult completed(int status, std::string body = "") {
    return {HttpResult::completed, status, std::move(body)};
  }

  bool get(const std::string& url, Fn fn, double) override {
    asked.push_back(url);
    waiting_.emplace_back(url, std::move(fn));
    return true;
  }
  bool post(const std::string& url, const Fields&, Fn fn, double timeout) override {
    return get(url, std::move(fn), timeout);
  }
  bool download(const std::string& url, const Part& part, Fn fn) override {
    return get(
        url,
        [start = size_t(part.start), fn = std::move(fn)](const HttpResult& whole) {
          const bool rest = start && whole.status == 200 && start <= whole.body.size();
          fn(rest ? HttpResult{whole.state, 206, whole.body.substr(start)} : whole);
        },
        part.silence);
  }
  void poll() override {
    for (auto& [url, fn] : std::exchange(waiting_, {})) fn(answer(url));
  }

 private:
  std::vector<std::pair<std::string, Fn>> waiting_;
};
