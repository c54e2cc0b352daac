/*
 * Shows question boxes, alerts and short notices, and closes screens in bulk. The notices built
 * here end their action sequences by removing themselves, so nobody has to keep them. FlashNotice
 * alone holds state: a queue, and the timer that empties it.
 */
#include "old_boxes.h"

#include "action.h"
#include "colour_markup.h"
#include "director.h"
#include "game_ui.h"
#include "label.h"
#include "split.h"

namespace legacy {
namespace {

constexpr float kLine = 30, kRise = 100;
constexpr double kNoticeFades = 3;

}  // namespace

void popup(std::string text, PopKind kind, bool singleButton, std::function<void(bool)> callBack) {
  if (kind == PopKind::buyStamina || kind == PopKind::extraStamina) {
    // "a,b,c" becomes a and b on two lines; what follows a second comma is dropped.
    const auto parts = split(text, ',');
    text = parts[0] + (parts.size() > 1 ? "\n" + parts[1] : "");
  }
  PopBox::addPopUp(text, {.cancel = !singleButton}, [kind, callBack = std::move(callBack)](bool yes) {
    const bool silent = kind == PopKind::tells || (yes && kind == PopKind::extraStamina);
    if (callBack && !silent) callBack(yes);
  });
}

Alert createHeishiSimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons) {
  const Alert alert = createQySimpleAlert(text, buttons);
  // The cast to a reference throws if `iconSpr` isn't a Sprite.
  auto& merchant = dynamic_cast<Sprite&>(*alert.node()->find("iconSpr"));
  merchant.setFrame("dialog_heishi.png");
  merchant.setScale(0.8f);
  return alert;
}

void addNoticeArray(const std::vector<std::string>& texts) {
  const Size screen = display().PreferredUISize;
  // One line above the first place, as the loop lowers y before it is used. Three lines on a
  // height of 960 stand at 540, 510 and 480.
  float y = screen.height / 2 + kLine * float(texts.size());
  for (auto& text : texts) {
    const auto [line, width] = getColorStringNode(text, textStyle("body"));
    line->setPosition((screen.width - width) / 2, y -= kLine);
    line->setCascade(true);
    line->run(act::sequence(act::fadeIn(0.5), act::moveBy(1, {0, kRise}), act::fadeOut(0.6), act::removeSelf()));
    gameUI().addChild(line, kUIDepth_notice);
  }
}

void AutoAlterWithMsg(const std::string& text) {
  Layout notice("AutoCloseAlert");
  for (auto* part : {"bgSpr", "descTTF"}) notice.get<Node>(part).run(act::fadeOut(kNoticeFades));
  notice.get<Label>("descTTF").setText(text);
  // Waits exactly as long as the parts fade, so both use the same constant.
  notice.root()->run(act::sequence(act::delay(kNoticeFades), act::removeSelf()));
  gameUI().addChild(notice.root(), kUIDepth_alert);
}

void FlashNotice::push(const std::string& text) {
  waiting_.push_back(text);
  // A running timer is left alone, so a burst of texts doesn't change its pace.
  if (!timer_.running()) timer_ = every(1, [this] { update(); });
}
void FlashNotice::update() {
  const auto text = std::move(waiting_.front());
  waiting_.pop_front();
  // Stopping with the last text keeps update() from reading the front of an empty queue.
  if (waiting_.empty()) timer_.stop();
  addNotice(text);
}

void clearBeyond(const std::vector<Key>& stay) {
  // Walks a copy, so that removing screens can't disturb the loop.
  for (auto& [key, screen] : std::map(gameUI().getAllUI()))
    if (!std::ranges::count(stay, key)) gameUI().remove(key);
}

}  // namespace legacy
