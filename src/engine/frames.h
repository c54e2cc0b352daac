// Pictures: named frames inside packed sheets, and the textures they lie in.
// A sheet is a file ending in ".plist" that names frames and where each lies:
//   <sheet><f n="head_triton.png" t="pages/heads1.png" r="2,2,200,200" s="2" c="20,20,20,20"/></sheet>
//   n name (unique over all sheets)  t texture  r x,y,width,height in its pixels
//   s pixels per design unit (1)     c left,top,right,bottom edges that a nine-slice keeps, in pixels
// Textures load when first drawn and go with the last frame or sprite that holds them, so removing a sheet never
// harms what still shows it.
#pragma once
#include "geometry.h"

struct SDL_Texture;
struct SDL_Surface;

class Texture {
 public:
  explicit Texture(std::string path) : path_(std::move(path)) {}            // an image file, loaded when first drawn
  explicit Texture(SDL_Surface* surface) : surface_(surface) {}             // takes the surface
  ~Texture();
  Texture(const Texture&) = delete;
  const std::string& path() const { return path_; }
  Size size();                        // in pixels; reads the file if needed
  // For the renderer. `grey`: the colourless copy, made on demand.
  SDL_Texture* get(struct SDL_Renderer* renderer, bool grey = false);
  SDL_Surface* surface();
  void dropPixels();                  // forget GPU copies: the renderer went away
  static size_t alive();

 private:
  std::string path_;
  SDL_Surface* surface_ = nullptr;
  SDL_Texture *plain_ = nullptr, *grey_ = nullptr;
  struct SDL_Renderer* owner_ = nullptr;
  bool broken_ = false;
};

struct Frame {
  std::string name;
  std::shared_ptr<Texture> texture;
  Rect pixels;                        // inside the texture, origin top left
  Size size;                          // in design units
  float left = 0, top = 0, right = 0, bottom = 0;   // nine-slice edges, in pixels
};

class Frames {
 public:
  // Loads a sheet's frames; loading it again counts as once. A missing or broken file is named once and gives none.
  bool load(const std::string& sheet);
  void remove(const std::string& sheet);
  void removeTexture(const std::string& path);   // forgets a single image; what shows it keeps it
  void removeUnused();
  bool loaded(const std::string& sheet) const;
  std::shared_ptr<const Frame> find(std::string_view name) const;   // nothing when its sheet isn't loaded
  bool has(std::string_view name) const { return find(name) != nullptr; }
  // The frame, or a visible placeholder that carries the name; the missing name is logged once.
  std::shared_ptr<const Frame> orPlaceholder(std::string_view name);
  std::shared_ptr<const Frame> file(const std::string& path);       // a whole image file as a frame
  int countIn(const std::string& sheet);          // frames that a sheet file lists: the length of an effect
  std::vector<std::string> sheets() const;
  std::string dump() const;                       // for debugging: what is loaded and how large
  // Every sheet loaded while this stands, for the registry of a layout's sheets.
  std::function<void(const std::string&)> onLoad;

 private:
  struct Sheet {
    std::vector<std::string> frames;
  };
  std::unordered_map<std::string, Sheet> sheets_;
  std::unordered_map<std::string, std::shared_ptr<const Frame>> frames_;
  std::unordered_map<std::string, std::weak_ptr<Texture>> textures_;
  std::unordered_map<std::string, std::weak_ptr<const Frame>> files_;
  std::shared_ptr<Texture> texture(const std::string& path);
};
Frames& frames();   // the director's
