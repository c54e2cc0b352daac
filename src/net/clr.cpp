#include "clr.h"

std::vector<Clrs::Kind>& Clrs::kinds() {
  static std::vector<Kind> all;
  return all;
}

Clrs::Clrs() {
  for (auto& kind : kinds()) rooms_.emplace_back(kind.type, kind.make());
}

Clrs::~Clrs() {
  while (!rooms_.empty()) rooms_.pop_back();
}

Clr& Clrs::find(std::type_index type) const {
  auto found = std::ranges::find(rooms_, type, [](auto& room) { return room.first; });
  assert(found != rooms_.end() && "not registered, or not made yet");
  return *found->second;
}
