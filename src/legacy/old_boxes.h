// Boxes and notices of older screens.
#pragma once
#include "alerts.h"
#include "key.h"
#include "scheduler.h"

namespace legacy {

// What a box asks. Some say their second part, after a comma, on a line of its own.
enum class PopKind { buyStamina = 0, second = 2, tells = 3, extraStamina = 4, plain = 5 };
// `callBack` hears yes or no; never of what only tells, and of extra stamina only the no.
void popup(std::string text, PopKind kind, bool singleButton, std::function<void(bool yes)> callBack = {});

Alert createHeishiSimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons);  // the black market

void addNoticeArray(const std::vector<std::string>& texts);  // coloured lines that rise and fade
void AutoAlterWithMsg(const std::string& text);              // fades for three seconds

// Notices that wait for their turn: one a second.
class FlashNotice : Owner {
 public:
  void push(const std::string& text);

 private:
  void update();
  std::deque<std::string> waiting_;
  Timer timer_;
};

void clearBeyond(const std::vector<Key>& stay);  // closes all other screens

}  // namespace legacy
