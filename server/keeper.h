// The captains' record: one file, written as a whole, and the generation before it to fall back on.
#pragma once
#include "pch.h"
#include "state.pb.h"

namespace practice {

class Keeper {
 public:
  using Say = std::function<void(const std::string&)>;
  Keeper(std::filesystem::path file, Say warn) : file_(std::move(file)), warn_(std::move(warn)) {}

  // Nothing only when there is no record, or none that makes any sense: that one is kept aside, as ".broken". Throws when
  // there is one that can't be read just now: playing on would bury it.
  State load() const;
  bool save(const State& state) const;  // true: it is on the disk

 private:
  std::filesystem::path beside(const char* ending) const { return file_.string() + ending; }
  std::optional<State> read(const std::filesystem::path& file) const;
  std::filesystem::path file_;  // "": nothing is kept
  Say warn_;
};

}  // namespace practice
