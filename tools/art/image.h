// A picture in memory: floats from 0 to 1, colours already multiplied by opacity, so that scaling leaves no dark edges.
#pragma once
#include <string>
#include <vector>

struct Pixel {
  float r = 0, g = 0, b = 0, a = 0;
};

struct Image {
  int w = 0, h = 0;
  std::vector<Pixel> pixels;
  Image() = default;
  Image(int width, int height) : w(width), h(height), pixels(size_t(width) * height) {}
  Pixel& at(int x, int y) { return pixels[size_t(y) * w + x]; }
  const Pixel& at(int x, int y) const { return pixels[size_t(y) * w + x]; }
};

// A part of a picture, in its pixels; it may reach beyond the edges.
struct Cut {
  double x = 0, y = 0, w = 0, h = 0;
};

Image readImage(const std::string& path);  // throws with the file's name
Cut opaquePart(const Image& image);        // the box around all that is visible
bool isOpaque(const Image& image);
Image scaled(const Image& image, Cut cut, int w, int h);  // the cut, drawn anew at this size
void drawOver(Image& below, const Image& above);
void clearBlack(Image& image);  // an icon painted on black: what is dark lets the ground shine through
void maskWith(Image& image, const Image& mask);

// Steepens soft edges without ringing: an enlarged painting looks painted at that size.
void sharpen(Image& image, float strength);

// Colours as files hold them, four bytes a pixel. Invisible pixels take their neighbours' colour: a renderer that
// blends between pixels would else draw a dark line around everything.
std::vector<unsigned char> toBytes(const Image& image);
