// A player's side of the practice server, without the game: forms over HTTP, messages over a plain socket.
#pragma once
#include <arpa/inet.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <httplib.h>
#include <unistd.h>

#include "account.pb.h"
#include "frame.h"
#include "messages.h"
#include "server/practice.h"
#include "talk.pb.h"

struct Came {
  uint32_t id = 0, sid = 0;
  std::unique_ptr<Message> message;  // nullptr: no such class, or a body that isn't one
};

class Line {
 public:
  explicit Line(int port) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    EXPECT_EQ(connect(fd_, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    setPatience(60);  // only what hangs reaches it
  }
  ~Line() { ::close(fd_); }

  void setPatience(int seconds) {
    timeval patience{seconds, 0};
    setsockopt(fd_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  }
  void send(const Message& asked) { sendBody(messageId(asked), asked.SerializeAsString()); }
  void sendBody(uint32_t id, std::string body) {
    if (body.empty()) body.assign("\x0a\x00", 2);  // an empty head
    auto frame = encodeFrame(id, ++sid, body);
    ::send(fd_, frame.data(), frame.size(), MSG_NOSIGNAL);
  }
  // The next message; nothing when the line ends, breaks or stays silent: `ended` and `error` tell which.
  std::optional<Came> next() {
    while (came_.empty() && error.empty() && !ended) {
      char bytes[4096];
      auto size = recv(fd_, bytes, sizeof bytes, 0);
      if (size < 0) return {};
      ended = size == 0;
      buffer.append(bytes, size_t(size));
      auto decoded = decodeFrames(buffer);
      error = decoded.error;
      for (auto& message : decoded.messages) came_.push_back(std::move(message));
    }
    if (came_.empty()) return {};
    auto wire = std::move(came_.front());
    came_.pop_front();
    Came came{wire.id, wire.sid, createMessageById(wire.id)};
    if (came.message && !came.message->ParseFromString(wire.body)) came.message = nullptr;
    return came;
  }
  // Passes over what isn't of this class.
  template <class M> M await() {
    while (auto came = next()) {
      if (came->id == messageId<M>() && came->message) return static_cast<M&>(*came->message);
      const auto* refused = dynamic_cast<ErrorMessage*>(came->message.get());
      if (refused && came->sid == sid) {
        ADD_FAILURE() << M::descriptor()->name() << " was refused: " << refused->msg();
        return {};
      }
    }
    ADD_FAILURE() << "no " << M::descriptor()->name() << " came";
    return {};
  }
  template <class R, class M> R ask(const M& asked) {
    send(asked);
    return await<R>();
  }

  uint32_t sid = 0;
  bool ended = false;
  std::string error, buffer;

 private:
  int fd_ = socket(AF_INET, SOCK_STREAM, 0);
  std::deque<WireMessage> came_;
};

inline httplib::Client browser(int port) {
  httplib::Client client("127.0.0.1", port);
  client.set_read_timeout(60);
  return client;
}

inline std::string post(int port, const std::string& path, const httplib::Params& fields) {
  auto answer = browser(port).Post(path, fields);
  return answer ? answer->body : "";
}

inline std::string valueOf(const std::string& json, const std::string& key) {  // of a flat answer's text
  auto at = json.find("\"" + key + "\":\"") + key.size() + 4;
  return json.substr(at, json.find('"', at) - at);
}

// Logs in over HTTP and gives the request that goes over the socket.
inline LoginRequestMessage signIn(const PracticeServer& server, const std::string& account,
                                  const std::string& password) {
  LoginRequestMessage request;
  request.set_account(account);
  request.set_server_id(1);
  request.set_signature(
      valueOf(post(server.httpPort(), "/game/Login.php", {{"account", account}, {"password", password}}), "sig"));
  return request;
}
