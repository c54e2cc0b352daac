// Loads what a fight needs: sheets, sounds and music from a queue, one item every second frame, while the loading
// screen shows how far it is.
#pragma once
#include "signal.h"

// What the loading screen shows; a higher floor fills it in.
struct LoadingView {
  std::function<void(const std::string&)> setText2 = [](const std::string&) {};
  std::function<void(double)> setProgress = [](double) {};  // 0 to 1
  std::function<void()> remove = [] {};
};

class AssetHandler {
 public:
  LoadingView loadingPanel;

  void reset();                                  // new queues
  void addPlistToLoad(const std::string& name);  // without ".plist"
  void addSoundToLoad(const std::string& file);
  void addMusicToLoad(const std::string& file);  // the first one plays when all is loaded
  void load(std::function<void()> done, bool showProgress);
  void unload();  // drops what was loaded, empties the queues and ends the loading

 private:
  struct Queues {
    std::vector<std::string> sheets, sounds, music;
    size_t size() const { return sheets.size() + sounds.size() + music.size(); }
  };
  Queues& queues();
  void loadItem(size_t index);
  void loadNext();
  void finish();

  std::optional<Queues> queues_;
  size_t loaded_ = 0;
  bool showProgress_ = false, waits_ = false;
  std::function<void()> done_;
  Connection ticking_;
};
