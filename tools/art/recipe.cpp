#include "recipe.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <utility>

#include "svg.h"

namespace {

// A word that stands for several lines.
struct Macro {
  std::vector<std::pair<std::string, std::string>> parameters;   // with their defaults
  std::vector<std::pair<std::string, std::string>> lines;        // with where they stand
};

double number(const std::string& text) {
  size_t used = 0;
  double value = 0;
  try {
    value = std::stod(text, &used);
  } catch (const std::exception&) {
  }
  if (!used || used != text.size()) throw std::runtime_error("'" + text + "' is not a number");
  return value;
}

std::vector<double> numbers(const std::string& text, char separator = ',') {
  std::vector<double> all;
  for (size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find(separator, start), text.size());
    all.push_back(number(text.substr(start, end - start)));
  }
  return all;
}

std::pair<std::string, std::string> option(const std::string& word) {
  const size_t equals = word.find('=');
  return {word.substr(0, equals), equals == std::string::npos ? "" : word.substr(equals + 1)};
}

class Reader {
 public:
  Room room;

  void read(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("can't read " + path);
    std::string line, joined;
    Macro* macro = nullptr;
    for (int n = 1; std::getline(file, line); ++n) {
      if (const size_t note = line.find("# "); note != std::string::npos) line.erase(note);
      line.erase(line.find_last_not_of(" \t\r#") + 1);
      if (line.ends_with('\\')) {
        joined += line.substr(0, line.size() - 1);
        continue;
      }
      line = std::exchange(joined, "") + line;
      const auto parts = words(line);
      const std::string where = std::filesystem::path(path).filename().string() + ":" + std::to_string(n);
      if (parts.empty()) continue;
      if (parts[0] == "define") {
        macro = &macros_[parts.at(1)];
        *macro = {};
        for (size_t i = 2; i < parts.size(); ++i) macro->parameters.push_back(option(parts[i]));
      } else if (parts[0] == "end") {
        macro = nullptr;
      } else if (macro) {
        macro->lines.emplace_back(line, where);
      } else {
        take(line, where, {});
      }
    }
  }

 private:
  void take(const std::string& folded, const std::string& where, const Values& values) {
    try {
      for (const std::string& line : unfold(folded)) order(words(fill(line, values)), where);
    } catch (const std::exception& e) {
      const std::string what = e.what();
      throw std::runtime_error(what.starts_with(where.substr(0, where.find(':') + 1)) ? what : where + ": " + what);
    }
  }

  void order(const std::vector<std::string>& parts, const std::string& where) {
    if (parts[0] == "sheet") return openSheet(parts);
    if (parts[0] == "link") {   // a name without an ending takes the file's
      const std::filesystem::path name = parts.at(1), source = parts.at(2);
      return room.links.push_back({name.string() + (name.has_extension() ? "" : source.extension().string()), source, where});
    }
    if (const auto macro = macros_.find(parts[0]); macro != macros_.end()) return call(macro->second, parts, where);
    room.recipes.push_back(recipe(parts, where));
  }

  void openSheet(const std::vector<std::string>& parts) {
    now_ = {};
    now_.sheet = parts.at(1);
    room.sheets.push_back(now_.sheet);
    now_.pages = std::filesystem::path(now_.sheet).stem();
    for (size_t i = 2; i < parts.size(); ++i) {
      const auto [key, value] = option(parts[i]);
      if (key == "pages") now_.pages = value;
      else if (key == "scale") now_.scale = number(value);
      else if (key == "photo") now_.photo = true;
      else throw std::runtime_error("a sheet has no '" + key + "'");
    }
  }

  void call(const Macro& macro, const std::vector<std::string>& parts, const std::string& where) {
    Values values;
    size_t next = 0;
    for (size_t i = 1; i < parts.size(); ++i) {
      const auto given = option(parts[i]);
      const bool named = std::any_of(macro.parameters.begin(), macro.parameters.end(), [&](const auto& p) { return p.first == given.first; });
      if (!named && next >= macro.parameters.size()) throw std::runtime_error("'" + parts[i] + "' is too much for " + parts[0]);
      if (named) values[given.first] = given.second;
      else values[macro.parameters[next++].first] = parts[i];
    }
    for (const auto& [name, otherwise] : macro.parameters) values.emplace(name, fill(otherwise, values));
    const Recipe before = now_;
    for (const auto& [line, place] : macro.lines) take(line, where + " (" + place + ")", values);
    now_ = before;
  }

