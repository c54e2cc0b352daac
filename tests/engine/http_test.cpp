/*
 * Runs Http against a real server in the same process. The server answers on its own thread, while
 * the test starts requests and then calls finish, which polls until none is pending; only after
 * that are the results complete. Each path of the server plays one kind of answer: an error, a
 * slow one, a large one in parts, one without end. The two threads share told, with which the
 * client lets the large answer go on.
 */
#include "http.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <thread>

using namespace std::chrono_literals;

class HttpTest : public testing::Test {
 protected:
  HttpTest() {
    server.Get("/missing", [](auto&, auto& answer) {
      answer.status = 404;
      answer.set_content("gone", "text/plain");
    });
    server.Post("/form", [](auto& request, auto& answer) { answer.set_content(request.body, "text/plain"); });
    server.Get("/slow", [](auto&, auto& answer) {
      std::this_thread::sleep_for(400ms);
      answer.set_content("late", "text/plain");
    });
    // A MB at a time, each after the client has told of the one before.
    server.Get("/large", [this](auto&, auto& answer) {
      // The first part goes out at once, as told starts at 0. The second waits until 1 MB has been
      // reported, the third until 2 MB.
      answer.set_content_provider(3 << 20, "application/octet-stream",
                                  [this](size_t offset, size_t length, httplib::DataSink& sink) {
                                    while (told < int64_t(offset)) std::this_thread::sleep_for(1ms);
                                    const std::string part(std::min<size_t>(length, 1 << 20), 'x');
                                    return sink.write(part.data(), part.size());
                                  });
    });
    server.Get("/drops", [](auto&, auto& answer) {
      // 80 bytes, 10 at a time with half a second before each, take about 4 seconds in all.
      answer.set_content_provider(80, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
        std::this_thread::sleep_for(500ms);
        return sink.write("0123456789", 10);
      });
    });
    server.Get("/file", [](auto&, auto& answer) { answer.set_content("0123456789", "text/plain"); });
    server.Get("/endless", [](auto&, auto& answer) {
      // Sent in chunks without a length, so the client can't know the size beforehand and has to
      // count.
      answer.set_chunked_content_provider("text/plain",
                                          [part = std::string(1 << 20, 'x')](size_t, httplib::DataSink& sink) {
                                            return sink.write(part.data(), part.size());
                                          });
    });
    server.set_keep_alive_max_count(1);  // its end would wait for open connections
    port = server.bind_to_any_port("127.0.0.1");
    // Listening blocks until stop is called, so it needs a thread of its own.
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();  // a stop before that would be missed
  }
  ~HttpTest() override {
    // stop makes listening return; without it join would wait forever, and a thread that isn't
    // joined ends the program when it is destroyed.
    server.stop();
    thread.join();
  }

  std::string url(const std::string& path) const { return fmt::format("http://127.0.0.1:{}{}", port, path); }
  // Keeps a reference, so the result must live until the request is done. Each call overwrites the
  // one before, and the last stays.
  Http::Fn into(HttpResult& result) {
    return [&result](const HttpResult& r) { result = r; };
  }
  void finish() {
    // A request that hangs ends in failed checks after a minute rather than in a test that never
    // returns.
    const auto end = std::chrono::steady_clock::now() + 60s;
    while (http.pending() && std::chrono::steady_clock::now() < end) {
      const auto before = std::chrono::steady_clock::now();
      http.poll();
      longest = std::max(longest, std::chrono::steady_clock::now() - before);
      std::this_thread::sleep_for(1ms);
    }
  }

  httplib::Server server;
  std::thread thread;
  int port = 0;
  // Written by the test's callback and read on the server's thread, hence atomic.
  std::atomic<int64_t> told = 0;
  Http http;
  std::chrono::steady_clock::duration longest{};
};

TEST_F(HttpTest, AnyAnswerCompletesWithStatusAndBody) {
  HttpResult missing, form;
  ASSERT_TRUE(http.get(url("/missing"), into(missing)));
  ASSERT_TRUE(http.post(url("/form"), {{"b", "1 +&=%"}, {"a", "海"}, {"c", ""}}, into(form)));
  finish();
  // The state tells whether an answer came, the status what it was: a 404 is completed too.
  EXPECT_EQ(missing.state, HttpResult::completed);
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.body, "gone");
  // Fields keep the order given, with b before a, and an empty value keeps its equals sign. A
  // space becomes %20, and 海 its three bytes in UTF-8.
  EXPECT_EQ(form.body, "b=1%20%2B%26%3D%25&a=%E6%B5%B7&c=");
}

