// Sound by its short names, the player's sound switch and the two volumes. "Off" is volume 0: everything plays on
// silently.
#pragma once
#include "scheduler.h"
#include "service.h"

inline const std::string kSoundPath_Skill = "skill/sound/", kSoundPath_UI = "ui_sound/";

class SoundHandler : public Service<SoundHandler> {
 public:
  void init();  // the stored settings
  void setOnOff(bool on = true);

  int playSkillSound(const std::string& name);
  void preloadUISound(const std::string& name);
  int playUISound(const std::string& name);
  void removeUISound(const std::string& name);

  void playUIMusic(const std::string& name);             // looping; the same name starts over; also from paused
  const std::string& music() const { return playing_; }  // the last that was started so
  void stopMusic();
  void pauseMusic();
  void resumeMusic();
  // Plays a UI sound in place of the music, which comes back after so many seconds, or with the end of `screen`.
  void playFanfare(const std::string& name, double seconds, Owner& screen);

 private:
  void endFanfare();

  std::string playing_;
  double music_ = 1, effects_ = 1;
  bool paused_ = false;
  int fanfare_ = 0;  // its handle
  Owner timers_;
  Timer musicReturns_;
};
inline SoundHandler& soundHandler() { return SoundHandler::get(); }
