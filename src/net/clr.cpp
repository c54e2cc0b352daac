#include "clr.h"

std::vector<Clrs::Kind>& Clrs::kinds() {
  static std::vector<Kind> all;
  return all;
}

Clrs::Clrs() {
  for (auto& kind : kinds()) {
    all_.push_back(kind.make());
    byType_[kind.type] = all_.back().get();
  }
}

Clrs::~Clrs() {
  while (!all_.empty()) all_.pop_back();
}

Clr& Clrs::find(std::type_index type) const {
  auto found = byType_.find(type);
  assert(found != byType_.end() && "not registered, or not made yet");
  return *found->second;
}
