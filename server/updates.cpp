#include "accounts.h"
#include "tables.h"
#include "web.h"
#include <fstream>

namespace practice {
namespace {

// A file's code is the MD5 digest of its bytes written in upper-case hexadecimal.
std::string codeOf(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  std::string hex;
  for (auto at = std::istreambuf_iterator<char>(in); at != std::istreambuf_iterator<char>(); ++at) {
    fmt::format_to(std::back_inserter(hex), "{:02X}", uint8_t(*at));
  }
  return hexDigest("MD5", hex);
}

}  // namespace

std::string fileList(const std::filesystem::path& folder) {
  const auto version = readTable(folder / "version");
  if (!version) throw std::runtime_error("an update needs a file `version`");
  std::map<std::string, std::filesystem::path> files, folders;  // sorted: parents before children
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    auto name = entry.path().lexically_relative(folder).generic_string();
    if (name == "version" || name == "version_appstore") continue;
    (entry.is_directory() ? folders : files)[name] = entry.path();
  }
  const Row about = version->root();
  std::string text = fmt::format("return {{\n  version = \"{}\",\n  appVersion = {},\n  dirPaths = {{\n",
                                 about.text("tappVersion"), std::max(1, about.num("bigVersion")));
  for (auto& [name, path] : folders) text += fmt::format("    {{ name = \"{}\" }},\n", name);
  text += "  },\n  fileInfoList = {\n";
  for (auto& [name, path] : files) {
    text += fmt::format("    {{ name = \"{}\", code = \"{}\", size = {} }},\n", name, codeOf(path),
                        std::filesystem::file_size(path));
  }
  return text + "  },\n}\n";
}

}  // namespace practice
