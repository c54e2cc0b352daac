#include "tables.h"
#include "log.h"
#include <fstream>

namespace practice {

std::unique_ptr<TableFile> readTable(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) return nullptr;
  const std::string text{std::istreambuf_iterator<char>(in), {}};
  std::string fault;
  auto table = TableFile::parse(file.string(), text, fault);
  if (!table) warnOnce("{} is broken: {}", file.string(), fault);
  return table;
}

bool holds(const Row& list, int number) {
  return std::ranges::any_of(list, [number](const Row& one) { return one.num() == number; });
}

Row Tables::operator[](const std::string& table) {
  auto found = tables_.find(table);
  if (found == tables_.end()) found = tables_.emplace(table, readTable(folder_ / (table + ".json"))).first;
  return found->second ? found->second->root() : Row();
}

}  // namespace practice
