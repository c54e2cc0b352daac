#pragma once
#include <filesystem>

std::filesystem::path fixtures(const std::string& path);  // below tests/
