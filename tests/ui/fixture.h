// The game's services on a stepped clock, with a finger on the screen and a server in the test's hands.
//   struct MailTest : GameTest {};
//   TEST_F(MailTest, TakesAll) {
//     connect();
//     gameUI().add(kCCB_MailPanel);
//     tap("全部领取");
//     EXPECT_TRUE(sent<MailTakeAllRequest>());
//     answer(taken);                          // a MailTakeAllResult; until then the game takes no taps
//   }
#pragma once
#include <fstream>
#include <ranges>

#include "../net/net_test.h"
#include "audio.h"
#include "config.h"
#include "control.h"
#include "data_center.h"
#include "game_ui.h"
#include "log.h"
#include "sheet_registry.h"
#include "sound_handler.h"

class GameTest : public NetTest {
 protected:
  // The content pack of this build; what a test writes itself is found before it.
  struct Pack {
    explicit Pack(const std::filesystem::path& own) {
      auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
      files().init(build / "content", own);
      Layout::forgetFiles();
      logging::clearRecent();
      setAudio(sound);
    }
    ~Pack() {
      setAudio(nullptr);
      screenClasses() = screens;
    }
    std::map<Key, ScreenClass> screens = screenClasses();  // a test may register its own
    std::shared_ptr<SilentAudio> sound = std::make_shared<SilentAudio>();
  } pack{folder.path};

  SoundHandler soundHandler_;
  SheetRegistry sheetRegistry_;
  Config config_;
  DataCenter dataCenter_;
  GameUI gameUI_;
  std::shared_ptr<void> above_;
  Clrs clrs_;

  // What the game makes before its rooms, but on a floor above this one's: GameTest(made<BattleHandler>).
  template <class T> static std::shared_ptr<void> made() { return std::make_shared<T>(); }
  explicit GameTest(std::shared_ptr<void> (*above)() = [] { return std::shared_ptr<void>(); }) : above_(above()) {
    for (auto* sheet : {"common", "common2", "common3", "common4", "smallLoading"})
      sheetRegistry_.addPlistToCache(fmt::format("newCcbResources/{}.plist", sheet), false, SheetRegistry::keep);
    auto scene = std::make_shared<Scene>();
    director.replaceScene(scene);
    gameUI_.initWithContainer(*scene);
  }

  // A screen of the test's own.
  template <class T> void screen(Key key, const std::string& layout) {
    write(fmt::format("layouts/{}.xml", key), layout);
    screenClasses()[key] = {key, [](Layout& l) { return std::make_shared<T>(l); }};
  }
  void write(const std::string& name, const std::string& text) {
    const auto path = files().writable() / "upd" / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
  void table(const std::string& name, const std::string& json) { write(fmt::format("config/{}.json", name), json); }

  // What the player sees with this text or this outlet name, the topmost of several.
  Node* shown(const std::string& what) const { return shownIn(gameUI().container(), what); }
  // All the text that this one shows.
  std::string text(const std::string& what) const {
    Node* node = shown(what);
    return node ? textIn(*node) : "nothing shown is " + what;
  }
  // Whether a touch at the edge of the screen reaches what lies below all boxes and masks.
  bool blocked() {
    bool reached = false;
    auto below = std::make_shared<Node>(Size{640, 960});
    below->setAnchor(anchor::bottomLeft);
    below->onTouch({.began = [&](Point) { return reached = true; }});
    gameUI().addChild(below, -100);
    tap(Point{20, 20});
    below->removeFromParent();
    return !reached;
  }
  void tap(Point p) {
    while (director.touches.comesTooSoon(p)) director.step(0.05);  // he looks first
    director.touches.began(p);
    director.step(0);
    director.touches.ended(p);
    director.step(0);
  }
  void tap(const std::string& what) {
    Node* node = shown(what);
    ASSERT_TRUE(node) << "nothing shown is " << what;
    auto box = node->screenBox();
    tap(Point{box.x + box.width / 2, box.y + box.height / 2});
  }

  // The server's answer to the last request: the one that sent<>() gave, or the next to come.
  template <class M> void answer(M message) {
    if (!asked_) asked_ = int(next().sid);
    tell(std::move(message), std::exchange(asked_, 0));
  }
  // What the server says unasked.
  template <class M> void hear(M message) { tell(std::move(message), 0); }

  // The next message of this class that reaches the server; nothing if none comes.
  template <class M> std::optional<M> sent() {
    for (;;) {
      auto wire = next();
      if (!wire.id) return {};
      asked_ = int(wire.sid);
      if (wire.id != messageId<M>()) continue;
      M message;
      message.ParseFromString(wire.body);
      return message;
    }
  }

 private:
  template <class M> void tell(M message, int sid) {
    setHeadSid(message, sid);
    client.receive(encodeFrame(messageId<M>(), uint32_t(sid), message.SerializeAsString()));
    director.step(0);
  }
  int asked_ = 0;
  static std::string textIn(const Node& node) {
    auto* label = dynamic_cast<const Label*>(&node);
    std::string all = label ? label->text() : "";
    for (auto& child : node.children()) all += textIn(*child);
    return all;
  }
  static Node* shownIn(Node& node, const std::string& what) {
    if (!node.visible()) return nullptr;
    for (auto& child : node.children() | std::views::reverse)
      if (auto* found = shownIn(*child, what)) return found;
    auto* label = dynamic_cast<Label*>(&node);
    return node.name == what || (label && label->text() == what) ? &node : nullptr;
  }
};
