#include "frame.h"

namespace {

constexpr size_t kHeader = 12;

void put(std::string& out, uint32_t n) {
  for (int shift = 24; shift >= 0; shift -= 8) out += char(n >> shift & 0xff);
}

uint32_t number(std::string_view bytes) {
  uint32_t n = 0;
  for (unsigned char byte : bytes.substr(0, 4)) n = n << 8 | byte;
  return n;
}

}  // namespace

std::string encodeFrame(uint32_t id, uint32_t sid, std::string_view body) {
  std::string out;
  out.reserve(kHeader + body.size());
  put(out, uint32_t(body.size()));
  put(out, id);
  put(out, sid);
  return out.append(body);
}

Decoded decodeFrames(std::string& buffer) {
  Decoded result;
  std::string_view rest = buffer;
  while (rest.size() >= kHeader) {
    uint32_t length = number(rest);
    // A negative length reads as a huge one. News that says no more than its name may be empty.
    if (length > kMaxBody) {
      result.error = fmt::format("a message of impossible length {}", int32_t(length));
      buffer.clear();
      return result;
    }
    if (rest.size() - kHeader < length) break;
    auto body = rest.substr(kHeader, length);
    result.messages.push_back({number(rest.substr(4)), number(rest.substr(8)), std::string(body)});
    rest.remove_prefix(kHeader + length);
  }
  buffer.erase(0, buffer.size() - rest.size());
  return result;
}
