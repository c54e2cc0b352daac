#include "file_list.h"

#include <charconv>

#include "channel.h"
#include "files.h"

namespace {

constexpr int kDeepest = 16;
constexpr size_t kMostNames = 100;  // in one table
constexpr int64_t kLargest = 1'000'000'000'000;

// A recursive descent over the text; whatever it doesn't know ends it.
class RecordReader {
 public:
  explicit RecordReader(std::string_view text) : rest_(text) {}

  Json record() {
    if (word() != "return") refuse();
    Json table = value(0);
    take(';');
    if (!rest_.empty() || !table.isObject()) refuse();
    return table;
  }

 private:
  [[noreturn]] static void refuse() { throw std::invalid_argument("not a record"); }

  // Skips blanks, and comments to the end of their lines.
  void skip() {
    while (true) {
      rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size()));
      if (!rest_.starts_with("--")) return;
      if (rest_.starts_with("--[")) refuse();
      rest_.remove_prefix(std::min(rest_.find('\n'), rest_.size()));
    }
  }
  bool take(char sign) {
    skip();
    if (!rest_.starts_with(sign)) return false;
    rest_.remove_prefix(1);
    skip();
    return true;
  }
  std::string word() {
    skip();
    size_t end = 0;
    while (end < rest_.size() && (std::isalnum(uint8_t(rest_[end])) || rest_[end] == '_')) ++end;
    const std::string word(rest_.substr(0, end));
    rest_.remove_prefix(end);
    skip();
    return word;
  }

  Json value(int depth) {
    skip();
    if (rest_.empty() || depth > kDeepest) refuse();
    if (rest_[0] == '{') return table(depth);
    return rest_[0] == '"' || rest_[0] == '\'' ? Json(text()) : number();
  }

  Json number() {
    double read = 0;
    const auto [end, error] = std::from_chars(rest_.begin(), rest_.end(), read);
    if (error != std::errc() || !std::isfinite(read) || std::abs(read) > 1e15) refuse();
    rest_.remove_prefix(size_t(end - rest_.begin()));
    return read == std::floor(read) ? Json(int64_t(read)) : Json(read);
  }

  std::string text() {
    const char quote = rest_[0];
    std::string out;
    for (size_t i = 1; i < rest_.size() && rest_[i] != '\n'; ++i) {
      if (rest_[i] == quote) {
        rest_.remove_prefix(i + 1);
        return out;
      }
      out += rest_[i] == '\\' ? escaped(i) : rest_[i];
    }
    refuse();
  }

  char escaped(size_t& i) const {
    if (++i == rest_.size()) refuse();
    static constexpr std::string_view signs = "ntr\\\"'", meanings = "\n\t\r\\\"'";
    if (const size_t at = signs.find(rest_[i]); at != signs.npos) return meanings[at];
    int code = -1;
    const auto [end, error] = std::from_chars(&rest_[i], &rest_[i] + std::min<size_t>(3, rest_.size() - i), code);
    if (error != std::errc() || code < 0 || code > 255) refuse();
    i = size_t(end - rest_.begin()) - 1;
    return char(code);
  }

  // Either a list or a record with names; mixed is refused.
  Json table(int depth) {
    take('{');
    Json list = Json::array(), record = Json::object();
    while (!take('}')) {
      if (auto name = key(list.items().size() + 1); name.empty()) list.add(value(depth + 1));
      else record.set(name, value(depth + 1));
      if (record.fields().size() > kMostNames) refuse();
      if (!take(',') && !take(';') && !rest_.starts_with('}')) refuse();
    }
    if (record.fields().empty()) return list;
    if (!list.items().empty()) refuse();
    return record;
  }

  // Reads `name =` or `["name"] =`. "": an entry of a list, with its number or without.
  std::string key(size_t next) {
    skip();
    std::string name;
    if (take('[')) {
      if (rest_.empty()) refuse();
      if (rest_[0] == '"' || rest_[0] == '\'') {
        if ((name = text()).empty()) refuse();
      } else if (number().num() != double(next)) {
        refuse();
      }
      if (!take(']')) refuse();
    } else if (!rest_.empty() && (std::isalpha(uint8_t(rest_[0])) || rest_[0] == '_')) {
      name = word();
    } else {
      return "";
    }
    if (!take('=')) refuse();
    return name;
  }

  std::string_view rest_;
};

