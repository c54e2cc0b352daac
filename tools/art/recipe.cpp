/*
 * Reads recipe files line by line into one Room of sheets, recipes and links. Reader::read joins
 * continued lines and stores the lines of macros unread; take unfolds and fills the others and
 * hands each result to order, which opens a sheet, adds a link, runs a macro or adds a recipe. A
 * macro's lines go through take in turn, with the values of the call. Macros and the open sheet's
 * settings outlast a file, so the order of the files matters.
 */
#include "recipe.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <stdexcept>
#include <utility>

namespace {

// A word that stands for several lines.
struct Macro {
  std::vector<std::pair<std::string, std::string>> parameters;  // with their defaults
  std::vector<std::pair<std::string, std::string>> lines;       // with where they stand
};

// A separator at the end leaves an empty last piece, which number() rejects, as it does an empty
// text. The result therefore holds at least one number.
std::vector<double> numbers(const std::string& text, char separator = ',') {
  std::vector<double> all;
  for (size_t start = 0, end; start <= text.size(); start = end + 1) {
    end = std::min(text.find(separator, start), text.size());
    all.push_back(number(text.substr(start, end - start)));
  }
  return all;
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
      // A note needs a blank after its #, so a colour such as #1d3d58 stays. A # at the very end
      // goes with the blanks below.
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
        // A std::map leaves its entries where they are, so the pointer holds while lines are
        // added. Defining a name again replaces what it stood for.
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
      // Groups unfold before values are filled in, so braces that come from a value stay as they
      // are. Words are split last, so a value with blanks can give several of them.
      for (const std::string& line : unfold(folded)) order(words(fill(line, values)), where);
    } catch (const std::exception& e) {
      // An error from inside a macro already begins with the file of the outermost call, so the
      // levels above pass it on without adding their place.
      const std::string what = e.what();
      throw std::runtime_error(what.starts_with(where.substr(0, where.find(':') + 1)) ? what : where + ": " + what);
    }
  }

  void order(const std::vector<std::string>& parts, const std::string& where) {
    if (parts[0] == "sheet") return openSheet(parts);
    if (parts[0] == "link") {  // a name without an ending takes the file's
      const std::filesystem::path name = parts.at(1), source = parts.at(2);
      const std::string ending = name.has_extension() ? "" : source.extension().string();
      return room.links.push_back({name.string() + ending, source, where});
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
      const bool named = std::any_of(macro.parameters.begin(), macro.parameters.end(),
                                     [&](const auto& p) { return p.first == given.first; });
      if (!named && next >= macro.parameters.size())
        throw std::runtime_error("'" + parts[i] + "' is too much for " + parts[0]);
      if (named) values[given.first] = given.second;
      else values[macro.parameters[next++].first] = parts[i];
    }
    // Defaults are filled in order and may use given values and earlier defaults: with w=200
    // h=${w/2}, a call with w=300 makes h 150. emplace leaves given values alone.
    for (const auto& [name, otherwise] : macro.parameters) values.emplace(name, fill(otherwise, values));
    // Settings of a sheet opened inside the macro end with it.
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
    // The size is cut from its end: 120x40/8@3 loses @3, then /8, which leaves 120x40.
    if (const size_t at = size.find('@'); at != std::string::npos) {
      r.scale = number(size.substr(at + 1));
      size.erase(at);
    }
    if (const size_t slash = size.find('/'); slash != std::string::npos) {
      const auto e = numbers(size.substr(slash + 1));
      // The indices wrap around what is given: 8 becomes 8,8,8,8 and 8,4 becomes 8,4,8,4.
      r.edges = {e[0], e[1 % e.size()], e[2 % e.size()], e[3 % e.size()]};  // one for all, x and y, or all four
      size.erase(slash);
    }
    const auto wh = numbers(size, 'x');
    r.w = wh.at(0);
    r.h = wh.at(1);
    r.layers.emplace_back();
    for (size_t i = 2; i < parts.size(); ++i)
      if (parts[i] == "+") r.layers.emplace_back();
      else r.layers.back().push_back(parts[i]);
    return r;
  }

  std::map<std::string, Macro> macros_;
  Recipe now_;  // the open sheet's settings
};

}  // namespace

Room readRoom(const std::vector<std::string>& files) {
  Reader reader;
  for (const auto& file : files) reader.read(file);
  // A member isn't moved by a plain return, so this spares a copy of the whole room.
  return std::move(reader.room);
}
