#include "guide.pb.h"
#include "help_panels.h"
#include "keys.h"
#include "screen.h"

namespace {

// The server's announcement.
class NoticePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_NoticePanel;
  explicit NoticePanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<GuideGonggaoResultMessage>([this](auto& news) {
      if (!news.msg().empty()) showText(ui.get<ScrollView>("mainNod"), news.msg());
    });
  }
};

const RegisterScreen<NoticePanel> registered;

}  // namespace
