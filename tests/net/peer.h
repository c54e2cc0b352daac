// The other side of the connection, on loopback, in the test's own hands.
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "frame.h"
#include "messages.h"

class Peer {
 public:
  Peer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    if (bind(door_, reinterpret_cast<sockaddr*>(&address), size) || listen(door_, 4)) abort();
    getsockname(door_, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
  }
  ~Peer() {
    hangUp();
    ::close(door_);
  }
  int port = 0;

  // The client's next message, if it has come.
  std::optional<WireMessage> next() {
    if (line_ < 0) line_ = accept4(door_, nullptr, nullptr, SOCK_NONBLOCK);
    char bytes[4096];
    for (ssize_t n; line_ >= 0 && (n = recv(line_, bytes, sizeof bytes, 0)) > 0;) buffer_.append(bytes, size_t(n));
    for (auto& message : decodeFrames(buffer_).messages) came_.push_back(std::move(message));
    if (came_.empty()) return {};
    auto message = std::move(came_.front());
    came_.pop_front();
    return message;
  }
  void send(std::string_view bytes) {
    while (!bytes.empty()) {
      auto n = ::send(line_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (n > 0) bytes.remove_prefix(size_t(n));
      else if (errno != EAGAIN) return;
    }
  }
  template <class M> void tell(M message, int sid = 0) {
    setHeadSid(message, sid);
    send(encodeFrame(messageId<M>(), uint32_t(sid), message.SerializeAsString()));
  }
  void hangUp() {
    if (line_ >= 0) ::close(std::exchange(line_, -1));
  }

 private:
  int door_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0), line_ = -1;
  std::string buffer_;
  std::deque<WireMessage> came_;
};
