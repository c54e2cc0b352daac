// The hot update: fetches what the service has newer than this device, into the folder that every loader searches
// first. Killed at any moment it leaves the old version or the new one, whole:
//   fetching     each new file waits beside its old one as NAME.upd; the next run takes up what is there already, also
//                the beginning of a file. In place of an old file that becomes a folder waits FOLDER.upd
//   committed    the new list stands as "flist.upd", all its files are there: from now on the update only goes on
//   settled      files in place, what the version doesn't list deleted, the new list renamed to "flist" at the very end
#pragma once
#include "file_list.h"
#include "http.h"
#include "scheduler.h"

// What the start has found out, for the game.
struct Launched {
  std::string version = "0.0.0";  // of the content; "-1" after an update that failed
  bool needNewApp = false;        // this one is too old for the service
  std::string httpError;          // why the update failed: a code, or words for the player
};

class Update : Owner {
 public:
  enum Result { SUCCESSED, NETWORK_ERROR, MD5_ERROR, OTHER_ERROR };
  struct Options {
    std::string server;                                             // the address that names are added to
    double bigVersion = 1;                                          // of the app that the service expects
    std::set<std::string> damaged;                                  // to be fetched anew, whatever the version
    std::function<void(int64_t received, int64_t total)> progress;  // bytes; from the moment when they are known
    std::function<void(const Launched&)> done;
  };
  explicit Update(Options options);

  // Before anything is read from the folder: takes a committed update to its end, drops what an older app has left.
  static void settle();
  static std::optional<FileList> currentList();
  // Downloaded files that are cut, changed or gone. It reads them all: for a thread of its own, after settle().
  static std::set<std::string> damaged();

 private:
  void begin();
  void request(const std::string& name, const Http::Part& part, Http::Fn fn);
  void onList(const HttpResult& answer);
  bool makeFolders();
  void compare();
  void refuse(int64_t room);
  void next();
  void fetch(const FileInfo& file);
  void onFile(const FileInfo& file, const HttpResult& answer);
  void commit();
  void end(Result result);

  Options options_;
  FileList current_, fresh_;
  std::vector<const FileInfo*> due_;  // to be fetched
  size_t fetched_ = 0;
  int64_t received_ = 0, total_ = 0;
  std::string freshText_, lastRequested_;
  std::string begun_;  // what an earlier run has of the file that is being fetched
};
