#include "folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>

bool lockFolder(const std::filesystem::path& folder) {
  // It stays open until the program ends.
  const int file = ::open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  return file < 0 || ::flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}
