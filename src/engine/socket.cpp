#include "socket.h"

#include <fcntl.h>
#include <mutex>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "log.h"

namespace {

using SteadyClock = std::chrono::steady_clock;

struct Address {
  sockaddr_storage bytes{};
  socklen_t length = 0;
  int family = 0;
};

// The result of a name lookup. The thread that looks it up may outlive the connection, so they share this.
struct Lookup {
  std::mutex mutex;
  bool done = false;
  std::vector<Address> addresses;
};

std::vector<Address> addressesOf(const std::string& host, int port, int flags) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_socktype = SOCK_STREAM;
  hints.ai_flags = flags | AI_NUMERICSERV;
  std::vector<Address> all;
  if (port <= 0 || port > 65535) return all;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found)) return all;
  for (auto* a = found; a; a = a->ai_next) {
    Address& address = all.emplace_back();
    std::memcpy(&address.bytes, a->ai_addr, a->ai_addrlen);
    address.length = a->ai_addrlen;
    address.family = a->ai_family;
  }
  freeaddrinfo(found);
  return all;
}

std::shared_ptr<Lookup> startLookup(const std::string& host, int port) {
  auto lookup = std::make_shared<Lookup>();
  lookup->addresses = addressesOf(host, port, AI_NUMERICHOST);
  lookup->done = !lookup->addresses.empty();
  if (lookup->done) return lookup;
  std::thread([lookup, host, port] {
    auto addresses = addressesOf(host, port, 0);
    std::lock_guard lock(lookup->mutex);
    lookup->addresses = std::move(addresses);
    lookup->done = true;
  }).detach();
  return lookup;
}

constexpr auto kNextAddressAfter = std::chrono::milliseconds(250);
constexpr size_t kMostPerFrame = 1 << 20;

}  // namespace

struct TcpSocket::Impl {
  Handler handler;
  SteadyClock::time_point deadline, lastTry;
  std::shared_ptr<Lookup> lookup;
  std::vector<Address> addresses;  // still to try
  std::vector<int> tries;          // connections being made: a dead address doesn't hold up the next one
  int fd = -1;                     // the connection that stands
  std::string waiting, why = "unknown host";
  bool closed = false;

  ~Impl() { close(); }

  void close() {
    closed = true;
    for (int t : std::exchange(tries, {})) ::close(t);
    if (fd >= 0) ::close(std::exchange(fd, -1));
  }

  void fail(const std::string& reason) {
    close();
    if (handler.failed) guarded("socket", handler.failed, reason);
  }

  void tryNextAddress() {
    const Address address = addresses.front();
    addresses.erase(addresses.begin());
    lastTry = SteadyClock::now();
    const int t = ::socket(address.family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const auto* place = reinterpret_cast<const sockaddr*>(&address.bytes);
    if (t >= 0 && (::connect(t, place, address.length) == 0 || errno == EINPROGRESS)) {
      tries.push_back(t);
      return;
    }
    why = std::strerror(errno);
    if (t >= 0) ::close(t);
  }

  void connect() {
    if (lookup) {
      std::lock_guard lock(lookup->mutex);
      if (lookup->done) addresses = std::move(lookup->addresses);
      else if (SteadyClock::now() < deadline) return;
    }
    lookup.reset();
    for (size_t i = 0; i < tries.size();) {
      pollfd state{tries[i], POLLOUT, 0};
      if (::poll(&state, 1, 0) <= 0) {
        ++i;
        continue;
      }
      int error = 0;
      socklen_t length = sizeof error;
      getsockopt(tries[i], SOL_SOCKET, SO_ERROR, &error, &length);
      const int ready = tries[i];
      tries.erase(tries.begin() + long(i));
      if (!error) return connected(ready);
      why = std::strerror(error);
      ::close(ready);
    }
    while (!addresses.empty() && (tries.empty() || SteadyClock::now() - lastTry > kNextAddressAfter)) tryNextAddress();
    if (tries.empty()) fail(why);
    else if (SteadyClock::now() >= deadline) fail("time-out");
  }

  void connected(int ready) {
    fd = ready;
    for (int t : std::exchange(tries, {})) ::close(t);
    const int on = 1;
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
#ifdef TCP_USER_TIMEOUT  // a peer that is gone without a word is noticed in seconds, not in a quarter of an hour
    unsigned patience = 20'000;
    setsockopt(fd, IPPROTO_TCP, TCP_USER_TIMEOUT, &patience, sizeof patience);
#endif
    flush();
    if (handler.connected) guarded("socket", handler.connected);
  }

  // An error shows up again, and is told, when the next poll reads.
  void flush() {
    size_t sent = 0;
    while (sent < waiting.size()) {
      const ssize_t n = ::send(fd, waiting.data() + sent, waiting.size() - sent, MSG_NOSIGNAL);
      if (n <= 0) break;
      sent += size_t(n);
    }
    waiting.erase(0, sent);
  }

  void receive() {
    static thread_local std::array<char, 65536> buffer;
    for (size_t total = 0; total < kMostPerFrame && !closed;) {
      const ssize_t n = ::recv(fd, buffer.data(), buffer.size(), 0);
      if (n < 0 && (errno == EAGAIN || errno == EINTR)) return;
      if (n <= 0) return fail(n ? std::strerror(errno) : "closed by the other side");
      total += size_t(n);
      // A copy: what is called may poll another socket.
      if (handler.received) guarded("socket", handler.received, std::string(buffer.data(), size_t(n)));
    }
  }
};

TcpSocket::TcpSocket() = default;
TcpSocket::~TcpSocket() { close(); }

void TcpSocket::open(const std::string& host, int port, Handler handler, double timeout) {
  close();
  impl_ = std::make_shared<Impl>();
  impl_->handler = std::move(handler);
  impl_->deadline = SteadyClock::now() + std::chrono::milliseconds(int64_t(timeout * 1000));
  impl_->lookup = startLookup(host, port);
}

void TcpSocket::send(std::string_view bytes) {
  if (!isOpen()) return;
  impl_->waiting += bytes;
  if (impl_->fd >= 0) impl_->flush();
}

void TcpSocket::close() {
  if (impl_) impl_->close();
  impl_.reset();
}

bool TcpSocket::isOpen() const { return impl_ && !impl_->closed; }

void TcpSocket::poll() {
  const auto impl = impl_;  // what is called may close, open anew or destroy this socket
  if (!impl || impl->closed) return;
  if (impl->fd < 0) impl->connect();
  if (impl->closed || impl->fd < 0) return;
  impl->flush();
  impl->receive();
}
