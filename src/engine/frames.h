// Pictures: named frames inside packed sheets, and the textures they lie in.
// A sheet is a file ending in ".plist" that names frames and where each lies:
//   <sheet><f n="head_triton.png" t="pages/heads1.png" r="2,2,200,200" s="2" c="20,20,20,20"/></sheet>
//   n name (unique over all sheets)  t texture  r x,y,width,height in its pixels
//   s pixels per design unit (1)     c left,top,right,bottom edges that a nine-slice keeps, in pixels
// Textures load when first drawn and go with the last frame or sprite that holds them, so removing a sheet never
// harms what still shows it.
#pragma once
#include <future>

#include "geometry.h"

struct SDL_Texture;
struct SDL_Surface;
struct SDL_Renderer;

class Texture {
 public:
  explicit Texture(std::string path) : Texture() { path_ = std::move(path); }  // an image file, loaded when first drawn
  explicit Texture(SDL_Surface* picture) : Texture() { levels_ = {picture}; }  // takes it; as pixels() gives it
  ~Texture();
  Texture(const Texture&) = delete;
  uint64_t number() const { return number_; }  // no two in a process have the same
  Size size();                                 // in pixels; reads the file if needed
  // ARGB, the colours multiplied by their alpha, halved `level` times: what is drawn small must not flicker.
  // A missing or broken file is named once and gives one dull pixel.
  SDL_Surface* pixels(int level = 0);
  // The same on the graphics card. `grey`: the colourless copy.
  SDL_Texture* card(SDL_Renderer* renderer, int level, bool grey);
  void read();                // begins to read the file, beside all that goes on; pixels() waits for it
  size_t bytes() const;       // that its pixels take now
  static void forgetCards();  // the renderer goes away, or lost its memory
  static size_t alive();
  static void logTexture();  // each one in memory, with what it takes there

 private:
  Texture();
  std::string path_;
  uint64_t number_;
  std::future<SDL_Surface*> reading_;
  std::vector<SDL_Surface*> levels_;
  std::map<std::pair<int, bool>, SDL_Texture*> cards_;
};

struct Frame {
  std::string name;
  std::shared_ptr<Texture> texture;
  Rect pixels;                                     // inside the texture, origin top left
  Size size;                                       // in design units
  float left = 0, top = 0, right = 0, bottom = 0;  // nine-slice edges, in pixels
};

class Frames {
 public:
  // Loads a sheet's frames; loading it again counts as once. A missing or broken file is named once and gives none.
  bool load(const std::string& sheet);
  void remove(const std::string& sheet);
  void removeUnused();
  bool loaded(const std::string& sheet) const;
  bool seen(const std::string& sheet) const;                       // something shows a frame of it, or holds one
  std::shared_ptr<const Frame> find(std::string_view name) const;  // nothing when its sheet isn't loaded
  bool has(std::string_view name) const { return find(name) != nullptr; }
  // The frame, or a visible placeholder that carries the name; the missing name is logged once.
  std::shared_ptr<const Frame> orPlaceholder(std::string_view name);
  // A whole image file as a frame, a pixel for each unit; a sheet of its name beside it may hold it finer.
  std::shared_ptr<const Frame> file(const std::string& path);
  int countIn(const std::string& sheet);  // frames that a sheet file lists: the length of an effect

 private:
  std::map<std::string, std::vector<std::string>> sheets_;  // the names of their frames
  std::unordered_map<std::string, std::shared_ptr<const Frame>> frames_;
  std::unordered_map<std::string, std::weak_ptr<Texture>> textures_;
  std::unordered_map<std::string, std::weak_ptr<const Frame>> files_;
  std::unordered_map<std::string, std::shared_ptr<const Frame>> placeholders_;
  std::shared_ptr<Texture> texture(const std::string& path);
  std::shared_ptr<const Frame> placeholder(const std::string& name);
  std::vector<Frame> read(const std::string& sheet);
};
Frames& frames();  // the director's