TEST_F(HttpTest, SlowAnswersNeitherBlockNorHoldUpOthers) {
  std::vector<std::string> order;
  HttpResult timedOut;
  http.get(url("/slow"), [&](auto& r) {
    if (r.state == HttpResult::completed) order.push_back(r.body);
  });
  // 0.1 seconds is less than the 400 ms the server takes.
  http.get(url("/slow"), into(timedOut), 0.1);
  http.get(url("/missing"), [&](auto& r) {
    if (r.state != HttpResult::completed) return;
    order.push_back(r.body);
    // Started from within a callback; it counts as pending, so finish goes on for it.
    http.post(url("/form"), {{"next", "1"}}, [&](auto& next) {
      if (next.state == HttpResult::completed) order.push_back(next.body);
    });
  });
  finish();
  // The first slow request was started first but comes last, and the others don't wait for it.
  EXPECT_THAT(order, testing::ElementsAre("gone", "next=1", "late"));
  EXPECT_EQ(timedOut.state, HttpResult::failed);
  EXPECT_THAT(timedOut.error, testing::Not(testing::HasSubstr("127.0.0.1")));
  // Well under the 400 ms of the slow answer, so no poll waited for it.
  EXPECT_LT(longest, 100ms);
}

TEST_F(HttpTest, ADownloadReportsItsProgressAndNothingElseDoes) {
  int answers = 0;
  // Gets the same large answer, but is called just once, at the end. Its parts go on only because
  // the download below raises told.
  http.get(url("/large"), [&](auto&) { ++answers; });
  std::vector<int64_t> steps;
  HttpResult last;
  http.download(url("/large"), {.most = 4 << 20}, [&](auto& r) {
    if (r.state == HttpResult::inProgress) {
      steps.push_back(r.received);
      told = r.received;
    }
    last = r;
  });
  finish();
  EXPECT_EQ(last.state, HttpResult::completed);
  EXPECT_EQ(last.body.size(), 3u << 20);
  EXPECT_EQ(answers, 1);
  // The server holds the rest back until 1 MB and then 2 MB are reported, which takes at least two
  // calls.
  EXPECT_GE(steps.size(), 2u);
  EXPECT_TRUE(std::is_sorted(steps.begin(), steps.end()));
}

TEST_F(HttpTest, AFileTakesItsTimeAndGoesOnWhereItBrokeOff) {
  HttpResult rest, drops;
  ASSERT_TRUE(http.download(url("/file"), {.start = 7, .most = 10}, into(rest)));
  // The whole takes longer than 3 seconds, but no pause does: silence limits the wait between
  // bytes, not the total.
  ASSERT_TRUE(http.download(url("/drops"), {.most = 100, .silence = 3}, into(drops)));
  finish();
  // The server sends from the byte at 7 on, and 206 says that this is only a part.
  EXPECT_EQ(rest.status, 206);
  EXPECT_EQ(rest.body, "789");
  EXPECT_EQ(drops.body.size(), 80u) << drops.error;
}

TEST_F(HttpTest, EndlessAnswersAreCut) {
  HttpResult answer, file;
  http.get(url("/endless"), into(answer));
  http.download(url("/endless"), {.most = 100'000}, into(file));
  finish();
  for (auto* cut : {&answer, &file}) {
    EXPECT_EQ(cut->state, HttpResult::failed);
    EXPECT_LE(int64_t(cut->body.size()), Http::kLongestAnswer);
  }
}

TEST_F(HttpTest, WhatIsNoWebAddressDoesNotStart) {
  for (auto bad : {"", "file:///etc/passwd", "ftp://127.0.0.1/", "http://", "no address"})
    EXPECT_FALSE(http.get(bad, {})) << bad;
  // Starts as completed, so that failed can only have come from the callback.
  HttpResult refused{.state = HttpResult::completed};
  // A proper address does start, even if nothing answers there; the failure comes later, through
  // the callback.
  ASSERT_TRUE(http.get("http://127.0.0.1:1/", into(refused)));
  finish();
  EXPECT_EQ(refused.state, HttpResult::failed);
}
