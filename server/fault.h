// How an answer can be spoilt on request.
#pragma once
#include "pch.h"

namespace practice {

// hush: the next answer stays away, and nothing else does
enum class Fault { none, truncate, stall, hush, garbage, close, oversize, slow };
inline constexpr std::array kFaults{"none", "truncate", "stall", "hush", "garbage", "close", "oversize", "slow"};

}  // namespace practice
