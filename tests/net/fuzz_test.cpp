#include <gmock/gmock.h>

#include "frame.h"
#include "messages.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

// The fuzzer's own checks, with bytes that are nearly right; this runs where there is no clang, too.
TEST(Messages, BytesOfAnyKindAreRefusedOrReadBack) {
  std::mt19937 chance(1);
  auto below = [&](size_t n) { return chance() % n; };
  for (int run = 0; run < 20'000; ++run) {
    std::string bytes(2, char(below(256)));
    for (size_t fields = below(6); fields; --fields) {
      const bool text = below(2);
      bytes += char((below(12) + 1) << 3 | (text ? 2 : 0));
      bytes += char(below(text ? 8 : 128));
    }
    for (size_t spoilt = below(3); spoilt; --spoilt) bytes[below(bytes.size())] = char(below(256));
    if (run % 4 == 0) bytes = encodeFrame(uint32_t(run), 1, bytes) + bytes;
    LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
  }
}
