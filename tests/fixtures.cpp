#include "fixtures.h"

#include <stdlib.h>

#include "clock.h"

const bool begun = (beginOnQuietDay(), true);

std::filesystem::path fixtures(const std::string& path) { return std::filesystem::path(FIXTURES) / path; }

std::filesystem::path freshFolder() {
  auto name = (std::filesystem::temp_directory_path() / "seacards-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no folder for a test", name, std::error_code());
  return name;
}
