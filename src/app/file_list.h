// The list of the content's files that the update service and the package keep: "flist", a record in the text form of a
// script language. It is read as data and never run.
#pragma once
#include "json.h"

struct FileInfo {
  std::string name;   // at the service
  std::string place;  // on the device: names of the App Store variant lose their mark
  std::string code;   // digest
  int64_t size = 0;
  bool matches(std::string_view bytes) const;
};

struct FileList {
  std::string version;                // of the content
  double appVersion = 1;              // of the app that it belongs to
  std::vector<std::string> dirPaths;  // parents before children
  std::vector<FileInfo> fileInfoList;

  // Nothing for a text that is more than data, or names anything outside of its folder.
  static std::optional<FileList> parse(std::string_view text);
};

// `return { texts, numbers and lists of them }`; nothing for anything else.
std::optional<Json> parseRecord(std::string_view text);
std::string fileCode(std::string_view bytes);  // MD5 of the bytes written as upper-case hexadecimal digits
