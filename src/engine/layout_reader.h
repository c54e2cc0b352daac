// Reads layout files into nodes. content/layouts/README.md describes the elements.
#pragma once
#include <pugixml.hpp>

#include "layout.h"

class LayoutReader {
 public:
  explicit LayoutReader(Layout& out) : out_(out) {}
  void read();

 private:
  // Names and values for ${name} and {i}, innermost last.
  using Scope = std::vector<std::pair<std::string, std::string>>;
  // Where a part's <slot/> gets its children from.
  struct Use {
    pugi::xml_node element;
    const Scope* scope;
    const Use* outer;
  };
  // An element's attributes with the scope's values put in. What nobody asked for at the end is a spelling mistake.
  class Attributes {
   public:
    Attributes(const pugi::xml_node& element, const Scope& scope);
    void over(const pugi::xml_attribute& attribute, const Scope& scope);   // a use's own on top of the part's
    void set(const std::string& name, std::string value);
    bool has(const char* name) const { return values_.contains(name); }
    std::string text(const char* name, const std::string& otherwise = "");
    float number(const char* name, float otherwise = 0);
    bool flag(const char* name) { return text(name) == "true"; }
    Size size(const char* name, Size parent, Size otherwise = {});
    std::optional<Point> point(const char* name);
    std::map<std::string, std::string> left() const;

   private:
    std::map<std::string, std::string> values_;
    std::set<std::string> asked_;
  };

  void children(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void element(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void part(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void build(const std::string& kind, const pugi::xml_node& element, Attributes& a, Node& parent, const Scope& scope, const Use* use);
  std::shared_ptr<Node> make(const std::string& kind, Attributes& a, Size parent);
  void common(Attributes& a, Node& node, Node& parent);
  void arrange(const std::string& kind, Attributes& a, Node& box);
  void timeline(const pugi::xml_node& element);
  void sheets(const std::string& names);

  Layout& out_;
  int depth_ = 0;   // of parts within parts
};
