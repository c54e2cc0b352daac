/*
 * Checks volumes, the stored sound switch and the pausing of music under a fanfare, all read from
 * a SilentAudio card that the fixture installs with setAudio. Settings go through LocalStorage and
 * take effect at sound.init(). One frame lasts a thirtieth of a second, so 150 frames are five
 * seconds.
 */
#include "sound_handler.h"

#include "audio.h"
#include "device.h"
#include "local_storage.h"

struct SoundHandlerTest : Device {
  SoundHandlerTest() { setAudio(card); }
  ~SoundHandlerTest() override { setAudio(nullptr); }
  std::shared_ptr<SilentAudio> card = std::make_shared<SilentAudio>();
  LocalStorage storage;
  SoundHandler sound;
};

TEST_F(SoundHandlerTest, StoredSwitchAndVolumes) {
  struct Case {
    const char* open;
    double music, effects, expectedMusic, expectedEffects;
  };
  // A switch that was never stored counts as on, so that case must come first; an empty text
  // counts as off. Volumes end at 1: a stored 10 gives 1.
  for (auto& c :
       {Case{nullptr, 10, 10, 1, 1}, {"open", 0.5, 10, 0.5, 1}, {"close", 0.5, 0.2, 0, 0}, {"", 10, 10, 0, 0}}) {
    if (c.open) storage.setStringForKey("open_sound", c.open);
    storage.setFloatForKey(kBgMusicValue, c.music);
    storage.setFloatForKey(kEffectValue, c.effects);
    sound.init();
    EXPECT_EQ(std::pair(card->musicVolume, card->effectVolume), std::pair(c.expectedMusic, c.expectedEffects))
        << c.open;
  }
  storage.setFloatForKey(kBgMusicValue, 0.3);
  sound.init();
  sound.setOnOff();
  EXPECT_EQ(card->musicVolume, 0.3);
}

// After a fanfare the music always comes back, and never while the app is in the background.
TEST_F(SoundHandlerTest, MusicComesBackAfterAFanfare) {
  sound.playUIMusic("stage_select_bgm");
  EXPECT_EQ(card->music, "ui_sound/stage_select_bgm.mp3");
  director.setTimeScale(3);  // a fight's; sounds last as long as ever
  Owner open;
  sound.playFanfare("ui_battle_win", 5, open);
  frames(149);
  EXPECT_TRUE(card->paused);
  frames(2);
  EXPECT_FALSE(card->paused) << "after 5 seconds";

  auto closing = std::make_unique<Owner>();
  sound.playFanfare("ui_battle_win", 5, *closing);
  closing.reset();
  EXPECT_FALSE(card->paused) << "with its screen";

  closing = std::make_unique<Owner>();
  sound.playFanfare("ui_battle_win", 5, *closing);
  frames(120);
  sound.playFanfare("ui_battle_failed", 8, open);
  // This owner's fanfare was already replaced, so its end must not resume the music. By the check
  // below 240 frames have passed since it began, more than its 5 seconds.
  closing.reset();
  frames(120);
  EXPECT_TRUE(card->paused) << "a second fanfare plays on";

  sound.pauseMusic();
  // Ten seconds, past the end of the second fanfare, which must not start the music in the
  // background.
  frames(300);
  EXPECT_TRUE(card->paused) << "in the background";
  sound.resumeMusic();
  EXPECT_FALSE(card->paused);

  sound.playFanfare("ui_battle_win", 5, open);
  sound.playUIMusic("other");
  EXPECT_FALSE(card->paused) << "new music";
}
