#include "interruptions.h"

#include "control.h"
#include "director.h"
#include "draws/keys.h"
#include "events/keys.h"
#include "find_shown.h"
#include "game_ui.h"
#include "guide/keys.h"
#include "player/keys.h"
#include "sight.h"
#include "ui_keys.h"

namespace {

// What comes up by itself, and the button that ends it; none: a tap anywhere.
constexpr std::pair<Key, const char*> kInterruptions[] = {{kCCB_FubenDialogPanel, ""},
                                                          {kCCB_LevelUpPanel, "yesMBn"},
                                                          {kCCB_NewSystemOpen, "closeMBn"},
                                                          {kCCB_NoticePanel, "closeMBn"},
                                                          {kCCB_DrawCardAwardPeoPanel, "peoOkMBn"},
                                                          {kCCB_SpringActivityPanel, "closeMBn"},
                                                          {"QiyuDIalog", "button1MBn"}};

// Scripts open the lucky bags, too: once a step was about them they don't interrupt, while the script waits for what
// they bring.
bool isOpenedByScript(Node& screen, const Node* wanted) {
  static std::weak_ptr<Node> opened;
  if (screen.name != kCCB_SpringActivityPanel) return false;
  if (wanted && wanted->inside(screen)) opened = screen.weak_from_this();
  return !wanted && opened.lock().get() == &screen;
}

const std::pair<Key, const char*>* interruption(const std::string& target) {
  if (!GameUI::exists()) return nullptr;
  if (findShown("AlterPanel")) return nullptr;
  const Node* wanted = findShown(target);
  for (auto& each : kInterruptions) {
    auto* screen = findShown(std::string(each.first));
    if (screen && !isOpenedByScript(*screen, wanted) && (!wanted || covers(*screen, *wanted))) return &each;
  }
  return nullptr;
}

}  // namespace

bool covers(const Node& screen, const Node& node) {
  if (node.inside(screen)) return false;
  const Node* beside = &node;  // the other screen, or what else holds the node
  while (beside->parent() && beside->parent() != screen.parent()) beside = beside->parent();
  return !beside->parent() || screen.placeAmongSiblings() > beside->placeAmongSiblings();
}

// Notices scroll by above all and hide nothing, and a toast lets touches through.
std::string coveredBy(const Node& node) {
  if (!GameUI::exists()) return "";
  for (auto& layer : gameUI().container().children()) {
    if (layer->name == kCCB_NotificationPanel || !layer->shown() || !covers(*layer, node)) continue;
    if (gameUI().get(layer->name)) return layer->name;
    for (const char* message : {"titleBTF", "descBTF"})
      if (auto* said = findShown(*layer, message)) return fmt::format("a box, \"{}\"", textOf(*said));
  }
  return "";
}

bool isInterrupted(const std::string& target) { return interruption(target); }

bool passInterruption(const std::string& target) {
  const auto* found = interruption(target);
  if (!found) return false;
  if (auto& [screen, button] = *found; *button) {
    dynamic_cast<Button&>(*findShown(fmt::format("{}.{}", screen, button))).tap();
    return true;
  }
  director().touches.began({1, 1});
  director().touches.ended({1, 1});
  return true;
}
