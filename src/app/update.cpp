/*
 * Brings the files in the upd folder up to a list fetched from the server. The constructor starts
 * a chain of answers: begin asks for the list, onList finds what differs from the current one, and
 * next and fetch load one file at a time under a waiting name ending in ".upd". Files in use stay
 * as they are until commit writes the new list as upd/flist.upd and putInPlace moves everything.
 * If that is cut short, settle finishes it at a later start; before that, currentList still names
 * the old version.
 */
#include "update.h"

#include <fstream>

#include "files.h"

namespace fs = std::filesystem;

namespace {

const std::string kFolder = "upd", kLeaving = "upd.old";  // both below the writable folder
const std::string kList = "upd/flist", kCommitted = "upd/flist.upd", kPackagedList = "res/flist";
constexpr int64_t kLongestList = 32 << 20;
constexpr int64_t kLeftForTheGame = 1 << 20;  // what it has to remember, with the update in place

fs::file_type kindOf(const std::string& name) {
  std::error_code error;
  return fs::symlink_status(files().writable() / name, error).type();
}
bool there(const std::string& name) { return kindOf(name) != fs::file_type::not_found; }
bool isFolder(const std::string& name) { return kindOf(name) == fs::file_type::directory; }
bool isFile(const std::string& name) { return there(name) && !isFolder(name); }

// Where a new folder can wait while the old version is in use: beside a file that is in its way.
std::string besideOld(std::string folder) {
  // Tries each leading part of the path. For "ui/icons" with a file at upd/ui, the part "ui" is in
  // the way and the answer is "upd/ui.upd/icons"; with nothing in the way it is "upd/ui/icons".
  // The min turns a missing slash into the whole path.
  for (size_t at = 0; at < folder.size(); ++at) {
    at = std::min(folder.find('/', at), folder.size());
    if (isFile(kFolder + "/" + folder.substr(0, at))) return kFolder + "/" + folder.insert(at, ".upd");
  }
  return kFolder + "/" + folder;
}

std::string placed(const FileInfo& file) { return kFolder + "/" + file.place; }
// The answer depends on the disk: "ui/a.png" waits as "upd/ui/a.png.upd", or as
// "upd/ui.upd/a.png.upd" while a file holds the name ui. Once that folder has moved, the same call
// gives the first.
std::string staged(const FileInfo& file) {
  const size_t name = file.place.rfind('/') + 1;
  return (name ? besideOld(file.place.substr(0, name - 1)) : kFolder) + "/" + file.place.substr(name) + ".upd";
}

std::optional<FileList> readList(const std::optional<std::string>& text) {
  return text ? FileList::parse(*text) : std::nullopt;
}
std::optional<FileList> packagedList() {
  std::ifstream in(files().content() / kPackagedList, std::ios::binary);
  return in ? FileList::parse(std::string(std::istreambuf_iterator<char>(in), {})) : std::nullopt;
}

int64_t freeSpace() {
  std::error_code error;
  const auto space = fs::space(files().writable(), error);
  // Where the space can't be told, it counts as unlimited, so the update is tried rather than
  // refused.
  return error ? INT64_MAX : int64_t(std::min<uintmax_t>(space.available, INT64_MAX));
}

// Removes all downloads in one step: a start after a kill finds them all or none.
void dropDownloads() {
  files().remove(kLeaving);
  // The rename is the one step. Removal takes many, and settle finishes it if it was cut short.
  files().rename(kFolder, kLeaving);
  files().remove(kLeaving);
}

// Removes what the list doesn't name: files of old versions, or of a run that was cut short.
bool removeUnlisted(const FileList& list) {
  std::set<std::string> listed{kList, kCommitted};
  for (auto& file : list.fileInfoList) listed.insert({placed(file), staged(file)});
  std::vector<std::string> gone;
  std::error_code error;
  for (fs::recursive_directory_iterator at(files().writable() / kFolder, error), end; !error && at != end;
       at.increment(error)) {
    const auto name = at->path().lexically_relative(files().writable()).generic_string();
    if (!fs::is_directory(at->status()) && !listed.contains(name)) gone.push_back(name);
  }
  return !error && std::ranges::all_of(gone, [](auto& name) { return files().remove(name); });
}

// A file in the way of a folder goes first, and a folder in the way of a file.
bool move(const std::string& from, const std::string& to) {
  return (!there(to) || isFolder(from) == isFolder(to) || files().remove(to)) && files().rename(from, to);
}

// Can be repeated after a stop: what has moved no longer waits and is passed over. Folders go
// first, since staged then looks for their files at the final place. kCommitted becomes kList
// last, so until all is done settle finds it and tries again.
bool putInPlace(const FileList& list) {
  for (auto& dir : list.dirPaths) {
    const auto folder = kFolder + "/" + dir;
    if (!isFolder(folder) && isFolder(folder + ".upd") && !move(folder + ".upd", folder)) return false;
  }
  for (auto& file : list.fileInfoList)
    if (isFile(staged(file)) && !move(staged(file), placed(file))) return false;
  return removeUnlisted(list) && files().rename(kCommitted, kList);
}

}  // namespace

