// Whatever bytes a server sends: cut anywhere they give the same messages, and each message class either refuses a
// body or reads it back as it wrote it.
#include "frame.h"
#include "messages.h"

namespace {

void require(bool holds) {
  if (!holds) std::abort();
}

void decode(std::string_view input, size_t step) {
  std::string whole(input), buffer;
  const auto expected = decodeFrames(whole);
  Decoded got;
  for (size_t at = 0; at < input.size() && got.error.empty(); at += step) {
    buffer += input.substr(at, step);
    auto more = decodeFrames(buffer);
    std::ranges::move(more.messages, std::back_inserter(got.messages));
    got.error = more.error;
  }
  require(got.error == expected.error && buffer == whole);
  require(std::ranges::equal(got.messages, expected.messages,
                             [](auto& a, auto& b) { return a.id == b.id && a.sid == b.sid && a.body == b.body; }));
}

void parse(uint32_t id, std::string_view body) {
  auto message = createMessageById(id), again = createMessageById(id);
  if (!message->ParseFromArray(body.data(), int(body.size()))) return;
  setHeadSid(*message, headSid(*message));
  const auto bytes = message->SerializeAsString();
  require(again->ParseFromString(bytes) && again->SerializeAsString() == bytes);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 2) return 0;
  google::protobuf::SetLogHandler(nullptr);  // it complains of every text that isn't one
  const std::string_view input(reinterpret_cast<const char*>(data), size);
  decode(input, data[0] % 16 + 1);
  parse(messageIds()[(data[0] << 8 | data[1]) % messageIds().size()], input.substr(2));
  return 0;
}
