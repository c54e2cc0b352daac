#pragma once
#include <filesystem>

std::filesystem::path fixtures(const std::string& path);  // below tests/
std::filesystem::path freshFolder();                      // one that nobody had: a killed run leaves its own behind
size_t takenMemory();                                     // of the heap, in bytes; the sanitizers have one of their own
