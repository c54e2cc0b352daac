/*
 * Gives the tests their paths, scratch folders and a reading of the heap, and runs a hook from
 * clock.h while globals are being initialised.
 */
#include "fixtures.h"

#include <malloc.h>
#include <stdlib.h>
#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/allocator_interface.h>
#endif

#include "clock.h"

const bool begun = (beginOnQuietDay(), true);

std::filesystem::path fixtures(const std::string& path) { return std::filesystem::path(FIXTURES) / path; }

std::filesystem::path freshFolder() {
  // mkdtemp writes over the six X in place, so it needs a mutable string.
  auto name = (std::filesystem::temp_directory_path() / "seacards-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no folder for a test", name, std::error_code());
  return name;
}

size_t takenMemory() {
#if defined(__SANITIZE_ADDRESS__)
  return __sanitizer_get_current_allocated_bytes();
#else
  const auto heap = mallinfo2();
  return heap.uordblks + heap.hblkhd;  // small blocks, and large ones
#endif
}
