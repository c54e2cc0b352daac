#include "update.h"

#include <fstream>

#include "files.h"
#include "http.h"

namespace fs = std::filesystem;

namespace {

const std::string kFolder = "upd", kLeaving = "upd.old";   // both below the writable folder
const std::string kList = "upd/flist", kCommitted = "upd/flist.upd", kPackagedList = "res/flist";
constexpr double kPatience = 60;

std::string placed(const FileInfo& file) { return kFolder + "/" + file.place; }
std::string staged(const FileInfo& file) { return placed(file) + ".upd"; }
bool there(const std::string& name) {
  std::error_code error;
  return fs::exists(files().writable() / name, error);
}

std::optional<FileList> readList(const std::optional<std::string>& text) { return text ? FileList::parse(*text) : std::nullopt; }
std::optional<FileList> packagedList() {
  std::ifstream in(files().content() / kPackagedList, std::ios::binary);
  return in ? FileList::parse(std::string(std::istreambuf_iterator<char>(in), {})) : std::nullopt;
}

// All at once, as far as anyone can see who starts after a kill.
void dropDownloads() {
  files().remove(kLeaving);
  files().rename(kFolder, kLeaving);
  files().remove(kLeaving);
}

// What an old version or a run that was cut short has left.
bool removeUnlisted(const FileList& list) {
  std::set<std::string> listed{kList, kCommitted};
  for (auto& file : list.fileInfoList) listed.insert({placed(file), staged(file)});
  std::vector<std::string> gone;
  std::error_code error;
  for (fs::recursive_directory_iterator at(files().writable() / kFolder, error), end; !error && at != end; at.increment(error)) {
    const auto name = at->path().lexically_relative(files().writable()).generic_string();
    if (!fs::is_directory(at->status()) && !listed.contains(name)) gone.push_back(name);
  }
  return !error && std::ranges::all_of(gone, [](auto& name) { return files().remove(name); });
}

bool putInPlace(const FileList& list) {
  for (auto& file : list.fileInfoList)
    if (there(staged(file)) && !files().rename(staged(file), placed(file))) return false;
  return removeUnlisted(list) && files().rename(kCommitted, kList);
}

}  // namespace

std::optional<FileList> Update::currentList() {
  auto list = readList(files().readWritable(kList));
  return list ? list : packagedList();
}

void Update::settle() {
  if (there(kLeaving)) files().remove(kLeaving);
  if (there(kCommitted)) {
    const auto list = readList(files().readWritable(kCommitted));
    if (list && !putInPlace(*list)) return warn("can't finish the update in {}", (files().writable() / kFolder).string());
    if (!list) dropDownloads();
  }
  if (!there(kList)) return;
  const auto list = readList(files().readWritable(kList)), packaged = packagedList();
  if (!list || (packaged && packaged->appVersion > list->appVersion)) dropDownloads();
}

Update::Update(Options options) : options_(std::move(options)) {
  begin();
}

void Update::begin() {
  const auto current = currentList();
  if (!files().makeFolder(kFolder) || !current) return end(OTHER_ERROR);
  current_ = *current;
  if (options_.bigVersion != current_.appVersion) {
    dropDownloads();
    return options_.done({.version = "-1", .needNewApp = true});
  }
  request("flist", [this](auto& text) { onList(text); });
}

void Update::request(const std::string& name, std::function<void(const std::string&)> fn) {
  lastRequested_ = name;
  std::string url = options_.server;
  for (const char c : name) url += c == '/' ? "/" : percentEncode({&c, 1});
  const bool started = http().get(url, whileAlive([this, fn = std::move(fn)](const HttpResult& answer) {
    if (answer.state == HttpResult::inProgress) {
      if (!due_.empty()) options_.progress(received_ + answer.received, total_);
    } else if (answer.state == HttpResult::completed && answer.status == 200) {
      fn(answer.body);
    } else {
      end(NETWORK_ERROR);
    }
  }), kPatience);
  if (!started) end(NETWORK_ERROR);
}

void Update::onList(const std::string& text) {
  const auto list = FileList::parse(text);
  if (!list) return end(OTHER_ERROR);
  fresh_ = *list, freshText_ = text;
  if (fresh_.version == current_.version) return end(SUCCESSED);
  for (auto& dir : fresh_.dirPaths)
    if (!there(kFolder + "/" + dir) && !files().makeFolder(kFolder + "/" + dir)) return end(OTHER_ERROR);
  compare();
  next();
}

void Update::compare() {
  std::unordered_map<std::string_view, std::string_view> codes;
  for (auto& file : current_.fileInfoList) codes.emplace(file.place, file.code);
  for (auto& file : fresh_.fileInfoList) {
    const auto waiting = files().readWritable(staged(file));
    const auto known = codes.find(file.place);
    if (known != codes.end() && known->second == file.code) {
      if (waiting) files().remove(staged(file));   // of a version that never came
      continue;
    }
    if (waiting && file.matches(*waiting)) continue;
    print("需要更新的文件:{}", file.name);
    due_.push_back(&file);
    total_ += file.size;
  }
}

void Update::next() {
  options_.progress(received_, total_);
  if (fetched_ == due_.size()) return commit();
  const FileInfo& file = *due_[fetched_++];
  request(file.name, [this, &file](auto& body) { onFile(file, body); });
}

void Update::onFile(const FileInfo& file, const std::string& body) {
  if (!file.matches(body)) return end(MD5_ERROR);
  print("下载资源文件:{}", staged(file));
  if (!files().write(staged(file), body)) return end(OTHER_ERROR);
  received_ += file.size;
  next();
}

void Update::commit() {
  const bool done = files().write(kCommitted, freshText_) && putInPlace(fresh_);
  end(done ? SUCCESSED : OTHER_ERROR);
}

void Update::end(Result result) {
  if (result == SUCCESSED) return options_.done({.version = fresh_.version});
  auto error = fmt::format("code:{}", int(result));
  if (!lastRequested_.empty()) error += " file:" + lastRequested_;
  options_.done({.version = "-1", .httpError = error});
}
