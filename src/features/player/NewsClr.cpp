// What the server has to tell everyone: its announcement, and the notices that scroll by.
#include "NoticePanel.h"
#include "NotificationPanel.h"
#include "clock.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "guide.pb.h"
#include "talk.pb.h"
#include "ui_keys.h"

namespace {

constexpr int kNotice = 4;  // among the kinds of talk
constexpr int kTipEvery = 5, kMostCopies = 100;
constexpr size_t kMostWaiting = 200;  // an hour of them

class NewsClr : public Clr {
 public:
  NewsClr() {
    on<GuideGonggaoResultMessage>([](auto& news) {
      if (news.msg().empty()) return;
      gameUI().comes(GameUI::News::offer, [text = news.msg()] { gameUI().openOrGet<NoticePanel>().show(text); });
    });
    on<TalkResultMessage>([this](auto& talk) {
      for (auto& item : talk.msgitem())
        if (item.type() == kNotice) queue(item);
    });
  }

 private:
  void queue(const TalkMessageItem& notice);
  int notificationCount_ = 1;
  bool begun_ = false;  // somebody has queued a line: this room, or the main screen its first tip
};

// Puts a notice into the queue. The first one and urgent ones go to the front, as many times as the server asks, and
// once to the end. Now and then a tip follows.
void NewsClr::queue(const TalkMessageItem& notice) {
  auto& waiting = dataCenter().notifications();
  if (waiting.size() >= kMostWaiting) return;
  const bool first = !std::exchange(begun_, true) && waiting.empty() && !gameUI().get(kCCB_MainPanel);
  if (!first) waiting.push_back(notice.msg());
  if (first || notice.isinsertbefore() == 1) {
    const int copies = std::clamp(notice.repeatednum(), 1, kMostCopies);
    waiting.insert(waiting.begin(), size_t(copies), notice.msg());
    notificationCount_ += copies;
  } else {
    if (++notificationCount_ % kTipEvery == 0) {
      if (auto tip = drawTip(); !tip.empty()) waiting.push_back(std::move(tip));
      ++notificationCount_;
    }
  }
  showNotices();
}

const RegisterClr<NewsClr> registered;

}  // namespace
