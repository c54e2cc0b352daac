// Files. Every loader finds its files here: on phones first among the downloaded updates, then in the content pack.
// Names come from tables, layouts, the server and chat texts: absolute names, "..", backslashes and empty parts are
// refused, so that none leaves these folders.
#pragma once
#include "pch.h"

class Files {
 public:
  // `content`: the packed content; `writable`: settings and downloads.
  void init(std::filesystem::path content, std::filesystem::path writable);
  bool downloads = true;  // newer files in "upd/" come first; they are for phones, which update themselves
  static bool safe(std::string_view name);
  const std::filesystem::path& content() const { return content_; }
  const std::filesystem::path& writable() const { return writable_; }

  std::filesystem::path find(std::string_view name) const;  // "" when there is none, or it isn't safe
  bool exists(std::string_view name) const { return !find(name).empty(); }
  std::optional<std::string> read(std::string_view name) const;

  // Below the writable folder. False when it could not be done, wholly.
  bool write(std::string_view name, std::string_view bytes, int mode = 0644);  // through a temporary file and a rename
  std::optional<std::string> readWritable(std::string_view name) const;
  bool rename(std::string_view from, std::string_view to);  // atomic, replaces
  bool makeFolder(std::string_view name);                   // one level
  bool remove(std::string_view name);                       // a file or a tree
  // Called before each change on disk, so that tests can stop the program at any of them.
  std::function<void(const char* operation, const std::string& name)> beforeChange;

 private:
  std::filesystem::path content_, writable_;
};
Files& files();
std::string md5Hex(std::string_view bytes);
