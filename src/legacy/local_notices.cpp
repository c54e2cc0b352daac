/*
 * Fetches a list of notices over HTTP and on a repeating timer passes on at most one that fits the
 * hour, the channel and the player. init() starts the fetch, onLoaded() keeps the entries and
 * starts the timer, and pickOne() walks on from next_, so that the turns go round the list.
 */
#include "local_notices.h"

#include "channel.h"
#include "clock.h"
#include "data_center.h"
#include "http.h"
#include "log.h"
#include "net_constants.h"

namespace legacy {
namespace {

// Whatever isn't a digit separates numbers: "09:00-21:30" gives 9, 0, 21, 30.
std::vector<int> numbersIn(std::string_view text) {
  std::vector<int> all;
  bool inside = false;
  for (char c : text) {
    const bool digit = c >= '0' && c <= '9';
    if (digit && !inside) all.push_back(0);
    // Capped before the next digit comes, so the product stays below 2^31 however long the run of
    // digits is.
    if (digit) all.back() = std::min(all.back() * 10 + (c - '0'), 100'000'000);
    inside = digit;
  }
  return all;
}

// No range fits everyone, a text without digits no one. "10-20" takes both ends in, and "5" means
// exactly 5.
bool inRange(const Json& range, int value) {
  if (range.isNull()) return true;
  const auto ends = numbersIn(range.text());
  if (ends.empty()) return false;
  return ends.size() > 1 ? ends[0] <= value && value <= ends[1] : ends[0] == value;
}

// "09:00-21:30". A text without two times holds at no time.
bool inHours(const Json& hours, int now) {
  if (hours.isNull()) return true;
  const auto parts = numbersIn(hours.text());
  return parts.size() >= 4 && parts[0] * 100 + parts[1] <= now && now <= parts[2] * 100 + parts[3];
}

}  // namespace

bool noticeFits(const Json& entry, const NoticeMoment& now) {
  return inHours(entry["time"], now.time) && (entry["channel"].isNull() || entry["channel"].whole() == now.channel) &&
         inRange(entry["level"], now.level) && inRange(entry["vip"], now.vip);
}

void LocalNoticeManager::init() {
  const auto url = fmt::format("{}?v={}", netConstants.getLocalNoticeUrl(), randomSource().fraction());
  http().get(url, whileAlive([this](const HttpResult& result) {
               if (result.state == HttpResult::completed) onLoaded(result.body);
               else print("LocalNoticeManager load failed");
             }));
}

void LocalNoticeManager::onLoaded(const std::string& answer) {
  const auto json = Json::parse(answer);
  if (!json || (*json)["notice"].items().empty()) return print("LocalNoticeManager: no notices");
  entries_ = (*json)["notice"].items();
  next_ = 0;
  every(150, [this] { pickOne(); });
}

void LocalNoticeManager::pickOne() {
  if (entries_.empty() || isBattle()) return;
  const std::tm clock = wallClock().local(wallClock().now());
  const NoticeMoment now{clock.tm_hour * 100 + clock.tm_min, channel().CHANNEL, dataCenter().level(),
                         dataCenter().vip()};
  do {
    const Json& entry = entries_[next_];
    // Moved on before the test, so the next turn starts behind the notice shown. A turn ends at
    // the end of the list: of three entries, starting at 1, it tries 1 and 2 and leaves 0 for the
    // next turn.
    next_ = (next_ + 1) % entries_.size();
    if (noticeFits(entry, now)) return addLocalNotice("[公告]:" + entry["content"].text());
  } while (next_);
}

}  // namespace legacy
