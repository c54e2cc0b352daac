#include "sound_handler.h"

#include "audio.h"
#include "local_storage.h"

namespace {

std::string skillFile(const std::string& name) { return kSoundPath_Skill + name + ".mp3"; }
std::string uiFile(const std::string& name) { return kSoundPath_UI + name + ".mp3"; }

// 10 stands for "never set".
double storedVolume(const char* key) {
  const double volume = localStorage().getFloatForKey(key, 10);
  return volume == 10 ? 1 : volume;
}

}  // namespace

void SoundHandler::init() {
  music_ = storedVolume(kBgMusicValue);
  effects_ = storedVolume(kEffectValue);
  const std::string open = localStorage().getStringForKey(kOpenSound, "open");
  print("open_sound:{}", open);
  setOnOff(open == "open");
}

void SoundHandler::setOnOff(bool on) {
  audio().setMusicVolume(on ? music_ : 0);
  audio().setEffectVolume(on ? effects_ : 0);
}

int SoundHandler::playSkillSound(const std::string& name) { return audio().play(skillFile(name)); }
void SoundHandler::preloadUISound(const std::string& name) { audio().preload(uiFile(name)); }
int SoundHandler::playUISound(const std::string& name) { return audio().play(uiFile(name)); }
void SoundHandler::removeUISound(const std::string& name) { audio().unload(uiFile(name)); }

void SoundHandler::playUIMusic(const std::string& name) {
  endFanfare();
  paused_ = false;
  audio().playMusic(uiFile(playing_ = name));
}

void SoundHandler::stopMusic() { audio().stopMusic(); }

void SoundHandler::pauseMusic() {
  paused_ = true;
  audio().pauseMusic();
}

void SoundHandler::resumeMusic() {
  paused_ = false;
  if (!fanfare_) audio().resumeMusic();
}

void SoundHandler::playFanfare(const std::string& name, double seconds, Owner& screen) {
  const int sound = playUISound(name);
  if (!sound) return;  // it has just begun, or there is none
  audio().fade(std::exchange(fanfare_, sound));
  audio().pauseMusic();
  const auto end = [this] {
    fanfare_ = 0;  // its last notes ring out
    if (!paused_) audio().resumeMusic();
  };
  musicReturns_ = timers_.after(seconds, end, Pace::player);  // no fight plays sounds faster
  screen.keep(Connection([sound] {
    if (exists() && soundHandler().fanfare_ == sound) soundHandler().endFanfare();
  }));
}

void SoundHandler::endFanfare() {
  if (!fanfare_) return;
  musicReturns_.stop();
  audio().fade(std::exchange(fanfare_, 0));
  if (!paused_) audio().resumeMusic();
}
