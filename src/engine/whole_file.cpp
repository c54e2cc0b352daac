#include "whole_file.h"

#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

bool writeNew(const fs::path& path, std::string_view bytes, int mode) {
  ::unlink(path.c_str());  // what an interrupted write left, perhaps with another mode
  const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
  if (file < 0) return false;
  bool good = true;
  while (good && !bytes.empty()) {
    const ssize_t n = ::write(file, bytes.data(), bytes.size());
    if (n > 0) bytes.remove_prefix(size_t(n));
    else good = n < 0 && errno == EINTR;
  }
  if (good) good = ::fsync(file) == 0;
  return ::close(file) == 0 && good;
}

// Writes a folder to the disk: only then do the names of its files survive a power cut.
void keepNames(const fs::path& folder) {
  const int file = ::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file < 0) return;
  ::fsync(file);
  ::close(file);
}

}  // namespace

std::optional<std::string> readWhole(const fs::path& file) {
  std::error_code error;
  if (!fs::is_regular_file(file, error)) return {};
  std::ifstream in(file, std::ios::binary | std::ios::ate);
  if (!in) return {};
  std::string bytes(size_t(in.tellg()), '\0');
  in.seekg(0);
  if (!in.read(bytes.data(), std::streamsize(bytes.size()))) return {};
  return bytes;
}

bool writeWhole(const fs::path& file, std::string_view bytes, int mode, const std::function<void()>& beforeReplacing) {
  fs::path part = file;
  part += ".part";
  std::error_code error;
  bool good = writeNew(part, bytes, mode);
  if (good) {
    if (beforeReplacing) beforeReplacing();
    fs::rename(part, file, error);
    good = !error;
  }
  if (good) keepNames(file.parent_path());
  else fs::remove(part, error);
  return good;
}