std::optional<FileList> Update::currentList() {
  auto list = readList(files().readWritable(kList));
  return list ? list : packagedList();
}

std::set<std::string> Update::damaged() {
  std::set<std::string> places;
  const auto list = readList(files().readWritable(kList)), packaged = packagedList();
  if (!list) return places;
  std::unordered_map<std::string_view, std::string_view> codes;
  if (packaged)
    for (auto& file : packaged->fileInfoList) codes.emplace(file.place, file.code);
  for (auto& file : list->fileInfoList) {
    const auto bytes = files().readWritable(placed(file));
    const auto own = codes.find(file.place);  // what the package has alike was never fetched
    if (bytes ? !file.matches(*bytes) : own == codes.end() || own->second != file.code) places.insert(file.place);
  }
  return places;
}

void Update::settle() {
  if (there(kLeaving)) files().remove(kLeaving);
  if (there(kCommitted)) {
    const auto list = readList(files().readWritable(kCommitted));
    if (list && !putInPlace(*list))
      return warn("can't finish the update in {}", (files().writable() / kFolder).string());
    // An unreadable list can't say which files belong to the update or were already moved, so all
    // downloads go.
    if (!list) dropDownloads();
  }
  if (!there(kList)) return;
  const auto list = readList(files().readWritable(kList)), packaged = packagedList();
  if (!list || (packaged && packaged->appVersion > list->appVersion)) dropDownloads();
}

Update::Update(Options options) : options_(std::move(options)) { begin(); }

// Runs in the constructor, so `done` may be called before the owner has the Update in hand.
void Update::begin() {
  const auto current = currentList();
  if (!files().makeFolder(kFolder) || !current) return end(OTHER_ERROR);
  current_ = *current;
  if (options_.bigVersion != current_.appVersion) {
    dropDownloads();
    return options_.done({.version = "-1", .needNewApp = true});
  }
  request("flist", {.most = kLongestList}, [this](auto& answer) { onList(answer); });
}

void Update::request(const std::string& name, const Http::Part& part, Http::Fn fn) {
  lastRequested_ = name;
  std::string url = options_.server;
  for (const char c : name) url += c == '/' ? "/" : percentEncode({&c, 1});
  const bool started =
      http().download(url, part, whileAlive([this, start = part.start, fn = std::move(fn)](const HttpResult& answer) {
                        if (answer.state != HttpResult::inProgress) return fn(answer);
                        // Silent while the list loads, as due_ is still empty. `start` counts the
                        // part resumed from disk: 5000 bytes finished, 2000 resumed and 300 new
                        // report 7300.
                        if (!due_.empty()) options_.progress(received_ + start + answer.received, total_);
                      }));
  if (!started) end(NETWORK_ERROR);
}

void Update::onList(const HttpResult& answer) {
  if (answer.state != HttpResult::completed || answer.status != 200) return end(NETWORK_ERROR);
  const auto list = FileList::parse(answer.body);
  if (!list) return end(OTHER_ERROR);
  // compare puts pointers to these entries into due_, so fresh_ must not change after it.
  fresh_ = *list;
  freshText_ = answer.body;
  if (fresh_.version == current_.version && options_.damaged.empty()) return end(SUCCESSED);
  if (!makeFolders()) return end(OTHER_ERROR);
  compare();
  const int64_t room = freeSpace() - kLeftForTheGame;
  room < total_ ? refuse(room) : next();
}