  // NAME WxH[/edges][@scale] layer + layer ...
  Recipe recipe(const std::vector<std::string>& parts, const std::string& where) {
    if (now_.sheet.empty()) throw std::runtime_error("a picture before any sheet");
    if (parts.size() < 3) throw std::runtime_error("'" + parts[0] + "' is neither a known word nor a whole recipe");
    Recipe r = now_;
    r.name = parts[0];
    r.where = where;
    std::string size = parts[1];
    if (const size_t at = size.find('@'); at != std::string::npos) {
      r.scale = number(size.substr(at + 1));
      size.erase(at);
    }
    if (const size_t slash = size.find('/'); slash != std::string::npos) {
      const auto e = numbers(size.substr(slash + 1));
      r.edges = {e[0], e[1 % e.size()], e[2 % e.size()], e[3 % e.size()]};   // one for all, x and y, or all four
      size.erase(slash);
    }
    const auto wh = numbers(size, 'x');
    r.w = wh.at(0), r.h = wh.at(1);
    r.layers.emplace_back();
    for (size_t i = 2; i < parts.size(); ++i)
      if (parts[i] == "+") r.layers.emplace_back();
      else r.layers.back().push_back(parts[i]);
    return r;
  }

  std::map<std::string, Macro> macros_;
  Recipe now_;   // the open sheet's settings
};

// One source often serves several pictures in a row.
std::shared_ptr<const Image> picture(const std::string& path) {
  static std::mutex mutex;
  static std::map<std::string, std::weak_ptr<const Image>> all;
  {
    std::lock_guard lock(mutex);
    if (auto known = all[path].lock()) return known;
  }
  auto image = std::make_shared<const Image>(readImage(path));
  std::lock_guard lock(mutex);
  all[path] = image;
  return image;
}

Values options(const std::vector<std::string>& layer) {
  Values values;
  for (size_t i = 2; i < layer.size(); ++i) values.insert(option(layer[i]));
  return values;
}

double get(const Values& values, std::string_view key, double otherwise) {
  const auto found = values.find(key);
  return found == values.end() ? otherwise : number(found->second);
}

// Ground that goes on below the picture: its lowest part again and again, every second time mirrored, each fading into the next.
Image continued(const Image& image, double percent) {
  const int ground = int(image.h * percent / 100), blend = ground * 2 / 5, step = ground - blend, top = image.h - ground;
  Image tall(image.w, image.h * 3);
  for (int y = 0; y < tall.h; ++y) {
    const int turn = std::max(0, y - top) / step, at = y - top - turn * step;
    const auto pixel = [&](int x, int copy, int row) { return image.at(copy % 2 ? image.w - 1 - x : x, top + row); };
    const float share = turn && at < blend ? float(at) / float(blend) : 1;
    for (int x = 0; x < image.w; ++x) {
      const Pixel now = pixel(x, turn, at), before = share < 1 ? pixel(x, turn - 1, at + step) : now;
      const auto mix = [&](float a, float b) { return b + (a - b) * share; };
      tall.at(x, y) = {mix(now.r, before.r), mix(now.g, before.g), mix(now.b, before.b), 1};
    }
  }
  return tall;
}

Image mirrored(Image image) {
  for (int y = 0; y < image.h; ++y) std::reverse(&image.at(0, y), &image.at(0, y) + image.w);
  return image;
}

