// art: makes a room's pictures and sheets from its recipe file.
//   art OUT PACKAGE RECIPES...     writes sheets and pages below OUT; the last file is the room, others are shared
//   art --list RECIPES...          prints the frames by sheet
//   art --check SHARED ROOMS...    refuses names that stand twice
#include <malloc.h>

#include <atomic>
#include <climits>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "pages.h"

namespace fs = std::filesystem;

namespace {

void list(const Room& room) {
  std::string sheet;
  for (const Recipe& r : room.recipes) {
    if (r.sheet != sheet) std::cout << (sheet.empty() ? "" : "\n") << (sheet = r.sheet) << "\n";
    std::cout << "  " << r.name << ' ' << r.w << 'x' << r.h << "\n";
  }
  for (const Link& l : room.links) std::cout << l.name << "\n";
}

std::set<std::string> sourcesOf(const Recipe& recipe, const Sources& sources) {
  std::set<std::string> used{sources.recipes + "/svg/defs.svg"};
  for (const auto& layer : recipe.layers)
    used.insert(layer[0] == "art" ? sources.picture(layer[1]) : sources.recipes + "/svg/" + layer[1] + ".svg");
  return used;
}

// A large opaque picture has a file to itself, whose name tells what it was made from: it is drawn once.
std::string photoFile(const Recipe& recipe, const Sources& sources) {
  std::ostringstream from;
  from << recipe.w << ' ' << recipe.h << ' ' << recipe.scale << ' '
       << fs::last_write_time("/proc/self/exe").time_since_epoch().count();
  for (const auto& layer : recipe.layers)
    for (const auto& word : layer) from << ' ' << word;
  for (const auto& path : sourcesOf(recipe, sources)) from << std::ifstream(path).rdbuf();
  std::string name = fs::path(recipe.name).stem();
  return "pages/" + name + "-" + std::to_string(std::hash<std::string>()(from.str())) + ".jpg";
}

std::vector<Cooked> cookAll(const std::vector<Recipe>& recipes, const Sources& sources, const std::string& out) {
  std::vector<Cooked> done(recipes.size());
  std::atomic<size_t> next = 0;
  std::atomic<bool> failed = false;
  const auto work = [&] {
    for (size_t i; (i = next++) < recipes.size();) try {
        const std::string photo = recipes[i].photo ? photoFile(recipes[i], sources) : "";
        if (!photo.empty() && fs::exists(out + "/" + photo)) {
          done[i] = {&recipes[i], recipes[i].pixels(recipes[i].w), recipes[i].pixels(recipes[i].h), {}, photo};
          continue;
        }
        const Image image = cook(recipes[i], sources);
        done[i] = {&recipes[i], image.w, image.h, toBytes(image), photo};
      } catch (const std::exception& e) {
        std::fprintf(stderr, "%s: %s: %s\n", recipes[i].where.c_str(), recipes[i].name.c_str(), e.what());
        failed = true;
      }
  };
  std::vector<std::jthread> helpers;
  for (unsigned i = 1; i < std::min(4u, std::thread::hardware_concurrency()); ++i) helpers.emplace_back(work);
  work();
  helpers.clear();
  if (failed) throw std::runtime_error("the room is not finished");
  return done;
}

// Frame names are unique over all sheets, and a sheet belongs to one room. files: what all rooms share, then the rooms.
void refuseDoubles(const std::vector<std::string>& files) {
  std::map<std::string, std::string> frames, sheets;
  for (size_t i = 1; i < files.size(); ++i) {
    const Room room = readRoom({files[0], files[i]});
    for (const Recipe& r : room.recipes)
      if (const auto [first, fresh] = frames.emplace(r.name, r.where); !fresh)
        throw std::runtime_error(r.where + ": " + r.name + " stands already at " + first->second);
    for (const std::string& sheet : room.sheets)
      if (const auto [first, fresh] = sheets.emplace(sheet, files[i]); !fresh && first->second != files[i])
        throw std::runtime_error(files[i] + ": the sheet " + sheet + " belongs to " + first->second);
  }
}

std::set<std::string> linesOf(const std::string& path) {
  std::ifstream file(path);
  std::set<std::string> lines;
  for (std::string line; std::getline(file, line);) lines.insert(line);
  return lines;
}

std::string escaped(const std::string& path) { return std::regex_replace(path, std::regex("[ #]"), "\\$&"); }

// For the build: the record is old when one of these files is younger.
void noteSources(const std::string& record, const std::string& shared, const std::vector<Recipe>& recipes,
                 const Sources& sources) {
  std::set<std::string> used{shared};  // Ninja takes an empty list, as of a room without pictures, for none
  for (const Recipe& r : recipes) used.merge(sourcesOf(r, sources));
  std::ofstream file(record + ".d");
  file << escaped(record) << ':';
  for (const auto& path : used) file << " \\\n  " << escaped(path);
  file << "\n";
}

void make(const std::string& out, const std::string& package, const std::vector<std::string>& files) {
  const std::string name = fs::path(files.back()).stem();
  const Room room = readRoom(files);
  const Sources sources(package, fs::absolute(files.front()).parent_path());
  auto written = writePages(name, cookAll(room.recipes, sources, out), room.sheets, out);
  for (const Link& l : room.links) {
    fs::create_directories(fs::path(out + "/" + l.name).parent_path());
    fs::remove(out + "/" + l.name);
    fs::create_symlink(sources.picture(l.source), out + "/" + l.name);
    written.insert(l.name);
  }
  // What an earlier run wrote and this one didn't is left over from a recipe that is gone. What is newer than its
  // record was written for another room, to which the recipe has moved.
  const std::string record = out + "/pages/" + name + ".files";
  auto stale = linesOf(record);
  for (const auto& file : written) stale.erase(file);
  for (const auto& file : stale)
    if (const auto path = out + "/" + file;
        !fs::exists(path) || fs::last_write_time(path) <= fs::last_write_time(record))
      fs::remove(path);
  noteSources(record, files.front(), room.recipes, sources);
  std::ofstream now(record);
  for (const auto& file : written) now << file << "\n";
}

}  // namespace

int main(int count, char** arguments) try {
  // Pictures come and go by the thousand: their memory is used again, not given back and cleared anew.
  for (const auto& [what, value] : {std::pair{M_MMAP_MAX, 0}, {M_TRIM_THRESHOLD, INT_MAX}, {M_ARENA_MAX, 1}})
    mallopt(what, value);
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() > 1 && words[0] == "--list") list(readRoom({words.begin() + 1, words.end()}));
  else if (words.size() > 2 && words[0] == "--check") refuseDoubles({words.begin() + 1, words.end()});
  else if (words.size() > 2) make(words[0], words[1], {words.begin() + 2, words.end()});
  else throw std::runtime_error("art OUT PACKAGE RECIPES... | --list RECIPES... | --check SHARED ROOMS...");
} catch (const std::exception& e) {
  std::fprintf(stderr, "art: %s\n", e.what());
  return 1;
}