std::string placeOf(std::string name) {
  static constexpr std::pair<std::string_view, std::string_view> moved[] = {
      {"res/scripts_appstore", "res/scripts"},
      {"res/framework_precompiled_appstore.zip", "res/framework_precompiled.zip"}};
  for (auto& [from, to] : moved) {
    if (!name.starts_with(from) || (name.size() > from.size() && name[from.size()] != '/')) continue;
    return std::string(to) + name.substr(from.size());
  }
  return name;
}

// NAME.upd is taken: the update keeps its own files and folders under such names.
bool allowed(const std::string& name) {
  return Files::safe(name) && name != "flist" && (name + "/").find(".upd/") == name.npos;
}

// No file may also be the folder of another one.
bool fits(const std::map<std::string, size_t>& files, const std::vector<std::string>& dirs) {
  const auto isFolderFree = [&](const std::string& name) {
    for (size_t at = name.find('/'); at != name.npos; at = name.find('/', at + 1))
      if (files.contains(name.substr(0, at))) return false;
    return true;
  };
  return std::ranges::all_of(files, [&](auto& file) { return isFolderFree(file.first); }) &&
         std::ranges::all_of(dirs, [&](auto& dir) { return isFolderFree(dir + "/"); });
}

bool isList(const Json& json) { return !json.isNull() && !json.isObject() && json.text().empty(); }

}  // namespace

std::optional<Json> parseRecord(std::string_view text) {
  try {
    return RecordReader(text).record();
  } catch (const std::invalid_argument&) {
    return {};
  }
}

std::optional<FileList> FileList::parse(std::string_view text) {
  const auto record = parseRecord(text);
  if (!record) return {};
  const Json &dirs = (*record)["dirPaths"], &infos = (*record)["fileInfoList"];
  FileList list{.version = (*record)["version"].text(), .appVersion = std::max(1., (*record)["appVersion"].num())};
  if (list.version.empty() || !isList(dirs) || !isList(infos)) return {};

  const bool appstore = channel().AppstoreCodeFlag;
  const auto place = [&](const std::string& name) { return appstore ? placeOf(name) : name; };
  for (auto& dir : dirs.items()) {
    const auto name = place(dir["name"].text());
    if (!allowed(name)) return {};
    list.dirPaths.push_back(name);
  }
  std::map<std::string, size_t> known;
  for (auto& info : infos.items()) {
    FileInfo file{info["name"].text(), "", info["code"].text(), info["size"].whole<int64_t>()};
    file.place = place(file.name);
    if (!allowed(file.name) || !allowed(file.place) || file.size < 0 || file.size > kLargest) return {};
    // The App Store variant of a file stands after the common one, and takes its place.
    const auto [at, fresh] = known.try_emplace(file.place, list.fileInfoList.size());
    if (fresh) list.fileInfoList.push_back(file);
    else list.fileInfoList[at->second] = file;
  }
  if (!fits(known, list.dirPaths)) return {};
  return list;
}

bool FileInfo::matches(std::string_view bytes) const {
  return int64_t(bytes.size()) == size && fileCode(bytes) == code;
}

std::string fileCode(std::string_view bytes) {
  static constexpr char digits[] = "0123456789ABCDEF";
  std::string hex;
  hex.reserve(bytes.size() * 2);
  for (const char c : bytes) {
    hex += digits[uint8_t(c) >> 4];
    hex += digits[uint8_t(c) & 15];
  }
  return md5Hex(hex);
}
