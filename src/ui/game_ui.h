// The open screens, one for each key. All screens and loose nodes (alerts, toasts) are children of one container.
//   gameUI().openOrGet<PropPanel>().show(row);                        // opens it, or refills the open one
//   if (auto* bag = gameUI().get<BeibaoItem>()) bag->onChangeTag(2);   // only if it is open
#pragma once
#include "screen.h"
#include "service.h"

class GameUI : public Service<GameUI> {
 public:
  GameUI();
  ~GameUI();
  void initWithContainer(Node& scene);

  // Opens a screen, which then gets its data from the caller. It lies above the screen whose tap opens it; a depth is
  // for what must stay above or below others. To open one that is open is a mistake: it is logged, and the open one
  // returned.
  Screen& add(Key key, int depth = kUIDepth_above);
  Screen* get(Key key) const;                              // open, or hidden and waiting for its release
  Screen& openOrGet(Key key, int depth = kUIDepth_above);  // an open one is shown and comes to the front
  // By class or by the interface in the screen's header.
  template <class T> T* get() const { return dynamic_cast<T*>(get(T::key)); }
  template <class T> T& add(int depth = kUIDepth_above) { return dynamic_cast<T&>(add(T::key, depth)); }
  template <class T> T& openOrGet(int depth = kUIDepth_above) { return dynamic_cast<T&>(openOrGet(T::key, depth)); }
  // Opens a dialog about something of a page that may change or go meanwhile: a ware, a match, a price. `fill` shows it
  // in the dialog, again after each news from the server, and says whether it is still there; else the dialog closes.
  template <class T> void follow(const Piece& page, std::function<bool(T&)> fill) {
    Screen& dialog = openOrGet(T::key);
    dialog.follow([page = page.alive(), fill = std::move(fill), &shown = dynamic_cast<T&>(dialog)] {
      return !page.expired() && fill(shown);
    });
  }
  void start(Screen& screen);  // didFinishLaunching(): after the first-open talk, or again when the player comes back

  void remove(Key key);  // hidden now, released 0.05 s later
  void removeNow(Key key);
  // Navigation: leaves a fight, closes the others and opens the key; without a key, back to the main screen.
  Screen* removeAllUIAndOpen(Key key = "");
  Screen* removeNowAllUIAndOpen(Key key);
  void clear(bool all = false);  // before fights, on disconnection; `all`: at a restart
  // True if the player has closed this page, and what comes now was asked for before: it must not bring the page back.
  // So may news be, as long as some request from before has no answer.
  bool hasLeft(Key page) const;
  // Makes all open screens ask again for what they show, after a lost link and on a new day. If the player's last step
  // got no answer, he is told so, and screens that can't ask close.
  void askAnew();
  Signal<> stepLost;
  const std::map<Key, std::shared_ptr<Screen>>& getAllUI() const { return open_; }

  void addChild(std::shared_ptr<Node> node, int z = 0, int tag = 0);
  void addBox(std::shared_ptr<Node> node);  // above all screens that wait for the player; it goes when he leaves

  // Opens something that the player hasn't asked for. During a fight it waits: a feast until the result is shown, an
  // offer until the player has left the fight. An offer also waits until he has closed the feast or the offer before:
  // what he picks there would open below.
  //   gameUI().comes(News::feast, [] { gameUI().openOrGet(kCCB_LevelUpPanel, kUIDepth_highAlert); });
  enum class News { feast, offer };
  void comes(News news, std::function<void()> open);
  void openNews();  // opens what need not wait any longer

  Node& container() const { return *container_; }
  void shake(float strength = 1);
  void reset();                                  // puts everything back in its place after a shake
  std::vector<std::string> sheetsInUse() const;  // what purges leave alone

  // Filled in by higher floors.
  std::function<bool(Screen&)> playSystemOpenTalk;  // shows the screen's first-open talk if one is due
  std::function<void()> backToMain;                 // the main screen takes touches again
  Signal<Screen&> opened;                           // it has started
  Signal<Key> partOpened;                           // of a screen, where the part has a talk of its own
  Signal<Key> closed;

 private:
  void release(Key key);
  void closeUntold(uint32_t question);
  Screen& place(std::shared_ptr<Screen> screen, int depth);
  void addLayer(std::shared_ptr<Node> layer, int depth);
  Screen& bring(Screen& screen, int depth);
  int depthOf(const Screen& screen, int wanted) const;
  void playMusic(const std::string& name) const;
  bool mayCome(News news) const;
  void waitWith(News news, std::function<void()> open);
  void forgetPlayer();
  std::shared_ptr<Node> container_;
  std::map<Key, std::shared_ptr<Screen>> open_;
  std::map<Key, Timer> leaving_;
  std::shared_ptr<std::map<Key, int>> left_ = std::make_shared<std::map<Key, int>>();  // after which request
  std::vector<std::weak_ptr<Node>> boxes_;
  std::vector<std::pair<News, std::function<void()>>> news_;  // that wait for the end of a fight
  Timer newsTimer_;
  Connection shake_, playerLeft_;
};
inline GameUI& gameUI() { return Service<GameUI>::get(); }

// Calls fn once the screen has ended.
void whenClosed(Screen& screen, std::function<void()> fn);
