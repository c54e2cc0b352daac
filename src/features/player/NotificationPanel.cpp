#include "NotificationPanel.h"

#include "action.h"
#include "battle_handler.h"
#include "clock.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "rich_label.h"
#include "ui_keys.h"

namespace {

constexpr double kSecondsAPoint = 0.015;

class NotificationPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_NotificationPanel;
  explicit NotificationPanel(Layout& layout) : BasePanel(layout) { removeTouchLyr(); }
  void didFinishLaunching() override { playNext(); }
  bool keepsUp() const override { return true; }

 private:
  void playNext();
  Node& mainNod = outlet("mainNod");
  Node& bgSpr = outlet("bgSpr");
};

void NotificationPanel::playNext() {
  auto& waiting = dataCenter().notifications();
  std::optional<std::vector<NoticeRun>> runs;
  while (!waiting.empty() && !(runs = readNotice(waiting.front()))) waiting.pop_front();
  if (!runs) return close();

  auto& line = mainNod.add<Node>();
  float width = 0;
  for (auto& run : *runs) {
    auto& label = line.add<Label>(run.text, textStyle("small"));
    label.setColor(tagColor(run.color));
    label.setAnchor(anchor::left);
    label.setX(width);
    width += label.width();
  }
  const float way = node().width() + width;
  line.setPosition(node().width(), bgSpr.y());
  line.run(
      act::sequence(act::moveBy(way * kSecondsAPoint, {-way, 0}), act::call([this, &line, shown = waiting.front()] {
                      line.removeFromParent();
                      auto& queue = dataCenter().notifications();  // others may have pushed in before it
                      if (auto at = std::ranges::find(queue, shown); at != queue.end()) queue.erase(at);
                      playNext();
                    })));
}

const RegisterScreen<NotificationPanel> registered;

}  // namespace

void showNotices() {
  if (battleHandler().isInBattle() || gameUI().get(kCCB_LoadingPanel) || gameUI().get(kCCB_NotificationPanel)) return;
  gameUI().add(kCCB_NotificationPanel, kUIDepth_alert);
}

std::string drawTip() {
  const auto tips = config().table("systemScrollTips");
  return tips.empty() ? "" : tips[randomSource().between(1, int(tips.size()))].text("content");
}

std::optional<std::vector<NoticeRun>> readNotice(std::string_view text) {
  constexpr size_t kTagName = 6, npos = std::string_view::npos;  // "color="
  std::vector<NoticeRun> runs;
  bool open = false;
  for (size_t from = text.find('['); from != npos;) {
    const size_t to = text.find(']', from), next = text.find('[', to);
    if (to == npos) break;
    const auto tag = text.substr(from + 1, to - from - 1),
               said = next == npos ? "" : text.substr(to + 1, next - to - 1);
    const bool closes = tag.starts_with('/');
    if (closes != open || closes != said.empty()) return {};
    if (!closes) runs.push_back({std::string(said), std::string(tag.substr(std::min(tag.size(), kTagName)))});
    open = !closes;
    from = next;
  }
  if (open) return {};
  return runs;
}
