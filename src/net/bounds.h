// Who shows a message's texts and lists takes time for every letter and entry.
#pragma once
#include "pch.h"

inline constexpr size_t kMostEntries = 5'000, kLongestText = 16 << 10;  // of one field
bool isOverlong(const google::protobuf::Message& message);
