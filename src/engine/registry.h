// Adds an entry that a file registers by itself before the program begins: a screen, a piece, an answer. Two of one
// name are a mistake, which is printed; only a release build goes on.
#pragma once
#include "pch.h"

template <class Registry, class Name, class Entry> void enrol(Registry& all, const Name& name, Entry entry) {
  if (all.try_emplace(name, std::move(entry)).second) return;
  fmt::print(stderr, "registered twice: {}\n", name);
  assert(false && "one name, one thing");
}
