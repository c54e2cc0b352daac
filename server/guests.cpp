#include "guests.h"
#include "pch.h"
#include <fstream>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace practice {
namespace {

// An address as the system's list of connections writes it: "0100007F:1F90".
std::string listed(const sockaddr_in& address) {
  return fmt::format("{:08X}:{:04X}", address.sin_addr.s_addr, ntohs(address.sin_port));
}

}  // namespace

bool isOwnUser(int connection) {
  sockaddr_in own{}, other{};
  socklen_t ownSize = sizeof own, otherSize = sizeof other;
  getsockname(connection, reinterpret_cast<sockaddr*>(&own), &ownSize);
  if (getpeername(connection, reinterpret_cast<sockaddr*>(&other), &otherSize)) return false;
  const auto ends = fmt::format(" {} {} 01 ", listed(other), listed(own));  // 01: established
  std::ifstream all("/proc/net/tcp");
  for (std::string line; std::getline(all, line);) {
    if (line.find(ends) == line.npos) continue;
    unsigned user = 0;
    return std::sscanf(line.c_str(), "%*s %*s %*s %*s %*s %*s %*s %u", &user) == 1 && user == geteuid();
  }
  return false;
}

}  // namespace practice
