#include "alerts.h"

#include "client.h"
#include "data_center.h"
#include "director.h"
#include "game_ui.h"
#include "touch_priority.h"

namespace {

constexpr int kPopBoxTag = 10, kSaidTag = 11;
constexpr int kMostSaid = 3;
constexpr double kToastTime = 1;
constexpr float kToastWidth = 540;  // longer lines wrap
constexpr float kButtonDistance = 172;
constexpr float kLongestMessage = 600;  // what is higher scrolls

// Buttons stand evenly about the middle; an even number of them one unit left of it.
float buttonX(int i, int count) {
  const float fromMiddle = float(i) - float(count - 1) / 2;
  return fromMiddle * kButtonDistance - (count % 2 ? 0 : 1);
}

// A box with its message, above everything behind it.
Layout messageBox(const char* name, const char* label, const std::string& text, int priority = 0) {
  Layout box(name);
  box.get<ColorLayer>("dimLyr").onTouch({.began = [](Point) { return true; }, .priority = priority});
  auto& message = box.get<Label>(label);
  auto& view = box.get<ScrollView>("textScr");
  message.setText(text);
  if (message.lines().size() > 3) message.setAlign(Align::left);
  const float height = message.height() + 8, more = std::min(height, kLongestMessage) - view.height();
  if (more > 0) {
    Node& plate = box.get<NineSlice>("plateSpr");
    plate.setSize({plate.width(), plate.height() + more});
    view.setSize({view.width(), view.height() + more});
    box.get<Node>("topNod").moveBy(0, more);
    box.get<Node>("boxNod").moveBy(0, -more / 2);
  }
  view.setContentSize({view.width(), std::max(height, view.height())});
  message.setY(view.content().height() / 2);
  return box;
}

Alert show(const char* name, const std::string& text, const std::vector<AlertButton>& buttons) {
  Layout box = messageBox(name, "titleBTF", text);
  const Alert alert(box.root());
  for (auto* place : box.outlets<Button>("button", 1, 4, "MBn")) place->setVisible(false);
  const int count = int(buttons.size());
  if (count == 4) box.get<Menu>("mainMeu").setScale(0.75f);  // a row wider than the plate
  for (int i = 0; i < count; ++i) {
    // The first is drawn as the one that cancels.
    auto& button = box.get<Button>(fmt::format("button{}MBn", count == 1 ? 2 : i + 1));
    button.setVisible(true);
    button.setX(buttonX(i, count));
    button.setCaption(buttons[i].caption);
    button.setCosts(i > 0);  // the first cancels; to agree may cost something
    button.onTap([alert, fn = buttons[i].fn] { fn(alert); });
  }
  gameUI().addBox(box.root());
  return alert;
}

AlertFn closeThen(std::function<void()> fn) {
  return [fn = std::move(fn)](const Alert& alert) {
    alert.close();
    if (fn) fn();
  };
}

}  // namespace

void Alert::close() const {
  if (auto node = node_.lock()) node->removeFromParent();
}
bool Alert::open() const {
  auto node = node_.lock();
  return node && node->parent();
}

Alert createSimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons) {
  return show("SimpleAlertDialog", text, buttons);
}
Alert createQySimpleAlert(const std::string& text, const std::vector<AlertButton>& buttons) {
  return show("QiyuDIalog", text, buttons);
}
void say(const std::string& text, std::function<void()> fn) {
  if (fn) return void(createSimpleAlert(text, {{"确定", closeThen(std::move(fn))}}));
  // One box for one text, and a few at most: a server may complain a thousand times.
  std::vector<std::shared_ptr<Node>> open;
  std::ranges::copy_if(gameUI().container().children(), std::back_inserter(open),
                       [](auto& node) { return node->tag == kSaidTag; });
  if (const auto same = std::ranges::find(open, text, &Node::name); same != open.end()) {
    if (*same != open.back()) gameUI().addChild(*same, (*same)->z(), kSaidTag);
    return;
  }
  if (open.size() == kMostSaid) open.front()->removeFromParent();
  Node& box = *createSimpleAlert(text, {{"确定"}}).node();
  box.tag = kSaidTag;
  box.name = text;
}
void confirm(const Question& question, std::function<void()> fn) {
  const Alert box = createSimpleAlert(question.text, {{"取消"}, {"确定", closeThen(std::move(fn))}});
  if (!question.again) return;
  const auto look = [box, question] {
    if (question.again() != question.text) box.close();
  };
  auto& owner = box.node()->owner();
  owner.keep(client().news.connect(look));
  owner.keep(gameUI().closed.connect([look](Key) { look(); }));  // perhaps the screen that asks
}

void buy(const Question& question, int diamonds, std::function<void()> fn) {
  confirm(question, [diamonds, fn = std::move(fn)] { dataCenter().diamond() >= diamonds ? fn() : say("钻石不足"); });
}

void Piece::say(const std::string& text, std::function<void()> fn) {
  ::say(text, fn ? answering(std::move(fn)) : std::move(fn));
}
void Piece::confirm(const Question& question, std::function<void()> fn) {
  ::confirm(whileAsked(question), answering(std::move(fn)));
}
void Piece::buy(const Question& question, int diamonds, std::function<void()> fn) {
  ::buy(whileAsked(question), diamonds, answering(std::move(fn)));
}
Question Piece::whileAsked(Question question) {
  if (question.again)
    question.again = [asker = asker(), again = std::move(question.again)] {
      return asker.alive.expired() ? "" : again();
    };
  return question;
}
Alert Piece::createSimpleAlert(const std::string& text, std::vector<AlertButton> buttons) {
  for (auto& button : buttons) {
    button.fn = [alive = asker().alive, fn = answering(std::move(button.fn))](const Alert& alert) mutable {
      alive.expired() ? alert.close() : fn(alert);
    };
  }
  return ::createSimpleAlert(text, buttons);
}

void createAutoCloseAlert(const std::string& text) {
  Layout toast("AutoCloseAlert");
  auto& line = toast.get<Label>("descTTF");
  line.setText(text);
  if (line.width() > kToastWidth) line.setWrap(kToastWidth);
  toast.get<NineSlice>("bgSpr").setSize({line.width() + 20, std::max(57.f, line.height() + 20)});
  gameUI().addChild(toast.root(), kUIDepth_notice);
  scheduler(Pace::player).after(kToastTime, [alert = Alert(toast.root())] { alert.close(); });
}

Alert PopBox::addPopUp(const std::string& text, const Options& options, std::function<void(bool)> fn) {
  // Each box lies before those below it, or their buttons would be asked before its plate.
  const auto below =
      std::ranges::count(gameUI().container().children(), kPopBoxTag, [](auto& node) { return node->tag; });
  const int priority = kUITouchPriority_AlertPanel1 - 2 * int(below);
  Layout box = messageBox("AlterPanel", "descBTF", text, priority);
  box.get<Menu>("oprMeu").setPriority(priority - 1);
  const Alert alert(box.root());
  auto answers = [alert, fn = std::move(fn)](bool yes) {
    return [alert, fn, yes] {
      if (!alert.open()) return;
      alert.close();  // first: what the answer opens isn't to lie as high
      fn(yes);
    };
  };
  auto& sure = box.get<Button>("sureMBn");
  auto& cancel = box.get<Button>("cancelMBn");
  sure.onTap(answers(true));
  cancel.onTap(answers(false));
  sure.setCaption(options.yes);
  cancel.setCaption(options.no);
  cancel.setVisible(options.cancel);
  if (!options.cancel) sure.setX(0);
  gameUI().addChild(box.root(), kUIDepth_question, kPopBoxTag);
  return alert;
}