bool Update::makeFolders() {
  return std::ranges::all_of(fresh_.dirPaths, [](auto& dir) {
    const auto folder = besideOld(dir);
    if (isFile(folder)) files().remove(folder);  // it waited for a version that never came
    return isFolder(folder) || files().makeFolder(folder);
  });
}

void Update::compare() {
  std::unordered_map<std::string_view, std::string_view> codes;
  for (auto& file : current_.fileInfoList) codes.emplace(file.place, file.code);
  for (auto& file : fresh_.fileInfoList) {
    if (isFolder(staged(file))) files().remove(staged(file));  // of a version that never came
    const auto waiting = files().readWritable(staged(file));
    const auto known = codes.find(file.place);
    if (known != codes.end() && known->second == file.code && !options_.damaged.contains(file.place)) {
      // A leftover here would be moved over the good file by putInPlace.
      if (waiting) files().remove(staged(file));
      continue;
    }
    if (waiting && file.matches(*waiting)) continue;
    print("需要更新的文件:{}", file.name);
    due_.push_back(&file);
    total_ += file.size;
  }
}

// There is too little room. What was fetched is removed: the player needs the space.
void Update::refuse(int64_t room) {
  for (auto& file : fresh_.fileInfoList) files().remove(staged(file));
  // Goes up to the next million, and the -1 below turns that into rounding down: 2500000 bytes
  // needed read 3, the same number left reads 2, and a negative room reads 0.
  const auto megabytes = [](int64_t bytes) { return std::max<int64_t>(bytes, 0) / 1'000'000 + 1; };
  options_.done({.version = "-1",
                 .httpError = fmt::format("更新需要{}MB空间，这台设备只剩{}MB。\n请清理后重新启动游戏。",
                                          megabytes(total_), megabytes(room) - 1)});
}

void Update::next() {
  options_.progress(received_, total_);
  if (fetched_ == due_.size()) return commit();
  fetch(*due_[fetched_++]);
}

void Update::fetch(const FileInfo& file) {
  begun_ = files().readWritable(staged(file)).value_or("");
  // A beginning as long as the file has already failed to match in compare, so the file starts
  // from 0. With 400 of 1000 bytes waiting, the request starts at 400.
  if (int64_t(begun_.size()) >= file.size) begun_.clear();
  const auto start = int64_t(begun_.size());
  request(file.name, {.start = start, .most = file.size}, [this, &file](auto& answer) { onFile(file, answer); });
}

void Update::onFile(const FileInfo& file, const HttpResult& answer) {
  // 206 brings what follows the beginning; 200 brings the whole file, so the beginning is left
  // out.
  const auto body = answer.status == 206 ? begun_ + answer.body : answer.body;
  if (answer.status != 200 && answer.status != 206) {
    if (answer.status && !begun_.empty()) files().remove(staged(file));  // the service can't go on from there
    return end(NETWORK_ERROR);
  }
  if (answer.state == HttpResult::failed) {
    if (!body.empty()) files().write(staged(file), body);  // the next start goes on from there
    return end(NETWORK_ERROR);
  }
  if (!file.matches(body)) {
    // One new attempt at most: after the removal fetch finds no beginning, so a second mismatch
    // ends here.
    if (begun_.empty()) return end(MD5_ERROR);
    files().remove(staged(file));  // its beginning was another version's
    return fetch(file);
  }
  print("下载资源文件:{}", staged(file));
  if (!files().write(staged(file), body)) return end(OTHER_ERROR);
  received_ += file.size;
  next();
}

void Update::commit() {
  // Writing the list commits the update: if putInPlace fails after it, this run reports an error,
  // but settle goes on from there at a later start.
  const bool done = files().write(kCommitted, freshText_) && putInPlace(fresh_);
  end(done ? SUCCESSED : OTHER_ERROR);
}

void Update::end(Result result) {
  if (result == SUCCESSED) return options_.done({.version = fresh_.version});
  auto error = fmt::format("code:{}", int(result));
  if (!lastRequested_.empty()) error += " file:" + lastRequested_;
  options_.done({.version = "-1", .httpError = error});
}
