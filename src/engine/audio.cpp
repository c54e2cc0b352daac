#include "audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <fstream>

#include "files.h"
#include "log.h"
#include "loudness.h"

namespace {

constexpr int kVoices = 32;
constexpr uint64_t kSameMomentMs = 15;
constexpr int kFadeMs = 300;
constexpr uint64_t kServerReturnsMs = 2000;  // between looks for a sound server that has ended
// Music lies below the effects.
constexpr double kMusicLevel = -20, kEffectLevel = -18;  // LUFS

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

float factor(double decibels) { return float(std::pow(10, decibels / 20)); }

// Effects come as loud as their makers liked, some with a pause in front or behind. Here all get one level, begin at once
// and end when nothing is heard any more. A short one may stay softer: raised to that level it would be a bang.
void level(Mix_Chunk& effect) {
  constexpr float kPeak = 0.35f, kPause = 0.02f, kFaded = 0.003f;
  const std::span samples(reinterpret_cast<float*>(effect.abuf), effect.alen / sizeof(float));
  float peak = 0;
  for (const float sample : samples) peak = std::max(peak, std::abs(sample));
  if (!peak) return;
  const float wanted = factor(kEffectLevel - listenTo(samples).loudest);
  const float gain = std::min(wanted, std::max(1.f, kPeak / peak));
  const auto first = std::ranges::find_if(samples, [=](float sample) { return std::abs(sample) > peak * kPause; });
  const auto last =
      std::find_if(samples.rbegin(), samples.rend(), [=](float sample) { return std::abs(sample) > peak * kFaded; });
  const auto begin = size_t(first - samples.begin()) / 2 * 2;  // whole pairs of left and right
  const auto end = size_t(last.base() - samples.begin() + 1) / 2 * 2;
  const auto sound = samples.subspan(begin, end - begin);
  std::ranges::transform(sound, samples.begin(), [gain](float sample) { return sample * gain; });
  effect.alen = uint32_t(sound.size_bytes());
}

// What the build has heard of a piece of music.
Heard heardOf(const std::string& path) {
  const std::filesystem::path piece = path;
  std::ifstream list(piece.parent_path() / "music.txt");
  Heard heard;
  for (std::string name; list >> name >> heard.loudness >> heard.begin >> heard.end;)
    if (name == piece.stem()) return heard;
  return {.loudness = kMusicLevel};
}

class SoundCard : public Audio {
 public:
  ~SoundCard() override {
    if (!isOpen_) return;  // ending the rest would hold up the start for a tenth of a second
    close();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  bool open() {
    isOpen_ = Mix_OpenAudio(44100, AUDIO_F32SYS, 2, 1024) == 0;
    if (!isOpen_) return false;
    Mix_AllocateChannels(kVoices);
    Mix_SetPostMix(roundPeaks, nullptr);
    setEffectVolume(effectVolume_);
    return true;
  }

  void playMusic(const std::string& file) override {
    wanted_ = file;
    paused_ = false;
  }
  void preloadMusic(const std::string& file) override {
    if (!isOpen_ || file == current_.file || file == next_.file) return;
    next_ = {file};
    const std::string path = pathOf(file);
    if (path.empty()) return;
    next_.data.reset(Mix_LoadMUS(path.c_str()));
    next_.heard = heardOf(path);
    if (!next_.data) warnOnce("broken music {}: {}", file, Mix_GetError());
  }
  void stopMusic() override { wanted_ = ""; }
  void pauseMusic() override { paused_ = true; }
  void resumeMusic() override { paused_ = false; }

  // Music fades out before it changes, pauses or begins again, and in when it goes on. The mixer's own fading would
  // hold up the game as soon as the next piece is asked for.
  void step() override {
    const uint64_t now = SDL_GetTicks64();
    if (lost_) return comeBack(now);
    const double part = double(now - std::exchange(stepped_, now)) / kFadeMs;
    if (!wanted_ && current_.isOver()) wanted_ = current_.file;
    const bool sounds = Mix_PlayingMusic() && !Mix_PausedMusic(), goesOn = !wanted_ && !paused_;
    fade_ = goesOn ? std::min(1.0, fade_ + part) : sounds ? std::max(0.0, fade_ - part) : 0;
    if (goesOn) Mix_ResumeMusic();
    else if (fade_ == 0) paused_ ? Mix_PauseMusic() : begin(*std::exchange(wanted_, {}));
    Mix_VolumeMusic(volumeOf(musicVolume_ * fade_ * factor(kMusicLevel - current_.heard.loudness)));
  }

  void lost() override { lost_ = SDL_GetTicks64(); }

  void preload(const std::string& file) override {
    if (isOpen_) sound(file);
  }

  int play(const std::string& file) override {
    if (!isOpen_) return 0;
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
  void fade(int handle) override {
    if (const int channel = channelOf(handle); channel >= 0) Mix_FadeOutChannel(channel, kFadeMs);
  }
  void pause(int handle, bool on) override {
    if (const int channel = channelOf(handle); channel >= 0) on ? Mix_Pause(channel) : Mix_Resume(channel);
  }

  void setMusicVolume(double volume) override { musicVolume_ = volume; }
  void setEffectVolume(double volume) override { Mix_Volume(-1, volumeOf(effectVolume_ = volume)); }

 private:
  struct Music {
    std::string file;
    std::unique_ptr<Mix_Music, void (*)(Mix_Music*)> data{nullptr, Mix_FreeMusic};
    Heard heard;
    bool isOver() const { return heard.end > 0 && Mix_GetMusicPosition(data.get()) >= heard.end; }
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

  void close() {
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    voices_ = {};
    sounds_.clear();
    current_ = {};
    next_ = {};
    Mix_CloseAudio();
    isOpen_ = false;
  }

  // Tries again and again until there is a sound server, and goes on with the music.
  void comeBack(uint64_t now) {
    if (now - *lost_ < kServerReturnsMs) return;
    if (!wanted_) wanted_ = current_.file;
    if (isOpen_) close();
    open() ? lost_.reset() : lost();
  }

  void begin(const std::string& file) {  // nothing: silence
    Mix_HaltMusic();
    if (file.empty()) {
      current_ = {};
    } else if (file != current_.file) {
      preloadMusic(file);
      current_ = std::exchange(next_, {});
    }
    if (current_.data) Mix_FadeInMusicPos(current_.data.get(), -1, 0, current_.heard.begin);
  }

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
    at->second.data.reset(source ? Mix_LoadWAV_RW(source.get(), 0) : nullptr, Mix_FreeChunk);
    if (at->second.data) level(*at->second.data);
    else warnOnce("broken sound {}: {}", file, Mix_GetError());
    return at->second;
  }

  Music current_, next_;               // what plays, and what was loaded before it is asked for
  std::optional<std::string> wanted_;  // the piece that begins when the old one has faded out
  bool paused_ = false;
  double musicVolume_ = 1, effectVolume_ = 1, fade_ = 0;
  uint64_t stepped_ = 0;
  std::unordered_map<std::string, Sound> sounds_;
  std::array<Voice, kVoices> voices_;
  int lastHandle_ = 0;
  bool isOpen_ = false;
  std::optional<uint64_t> lost_;  // when
};

std::shared_ptr<Audio>& audioInUse() {
  static std::shared_ptr<Audio> audio = std::make_shared<SilentAudio>();
  return audio;
}

}  // namespace

std::shared_ptr<Audio> openSoundCard() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) < 0) return nullptr;
  Mix_Init(MIX_INIT_OGG);
  auto card = std::make_shared<SoundCard>();
  if (card->open()) return card;
  warn("no sound: {}", Mix_GetError());
  return nullptr;
}

Audio& audio() { return *audioInUse(); }
void setAudio(std::shared_ptr<Audio> replacement) {
  audioInUse() = replacement ? std::move(replacement) : std::make_shared<SilentAudio>();
}
