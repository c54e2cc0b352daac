#include "NotificationPanel.h"

#include "action.h"
#include "battle_handler.h"
#include "data_center.h"
#include "game_ui.h"
#include "rich_label.h"

namespace {

constexpr double kSecondsAPoint = 0.015;

// The stretches from an opening character to the closing one that balances it, without the two.
std::vector<std::string_view> balanced(std::string_view text, char open, char close) {
  std::vector<std::string_view> all;
  for (size_t from = 0; (from = text.find(open, from)) != std::string_view::npos;) {
    int depth = 0;
    size_t to = from;
    while (to < text.size() && !(text[to] == close && --depth == 0)) depth += text[to++] == open;
    if (to < text.size()) all.push_back(text.substr(from + 1, to - from - 1));
    from = to < text.size() ? to + 1 : from + 1;
  }
  return all;
}

class NotificationPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_NotificationPanel;
  explicit NotificationPanel(Layout& layout) : BasePanel(layout) { removeTouchLyr(); }
  void didFinishLaunching() override { playNext(); }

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
  line.run(act::sequence(act::moveBy(way * kSecondsAPoint, {-way, 0}), act::call([this, &line, shown = waiting.front()] {
    line.removeFromParent();
    auto& queue = dataCenter().notifications();   // others may have pushed in before it
    if (auto at = std::ranges::find(queue, shown); at != queue.end()) queue.erase(at);
    playNext();
  })));
}

const RegisterScreen<NotificationPanel> registered;

}  // namespace

void showNotices() {
  if (battleHandler().isInBattle() || gameUI().get(kCCB_LoadingPanel)) return;
  if (!gameUI().get(kCCB_NotificationPanel)) gameUI().add(kCCB_NotificationPanel, kUIDepth_alert);
}

std::optional<std::vector<NoticeRun>> readNotice(std::string_view text) {
  constexpr size_t kTagName = 6;   // "color="
  std::vector<NoticeRun> runs;
  for (auto tag : balanced(text, '[', ']'))
    if (!tag.starts_with('/')) runs.push_back({"", std::string(tag.substr(std::min(tag.size(), kTagName)))});
  size_t texts = 0;
  for (auto part : balanced(text, ']', '[')) {
    if (part.empty()) continue;
    if (texts == runs.size()) return {};
    runs[texts++].text = part;
  }
  if (texts != runs.size()) return {};
  return runs;
}
