// What layout files say: XML that is parsed once, and attributes with their parameters put in.
#pragma once
#include <pugixml.hpp>

#include "geometry.h"

// nullptr when the file is missing or broken; a broken one is named.
std::shared_ptr<const pugi::xml_document> xmlFile(const std::string& path);

// Every number of a layout or style is read here, and kept within bounds.
float toNumber(std::string_view text, float otherwise = 0);

// Names and values for ${name}, ${name*2-6} and {i}, innermost last. What can't be worked out stays as it is.
using Scope = std::vector<std::pair<std::string, std::string>>;
std::string filled(std::string text, const Scope& scope);

// An element's attributes. What nobody asked for at the end is a spelling mistake.
class Attributes {
 public:
  Attributes(const pugi::xml_node& element, const Scope& scope);
  void over(const pugi::xml_attribute& attribute, const Scope& scope);  // a use's own on top of the part's
  void set(const std::string& name, std::string value);
  bool has(const char* name) const { return values_.contains(name); }
  std::string text(const char* name, const std::string& otherwise = "");
  float number(const char* name, float otherwise = 0);
  bool flag(const char* name) { return text(name) == "true"; }
  float length(const char* name, float whole);  // "12", "50%" or "50%-20"
  Size size(const char* name, Size parent, Size otherwise = {});
  std::optional<Point> point(const char* name);
  std::optional<Point> anchor();
  std::map<std::string, std::string> left() const;

 private:
  std::map<std::string, std::string> values_;
  std::set<std::string> asked_;
};
