// Notices of the game's own that come round every few minutes, each at its hours and for its players.
#pragma once
#include "json.h"
#include "scheduler.h"
#include "signal.h"

namespace legacy {

// Who and when a notice is chosen for.
struct NoticeMoment {
  int time = 0;  // of the day: 930 is half past nine
  int channel = 0, level = 0, vip = 0;
};
bool noticeFits(const Json& entry, const NoticeMoment& now);

class LocalNoticeManager : Owner {
 public:
  void init();  // fetches them, once
  void onLoaded(const std::string& answer);
  void pickOne();                             // one turn: at most one notice
  Signal<const std::string&> addLocalNotice;  // "[公告]:" and the text, for the main screen and the chat
  std::function<bool()> isBattle = [] { return false; };

 private:
  std::vector<Json> entries_;
  size_t next_ = 0;
};

}  // namespace legacy
