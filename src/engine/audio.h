// Sound. One background music, many short effects. File names end in .mp3 as the tables have them; the loader takes
// the .ogg or .wav of the same name. A missing file is named once.
#pragma once
#include "pch.h"

class Audio {
 public:
  virtual ~Audio() = default;
  virtual void playMusic(const std::string& file) = 0;  // again and again; the same name starts over; also from paused
  virtual void preloadMusic(const std::string& file) = 0;
  virtual void stopMusic() = 0;
  virtual void pauseMusic() = 0;
  virtual void resumeMusic() = 0;
  virtual void preload(const std::string& file) = 0;
  virtual int play(const std::string& file) = 0;  // when voices run out it drops quietly: 0
  virtual void unload(const std::string& file) = 0;
  virtual void stop(int handle) = 0;
  virtual void fade(int handle) = 0;
  virtual void pause(int handle, bool on) = 0;     // or goes on
  virtual void setMusicVolume(double volume) = 0;  // 0 to 1
  virtual void setEffectVolume(double volume) = 0;
  virtual void step() {}  // each frame, also while the game stands still: music fades
  virtual void lost() {}  // the sound server has ended; the sound returns with it
};
Audio& audio();                               // silent until setAudio
void setAudio(std::shared_ptr<Audio> audio);  // nullptr: silent
std::shared_ptr<Audio> openSoundCard();       // nullptr when there is none

// Plays nothing and remembers what it was asked, for tests and headless runs.
class SilentAudio : public Audio {
 public:
  std::vector<std::string> played;  // effects, in order
  std::string music;                // the music playing or paused
  bool paused = false;
  double musicVolume = 1, effectVolume = 1;
  void playMusic(const std::string& file) override {
    music = file;
    paused = false;
  }
  void preloadMusic(const std::string&) override {}
  void stopMusic() override { music.clear(); }
  void pauseMusic() override { paused = true; }
  void resumeMusic() override { paused = false; }
  void preload(const std::string&) override {}
  int play(const std::string& file) override {
    if (played.size() > 10000) played.clear();
    played.push_back(file);
    return int(played.size());
  }
  void unload(const std::string&) override {}
  void stop(int) override {}
  void fade(int) override {}
  void pause(int, bool) override {}
  void setMusicVolume(double v) override { musicVolume = v; }
  void setEffectVolume(double v) override { effectVolume = v; }
};
