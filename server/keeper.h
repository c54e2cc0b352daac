// The captains' record: one file, written as a whole, and the generation before it to fall back on.
#pragma once
#include "pch.h"
#include "state.pb.h"

namespace practice {

class Keeper {
 public:
  using Say = std::function<void(const std::string&)>;
  Keeper(std::filesystem::path file, Say warn) : file_(std::move(file)), warn_(std::move(warn)) {}

  // Empty if there is no record yet, or only a spoilt one, which is kept as ".broken". Throws if the record can't be
  // read just now: else the next save would write over it.
  State load() const;
  bool save(const State& state) const;  // true: it is on the disk

 private:
  std::filesystem::path beside(const char* ending) const { return file_.string() + ending; }
  std::optional<State> read(const std::filesystem::path& file) const;
  std::filesystem::path file_;  // "": nothing is kept
  Say warn_;
};

}  // namespace practice
