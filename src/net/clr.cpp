#include "clr.h"

std::vector<Clrs::Kind>& Clrs::kinds() {
  static std::vector<Kind> all;
  return all;
}

void Clrs::enrol(std::type_index type, Clr* (*make)()) { kinds().push_back({type, make}); }

Clrs::Clrs() {
  while (!waiting_.empty()) find(waiting_.front().type);
}

Clrs::~Clrs() {
  while (!rooms_.empty()) rooms_.pop_back();
}

Clr& Clrs::find(std::type_index type) {
  const auto found = std::ranges::find(rooms_, type, [](auto& room) { return room.first; });
  if (found != rooms_.end()) return *found->second;
  const auto next = std::ranges::find(waiting_, type, &Kind::type);
  assert(next != waiting_.end() && "not registered, gone already, or two need each other");
  const auto make = next->make;
  waiting_.erase(next);
  std::unique_ptr<Clr> made(make());  // may ask for others
  return *rooms_.emplace_back(type, std::move(made)).second;
}
