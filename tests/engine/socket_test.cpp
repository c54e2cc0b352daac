#include "socket.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

class SocketTest : public testing::Test {
 protected:
  SocketTest() {
    listener = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t length = sizeof address;
    ::bind(listener, reinterpret_cast<sockaddr*>(&address), length);
    ::listen(listener, 4);
    ::getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    port = ntohs(address.sin_port);
  }
  ~SocketTest() override {
    if (peer >= 0) ::close(peer);
    ::close(listener);
  }

  TcpSocket::Handler handler() {
    return {.connected = [this] { events.push_back("connected"); },
            .received = [this](std::string_view bytes) { got += bytes; },
            .failed = [this](const std::string&) { events.push_back("failed"); }};
  }
  bool pollUntil(const std::function<bool()>& done) {
    const auto end = std::chrono::steady_clock::now() + 60s;
    while (!done() && std::chrono::steady_clock::now() < end) {
      socket.poll();
      std::this_thread::sleep_for(1ms);
    }
    return done();
  }
  bool connect(const std::string& host) {
    socket.open(host, port, handler());
    socket.send("hel");
    socket.send("lo");
    if (!pollUntil([this] { return !events.empty(); })) return false;
    peer = ::accept(listener, nullptr, nullptr);
    return events.back() == "connected";
  }
  std::string peerReads(size_t length) {
    std::string text(length, '\0');
    text.resize(size_t(std::max<ssize_t>(0, ::recv(peer, text.data(), length, MSG_WAITALL))));
    return text;
  }

  int listener, peer = -1, port = 0;
  std::vector<std::string> events;
  std::string got;
  TcpSocket socket;
};

// "localhost" also stands for the IPv6 address, where nobody listens.
TEST_F(SocketTest, EarlyBytesWaitAndLeaveInOrderByNameToo) {
  for (auto host : {"127.0.0.1", "localhost"}) {
    events.clear();
    ASSERT_TRUE(connect(host)) << host;
    socket.send("!");
    EXPECT_EQ(peerReads(6), "hello!");
  }
}

TEST_F(SocketTest, LargeMessagesPassWithoutBlocking) {
  ASSERT_TRUE(connect("127.0.0.1"));
  std::string large(8 << 20, 'a');
  large.back() = 'z';
  socket.send(large);
  std::string echoed;
  std::thread echo([&] {
    echoed = peerReads(5 + large.size()).substr(5);
    ::send(peer, echoed.data(), echoed.size(), 0);
  });
  EXPECT_TRUE(pollUntil([&] { return got.size() == large.size(); }));
  echo.join();
  EXPECT_TRUE(got == large);
}

TEST_F(SocketTest, TheLastBytesComeBeforeTheEndAndNothingAfterIt) {
  ASSERT_TRUE(connect("127.0.0.1"));
  ::send(peer, "bye", 3, 0);
  ::shutdown(peer, SHUT_RDWR);
  EXPECT_TRUE(pollUntil([this] { return events.size() == 2; }));
  EXPECT_EQ(got, "bye");
  EXPECT_FALSE(socket.isOpen());
  socket.send("dropped");
  for (int i = 0; i < 5; ++i) socket.poll();
  EXPECT_THAT(events, ElementsAre("connected", "failed"));
}

TEST_F(SocketTest, APlannedCloseIsSilentAlsoFromInsideACallback) {
  auto h = handler();
  h.received = [this](std::string_view bytes) {
    got += bytes;
    socket.close();
  };
  socket.open("127.0.0.1", port, h);
  ASSERT_TRUE(pollUntil([this] { return !events.empty(); }));
  peer = ::accept(listener, nullptr, nullptr);
  ::send(peer, "one", 3, 0);
  EXPECT_TRUE(pollUntil([this] { return !got.empty(); }));
  ::send(peer, "two", 3, MSG_NOSIGNAL);
  for (int i = 0; i < 5; ++i) socket.poll();
  EXPECT_EQ(got, "one");
  EXPECT_THAT(events, ElementsAre("connected"));
}

TEST_F(SocketTest, WhatCannotConnectFailsOnceAndOnlyWhenPolled) {
  const std::pair<std::string, int> bad[] = {
      {"127.0.0.1", 1}, {"", port}, {"127.0.0.1", 0}, {"127.0.0.1", 70000}, {"no such host", port}};
  for (auto& [host, at] : bad) {
    events.clear();
    socket.open(host, at, handler(), 2);
    EXPECT_TRUE(events.empty());
    EXPECT_TRUE(pollUntil([this] { return !events.empty(); })) << host << at;
    socket.poll();
    EXPECT_THAT(events, ElementsAre("failed")) << host << at;
  }
}
