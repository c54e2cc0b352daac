#pragma once
#include <set>
#include <string>
#include <vector>

#include "recipe.h"

struct Cooked {
  const Recipe* recipe;
  int w = 0, h = 0;
  std::vector<unsigned char> bytes;  // none: its file is there from an earlier run
  std::string file;                  // of a photo: below the folder that is written to
};

// Packs pictures into pages and writes these and the sheet files below `out`. Gives the files written.
std::set<std::string> writePages(const std::string& room, const std::vector<Cooked>& pictures,
                                 const std::vector<std::string>& sheets, const std::string& out);
