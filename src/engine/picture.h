// Picture files as pixels.
#pragma once
#include "pch.h"

struct SDL_Surface;

// PNG, JPEG or QOI, as ARGB with the colours multiplied by their alpha. Works on any thread. A missing or broken file
// is named once and gives one dull pixel.
SDL_Surface* readPicture(const std::string& name);
SDL_Surface* newSurface(int width, int height);

// To free many large pictures at once would be felt: these go by and by, some in each frame.
void freeLater(SDL_Surface* picture);
void freeSome();

// A program's first call: large blocks, most of them pictures and records, go back to the system when they are freed,
// not into a store that only grows.
void returnLargeBlocks();
