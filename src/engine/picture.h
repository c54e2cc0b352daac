// Picture files as pixels.
#pragma once
#include "pch.h"

struct SDL_Surface;

// PNG, JPEG or QOI, as ARGB with the colours multiplied by their alpha. Works on any thread. A missing or broken file
// is named once and gives one dull pixel.
SDL_Surface* readPicture(const std::string& name);
SDL_Surface* newSurface(int width, int height);

// Frees large pictures a few at a time, in each frame: all at once would make the game stutter.
void freeLater(SDL_Surface* picture);
void freeSome();

// Makes large blocks of memory, such as pictures, come fast and go back to the system when they are freed. A program
// calls this first.
void returnLargeBlocks();
