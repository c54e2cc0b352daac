// What a server says is bounded: who shows a message's texts and lists takes time for every letter and entry, and its
// numbers may be newer than our lists.
#pragma once
#include "pch.h"

inline constexpr size_t kMostEntries = 5'000, kLongestText = 16 << 10;  // of one field
bool isOverlong(const google::protobuf::Message& message);

// What the server's number names in a list of ours, counted from 0; `other` for one that isn't in it.
template <class List, class Entry = std::ranges::range_value_t<const List>>
constexpr Entry entryOr(const List& list, int64_t number, std::type_identity_t<Entry> other) {
  return number >= 0 && number < std::ssize(list) ? list[size_t(number)] : other;
}
