#include "fixtures.h"

std::filesystem::path fixtures(const std::string& path) { return std::filesystem::path(FIXTURES) / path; }
