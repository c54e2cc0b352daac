#include "asset_handler.h"

#include "audio.h"
#include "sheet_registry.h"
#include "tick_handler.h"

AssetHandler::Queues& AssetHandler::queues() {
  assert(queues_ && "call reset first");
  return *queues_;
}

void AssetHandler::reset() { queues_.emplace(); }
void AssetHandler::addPlistToLoad(const std::string& name) { queues().sheets.push_back(name); }
void AssetHandler::addSoundToLoad(const std::string& file) { queues().sounds.push_back(file); }
void AssetHandler::addMusicToLoad(const std::string& file) { queues().music.push_back(file); }

void AssetHandler::load(std::function<void()> done, bool showProgress) {
  const auto& q = queues();
  print("共有{}个plist,{}个mp3要加载", q.sheets.size(), q.sounds.size() + q.music.size());
  done_ = std::move(done);
  showProgress_ = showProgress;
  loaded_ = 0;
  waits_ = true;
  if (showProgress_) loadingPanel.setText2("0%");
  ticking_ = tickHandler().addFunc([this](double) {
    if (std::exchange(waits_, !waits_)) return;
    loadNext();
  });
}

void AssetHandler::loadNext() {
  const size_t total = queues_ ? queues_->size() : 0;
  if (loaded_ >= total) return finish();
  loadItem(loaded_++);
  if (!showProgress_) return;
  loadingPanel.setText2(fmt::format("({}%)", (loaded_ * 100 + total - 1) / total));
  loadingPanel.setProgress(double(loaded_) / double(total));
}

void AssetHandler::loadItem(size_t index) {
  const auto& [sheets, sounds, music] = *queues_;
  if (index < sheets.size()) return sheetRegistry().addPlistToCache(sheets[index] + ".plist");
  index -= sheets.size();
  if (index < sounds.size()) return audio().preload(sounds[index]);
  audio().preloadMusic(music[index - sounds.size()]);
}

void AssetHandler::finish() {
  if (showProgress_) loadingPanel.remove();
  ticking_.stop();
  if (queues_ && !queues_->music.empty()) audio().playMusic(queues_->music.front());
  if (auto done = std::exchange(done_, nullptr)) done();
}

void AssetHandler::unload() {
  print("卸载plist");
  ticking_.stop();
  done_ = nullptr;
  const auto gone = std::exchange(queues_, {});
  if (!gone) return;
  for (auto& sheet : gone->sheets) sheetRegistry().removePlistFromCache(sheet + ".plist");
  for (auto& sound : gone->sounds) audio().unload(sound);
  audio().stopMusic();
}
