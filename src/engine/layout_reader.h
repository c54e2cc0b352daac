// Reads layout files into nodes. content/layouts/README.md describes the elements.
#pragma once
#include "layout.h"
#include "layout_values.h"

class LayoutReader {
 public:
  explicit LayoutReader(Layout& out) : out_(out) {}
  void read();

 private:
  // Where a part's <slot/> gets its children from.
  struct Use {
    pugi::xml_node element;
    const Scope* scope;
    const Use* outer;
  };

  void children(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void element(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void part(const pugi::xml_node& element, Node& parent, const Scope& scope, const Use* use);
  void build(const std::string& kind, const pugi::xml_node& element, Attributes& a, Node& parent, const Scope& scope,
             const Use* use);
  static bool isKind(const std::string& element);  // or a part's name
  static std::shared_ptr<Node> make(const std::string& kind, Attributes& a, Size parent);
  void common(Attributes& a, Node& node, Node& parent);
  void arrange(const std::string& kind, Attributes& a, Node& box);
  void timeline(const pugi::xml_node& element);
  void sheets(const std::string& names);

  bool affordable();  // one more element

  Layout& out_;
  int depth_ = 0;  // of parts within parts
  int nesting_ = 0, elements_ = 0;
};
