#include "NoticePanel.h"

#include "guide.pb.h"
#include "help_panels.h"
#include "screen.h"
#include "ways.h"

namespace {

class NoticePanelScreen final : public BasePanel, public NoticePanel {
 public:
  using NoticePanel::key;
  explicit NoticePanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(const std::string& text) override { showText(ui.get<ScrollView>("mainNod"), text); }
};

const RegisterScreen<NoticePanelScreen> registered;
const RegisterWay way{kCCB_NoticePanel, asks<GuideGonggaoRequestMessage>};

}  // namespace