// A painted picture. x, y: the point of it (in percent of its visible part) that comes to atx, aty of the frame.
// span: how much of its height the frame's height shows; else it fits inside, or covers the frame if it is opaque.
// whole: counts its clear border too, so that the pictures of an animation keep their places.
// face: the height that its face gets, in percent of the frame; x, y and the face's size come from faces.txt.
Image paint(const std::string& path, Values o, const Face* face, int w, int h, double scale) {
  auto source = picture(path);
  if (const double percent = get(o, "ground", 0)) source = std::make_shared<const Image>(continued(*source, percent));
  const bool opaque = isOpaque(*source);
  const Cut seen = opaque || o.contains("whole") ? Cut{0, 0, double(source->w), double(source->h)} : opaquePart(*source);
  const double fitX = seen.w / w, fitY = seen.h / h;
  if (o.contains("face")) {
    if (!face) throw std::runtime_error("faces.txt doesn't know " + path);
    o.emplace("x", std::to_string(face->x)), o.emplace("y", std::to_string(face->y));
    o.emplace("span", std::to_string(face->size / get(o, "face", 40) * 100));
  }
  double step = opaque ? std::min(fitX, fitY) : std::max(fitX, fitY);   // source pixels for each of ours
  if (o.contains("span")) step = seen.h * get(o, "span", 100) / 100 / h;
  step /= get(o, "zoom", 1);
  Cut cut{0, 0, w * step, h * step};
  double x = get(o, "x", 50);
  if (o.contains("flip")) x = 100 - x;
  cut.x = seen.x + seen.w * x / 100 - cut.w * get(o, "atx", 50) / 100;
  cut.y = seen.y + seen.h * get(o, "y", 50) / 100 - cut.h * get(o, "aty", 50) / 100;
  const double endX = seen.x + seen.w, endY = seen.y + seen.h;
  if (opaque) {
    cut.x = std::clamp(cut.x, 0.0, std::max(0.0, endX - cut.w));
    cut.y = std::clamp(cut.y, 0.0, std::max(0.0, endY - cut.h));
  }
  if (o.contains("stand")) cut.y = std::min(cut.y, endY - cut.h);   // a bust must not float above the frame's edge
  Image image;
  if (o.contains("flip")) {
    cut.x = source->w - cut.x - cut.w;
    image = scaled(mirrored(*source), cut, w, h);
  } else {
    image = scaled(*source, cut, w, h);
  }
  if (const double smooth = get(o, "smooth", 0)) image = blurred(image, float(smooth / step));
  for (double enlarged = 1 / step; enlarged > 1.3; enlarged /= 1.6) sharpen(image, float(get(o, "sharp", 0.35)));
  if (const double radius = get(o, "shadow", 0) * scale) {
    Image shade = blurred(image, float(radius)), moved(w, h);
    const int down = int(radius / 2);
    for (int v = down; v < h; ++v)
      for (int u = 0; u < w; ++u) moved.at(u, v).a = std::min(1.f, shade.at(u, v - down).a * 0.8f);
    drawOver(moved, image);
    return moved;
  }
  return image;
}

}  // namespace

Room readRoom(const std::vector<std::string>& files) {
  Reader reader;
  for (const auto& file : files) reader.read(file);
  return std::move(reader.room);
}

Sources::Sources(std::string artPackage, std::string folder) : package(std::move(artPackage)), recipes(std::move(folder)) {
  std::ifstream file(recipes + "/faces.txt");
  for (std::string line; std::getline(file, line);) {
    const auto parts = words(line);
    if (parts.size() == 4) faces["portraits/" + parts[0] + ".png"] = {number(parts[1]), number(parts[2]), number(parts[3])};
  }
}

const Face* Sources::face(const std::string& picture) const {
  const auto found = faces.find(picture);
  return found == faces.end() ? nullptr : &found->second;
}

std::string Sources::picture(const std::string& name) const {
  if (std::filesystem::exists(recipes + "/" + name)) return recipes + "/" + name;
  for (const char* folder : {"/data/core/images/", "/data/core/", "/"})
    if (std::filesystem::exists(package + folder + name)) return package + folder + name;
  throw std::runtime_error("the art package has no " + name);
}

Image cook(const Recipe& r, const Sources& sources) {
  const int w = int(std::lround(r.w * r.scale)), h = int(std::lround(r.h * r.scale));
  Image image(w, h);
  for (const auto& layer : r.layers) {
    if (layer.size() < 2) throw std::runtime_error("a layer needs a kind and a file");
    Values o = options(layer);
    if (layer[0] == "art") {
      Image painted = paint(sources.picture(layer[1]), o, sources.face(layer[1]), w, h, r.scale);
      if (o.contains("light")) clearBlack(painted);
      drawOver(image, painted);
      continue;
    }
    o["w"] = std::to_string(r.w), o["h"] = std::to_string(r.h);
    const Image drawn = drawSvg(sources.recipes + "/svg", layer[1], o, r.scale);
    if (layer[0] == "svg") drawOver(image, drawn);
    else if (layer[0] == "mask") maskWith(image, drawn);
    else throw std::runtime_error("no kind of layer is called '" + layer[0] + "'");
  }
  return image;
}
