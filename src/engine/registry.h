// What files register of their own before the program begins, each under one name: screens, pieces, answers. A second
// of a name would hide the first or be hidden by it, so it is said, and only a release build goes on.
#pragma once
#include "pch.h"

template <class Registry, class Name, class Entry> void enrol(Registry& all, const Name& name, Entry entry) {
  if (all.try_emplace(name, std::move(entry)).second) return;
  fmt::print(stderr, "registered twice: {}\n", name);
  assert(false && "one name, one thing");
}
