// Layout files: XML under layouts/, one per screen or row. See content/layouts/README.md for the elements.
#pragma once
#include "control.h"
#include "list.h"

class Layout;

// Colours and text styles have names, kept in one file (style.xml). An unknown name is logged once and reads as the
// default.
const TextStyle& textStyle(std::string_view name);
Color styleColor(std::string_view nameOrHex);

// The tall-screen rule: a background covers the taller screen, a list takes all the extra height. Both give the shift.
float stretchSprite(Node& node);
float stretchList(Node& node);

// An outlet on its way to a typed member: `Label& titleTTF = outlet("titleTTF");`
// A missing outlet, or one of another kind, becomes a hidden stub of the asked kind, logged once: every screen runs
// before its layout is drawn.
class Outlet {
 public:
  Outlet(Layout& layout, std::string name) : layout_(layout), name_(std::move(name)) {}
  template <class T> operator T&() const;

 private:
  Layout& layout_;
  std::string name_;
};

// One named motion of a layout: channels of nodes over time, linear.
struct Timeline {
  struct Key {
    double time;
    std::optional<Point> position, scale;
    std::optional<float> rotation;
    std::optional<int> opacity;
    std::optional<bool> visible;
    std::string frame;
  };
  double length = 0;
  bool loop = false;
  std::vector<std::pair<std::weak_ptr<Node>, std::vector<Key>>> tracks;
};

class Layout {
 public:
  // Fresh nodes on every load. A missing file becomes an empty root, logged once.
  explicit Layout(std::string_view name);
  Layout(const Layout&) = delete;
  Layout(Layout&&);
  ~Layout();

  const std::string& name() const { return name_; }
  const std::shared_ptr<Node>& root() const { return root_; }
  const std::vector<std::string>& sheets() const { return sheets_; }  // the sheets it loaded

  Outlet outlet(std::string name) { return Outlet(*this, std::move(name)); }
  Node* find(const std::string& name) const;  // the outlet or nothing
  template <class T> T* find(const std::string& name) const { return dynamic_cast<T*>(find(name)); }
  template <class T> T& get(const std::string& name);
  // prefix + number + suffix for those that exist: outlets<Sprite>("star", 1, 5, "Spr")
  template <class T>
  std::vector<T*> outlets(const std::string& prefix, int from, int to, const std::string& suffix = "") const {
    std::vector<T*> all;
    for (int i = from; i <= to; ++i)
      if (auto* node = find<T>(prefix + std::to_string(i) + suffix)) all.push_back(node);
    return all;
  }
  const std::map<std::string, Node*>& all() const { return outlets_; }
  void bind(const std::string& name, Node& node) { outlets_[name] = &node; }  // a later one replaces the earlier

  void run(const std::string& timeline);  // an unknown name does nothing

  // Attributes the engine doesn't know (red="mail"): a higher floor gives them a meaning.
  using AttributeFn = std::function<void(Layout&, Node&, const std::string& value)>;
  static void onAttribute(const std::string& name, AttributeFn fn);
  // Missing outlets, wrong kinds, unknown elements and attributes: the tests want none.
  const std::vector<std::string>& problems() const { return problems_; }
  static void forgetFiles();  // parsed files, after an update

 private:
  friend class LayoutReader;
  Node& stub(const std::string& name, std::shared_ptr<Node> node);
  void problem(std::string text);
  std::string name_;
  std::shared_ptr<Node> root_;
  std::vector<std::string> sheets_;
  std::map<std::string, Node*> outlets_;
  std::map<std::string, Timeline> timelines_;
  std::map<std::string, int> running_;
  std::vector<std::shared_ptr<Node>> stubs_;
  std::vector<std::string> problems_;
};

template <class T> T& Layout::get(const std::string& name) {
  if (auto* node = find<T>(name)) return *node;
  return static_cast<T&>(stub(name, std::make_shared<T>()));
}
// Compiled once: nearly every screen has these.
extern template Node& Layout::get(const std::string&);
extern template Label& Layout::get(const std::string&);
extern template Sprite& Layout::get(const std::string&);
extern template Button& Layout::get(const std::string&);
extern template ListView& Layout::get(const std::string&);

template <class T> Outlet::operator T&() const { return layout_.get<T>(name_); }
