// What the server has to tell everyone: its announcement, and the notices that scroll by.
#include "NotificationPanel.h"
#include "clock.h"
#include "clr.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "guide.pb.h"
#include "talk.pb.h"

namespace {

constexpr int kNotice = 4;             // among the kinds of talk
constexpr int kTipEvery = 5, kMostCopies = 100;
constexpr size_t kMostWaiting = 200;   // an hour of them

class NewsClr : public Clr {
 public:
  NewsClr() {
    on<GuideGonggaoResultMessage>([](auto& news) {   // the panel reads it itself
      if (!news.msg().empty()) gameUI().openOrGet(kCCB_NoticePanel);
    });
    on<TalkResultMessage>([this](auto& talk) {
      for (auto& item : talk.msgitem())
        if (item.type() == kNotice) queue(item);
    });
  }

 private:
  void queue(const TalkMessageItem& notice);
  int notificationCount_ = 1;
};

// Urgent ones go first, as often as asked. Between the others a tip turns up now and then.
void NewsClr::queue(const TalkMessageItem& notice) {
  auto& waiting = dataCenter().notifications();
  if (waiting.size() >= kMostWaiting) return;
  if (notice.isinsertbefore() == 1) {
    const int copies = std::clamp(notice.repeatednum(), 1, kMostCopies);
    waiting.insert(waiting.begin(), size_t(copies), notice.msg());
    notificationCount_ += copies;
  } else {
    waiting.push_back(notice.msg());
    const Row tips = config().systemScrollTips();
    if (++notificationCount_ % kTipEvery == 0 && !tips.empty()) {
      waiting.push_back(tips[randomSource().between(1, int(tips.size()))].text("content"));
      ++notificationCount_;
    }
  }
  showNotices();
}

const RegisterClr<NewsClr> registered;

}  // namespace
