// The wire: every message is a header of three big-endian 32-bit numbers - the body's length, the message id and the
// sequence id - and the body. Client and practice server share this file.
#pragma once
#include "pch.h"

struct WireMessage {
  uint32_t id = 0, sid = 0;
  std::string body;
};

inline constexpr uint32_t kMaxBody = 4u << 20;

std::string encodeFrame(uint32_t id, uint32_t sid, std::string_view body);

// Takes the whole messages off the front of `buffer`. An impossible length ends the stream: `error` says why.
struct Decoded {
  std::vector<WireMessage> messages;
  std::string error;
};
Decoded decodeFrames(std::string& buffer);
