#include "audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "files.h"
#include "log.h"

namespace {

constexpr int kVoices = 32;
constexpr uint64_t kSameMomentMs = 15;

std::string pathOf(const std::string& file) {
  const std::string stem = file.substr(0, file.rfind('.'));
  for (const char* ending : {".ogg", ".wav"})
    if (auto path = files().find(stem + ending); !path.empty()) return path.string();
  warnOnce("no sound file for {}", file);
  return "";
}

int volumeOf(double volume) { return int(std::lround(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME)); }

// Many sounds at once add up to more than the card can play. Loud peaks are rounded off below its full scale; all else
// stays as it is.
void roundPeaks(void*, uint8_t* stream, int bytes) {
  constexpr float kLoud = 0.7f, kRoom = 1 - kLoud;
  for (float& sample : std::span(reinterpret_cast<float*>(stream), size_t(bytes) / sizeof(float))) {
    const float over = (std::abs(sample) - kLoud) / kRoom;
    if (over > 0) sample = std::copysign(kLoud + kRoom * over / (1 + over), sample);
  }
}

class SoundCard : public Audio {
 public:
  SoundCard() {
    Mix_AllocateChannels(kVoices);
    Mix_SetPostMix(roundPeaks, nullptr);
  }
  ~SoundCard() override {
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    voices_ = {};
    sounds_.clear();
    current_ = {};
    next_ = {};
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void playMusic(const std::string& file, bool loop) override {
    Mix_HaltMusic();
    if (current_.file != file) {
      preloadMusic(file);
      current_ = std::exchange(next_, {});
    }
    if (current_.data) Mix_PlayMusic(current_.data.get(), loop ? -1 : 0);
  }

  void preloadMusic(const std::string& file) override {
    if (file == current_.file || file == next_.file) return;
    const std::string path = pathOf(file);
    next_ = {file, {path.empty() ? nullptr : Mix_LoadMUS(path.c_str()), Mix_FreeMusic}};
    if (!next_.data && !path.empty()) warnOnce("broken music {}: {}", file, Mix_GetError());
  }

  void stopMusic(bool release) override {
    Mix_HaltMusic();
    if (release) current_ = {};
  }
  void pauseMusic() override { Mix_PauseMusic(); }
  void resumeMusic() override { Mix_ResumeMusic(); }

  void preload(const std::string& file) override { sound(file); }

  int play(const std::string& file) override {
    Sound& s = sound(file);
    const uint64_t now = SDL_GetTicks64();
    // The same sound many times in one moment is no richer, only louder until it rattles.
    if (!s.data || (s.started && now - s.started < kSameMomentMs)) return 0;
    const int channel = Mix_PlayChannel(-1, s.data.get(), 0);
    if (channel < 0) return 0;
    s.started = std::max<uint64_t>(now, 1);
    voices_[size_t(channel)] = {++lastHandle_, s.data};
    return lastHandle_;
  }

  void unload(const std::string& file) override { sounds_.erase(file); }

  void stop(int handle) override {
    if (const int channel = channelOf(handle); channel >= 0) Mix_HaltChannel(channel);
  }
  void pause(int handle, bool on) override {
    if (const int channel = channelOf(handle); channel >= 0) on ? Mix_Pause(channel) : Mix_Resume(channel);
  }

  void setMusicVolume(double volume) override { Mix_VolumeMusic(volumeOf(volume)); }
  void setEffectVolume(double volume) override { Mix_Volume(-1, volumeOf(volume)); }

 private:
  struct Music {
    std::string file;
    std::unique_ptr<Mix_Music, void (*)(Mix_Music*)> data{nullptr, Mix_FreeMusic};
  };
  struct Sound {
    std::shared_ptr<Mix_Chunk> data;  // nothing: missing or broken, and said
    uint64_t started = 0;
  };
  // Holds what it played last, so that a sound unloaded by its closing screen rings out.
  struct Voice {
    int handle = 0;
    std::shared_ptr<Mix_Chunk> data;
  };

  int channelOf(int handle) const {  // -1 for none: a channel of that number would be all of them
    const auto voice = std::ranges::find(voices_, handle, &Voice::handle);
    return handle && voice != voices_.end() ? int(voice - voices_.begin()) : -1;
  }

  Sound& sound(const std::string& file) {
    auto [at, fresh] = sounds_.try_emplace(file);
    if (!fresh) return at->second;
    const std::string path = pathOf(file);
    if (path.empty()) return at->second;
    // Closed here: the mixer forgets to when a file is too short.
    const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> source(SDL_RWFromFile(path.c_str(), "rb"), SDL_RWclose);
    if (auto* chunk = source ? Mix_LoadWAV_RW(source.get(), 0) : nullptr) at->second.data.reset(chunk, Mix_FreeChunk);
    else warnOnce("broken sound {}: {}", file, Mix_GetError());
    return at->second;
  }

  Music current_, next_;
  std::unordered_map<std::string, Sound> sounds_;
  std::array<Voice, kVoices> voices_;
  int lastHandle_ = 0;
};

std::shared_ptr<Audio>& audioInUse() {
  static std::shared_ptr<Audio> audio = std::make_shared<SilentAudio>();
  return audio;
}

}  // namespace

std::shared_ptr<Audio> openSoundCard() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) < 0) return nullptr;
  Mix_Init(MIX_INIT_OGG);
  if (Mix_OpenAudio(44100, AUDIO_F32SYS, 2, 1024) == 0) return std::make_shared<SoundCard>();
  warn("no sound: {}", Mix_GetError());
  return nullptr;  // the rest stays: ending it would hold up the start for a tenth of a second
}

Audio& audio() { return *audioInUse(); }
void setAudio(std::shared_ptr<Audio> replacement) {
  audioInUse() = replacement ? std::move(replacement) : std::make_shared<SilentAudio>();
}
