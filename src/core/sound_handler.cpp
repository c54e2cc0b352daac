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
  paused_ = false;
  ++fanfare_;
  audio().playMusic(uiFile(playing_ = name));
}

void SoundHandler::stopMusic(bool release) { audio().stopMusic(release); }

void SoundHandler::pauseMusic() {
  paused_ = true;
  audio().pauseMusic();
}

void SoundHandler::resumeMusic() {
  paused_ = false;
  ++fanfare_;
  audio().resumeMusic();
}

void SoundHandler::pauseMusicFor(double seconds, Owner& screen) {
  audio().pauseMusic();
  auto resume = [mine = ++fanfare_] {
    if (!exists() || soundHandler().fanfare_ != mine || soundHandler().paused_) return;
    soundHandler().resumeMusic();
  };
  scheduler().after(seconds, resume);
  screen.keep(Connection(resume));
}
