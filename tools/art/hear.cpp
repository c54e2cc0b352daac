// hear: tells how loud each piece of music in a folder is, and where it begins and ends: hear FOLDER
#include <SDL.h>
#include <SDL_mixer.h>

#include <cstdio>
#include <filesystem>
#include <set>
#include <stdexcept>

#include "../../src/engine/loudness.h"

namespace fs = std::filesystem;

int main(int count, char** arguments) try {
  if (count != 2) throw std::runtime_error("hear FOLDER");
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  if (SDL_Init(SDL_INIT_AUDIO) < 0 || Mix_OpenAudio(44100, AUDIO_F32SYS, 2, 1024) < 0)
    throw std::runtime_error(SDL_GetError());
  std::set<fs::path> pieces;
  for (const auto& file : fs::directory_iterator(arguments[1]))
    if (file.path().stem().string().ends_with("_bgm")) pieces.insert(file.path());
  for (const auto& piece : pieces) {
    Mix_Chunk* sound = Mix_LoadWAV(piece.c_str());
    if (!sound) throw std::runtime_error(piece.string() + ": " + Mix_GetError());
    const Heard heard = listenTo({reinterpret_cast<const float*>(sound->abuf), sound->alen / sizeof(float)});
    std::printf("%s %.1f %.1f %.1f\n", piece.stem().c_str(), heard.loudness, heard.begin, heard.end);
    Mix_FreeChunk(sound);
  }
  Mix_CloseAudio();
  SDL_Quit();
} catch (const std::exception& e) {
  std::fprintf(stderr, "hear: %s\n", e.what());
  return 1;
}
