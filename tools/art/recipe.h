// What a room's recipe file asks for. The format is described in content/art/README.md.
#pragma once
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "image.h"
#include "values.h"

struct Recipe {
  std::string name, sheet, pages;
  double w = 0, h = 0, scale = 2;  // design units; pixels for each of them
  std::array<double, 4> edges{};   // what a nine-slice keeps: left, top, right, bottom
  bool photo = false;              // opaque and large: a JPEG file of its own
  std::vector<std::vector<std::string>> layers;
  std::string where;  // file and line, for messages
  int pixels(double units) const { return int(std::lround(units * scale)); }
};

struct Link {
  std::string name, source, where;  // a file of the art package under a name of ours
};

struct Room {
  std::vector<std::string> sheets;  // one without pictures is written too: its name is asked for
  std::vector<Recipe> recipes;
  std::vector<Link> links;
};

// `files` are read in order; names that one defines hold in those after it.
Room readRoom(const std::vector<std::string>& files);

// Where a portrait's face is: its middle and its height, in percent of the visible part.
struct Face {
  double x = 50, y = 20, size = 30;
  std::string renamed;  // what newer packages call the portrait, where that is something else
};

struct Sources {
  Sources(std::string artPackage, std::string folder);  // the folder of shared.txt, with svg/ and faces.txt beside it
  std::string picture(const std::string& name) const;   // a file of ours or of the package; throws when there is none
  const Face* face(const std::string& picture) const;
  std::string package, recipes;
  std::map<std::string, Face> faces;
};

Image cook(const Recipe& recipe, const Sources& sources);
