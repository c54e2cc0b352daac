// The game's tables, read as the client reads them.
#pragma once
#include "pch.h"
#include "table.h"

namespace practice {

// Reads a table; it is empty if the file is missing. A broken one is named once.
std::unique_ptr<TableFile> readTable(const std::filesystem::path& file);

bool holds(const Row& list, int number);  // of plain numbers

class Tables {
 public:
  explicit Tables(std::filesystem::path folder) : folder_(std::move(folder)) {}
  Row operator[](const std::string& table);  // all its rows, or the one record that it is
  template <class Id> Row row(const std::string& table, const Id& id) { return (*this)[table][id]; }

 private:
  std::filesystem::path folder_;
  std::map<std::string, std::unique_ptr<TableFile>> tables_;
};

}  // namespace practice
