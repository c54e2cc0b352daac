#include "layout.h"

#include "action.h"
#include "director.h"
#include "layout_reader.h"

Layout::Layout(std::string_view name) : name_(name) { LayoutReader(*this).read(); }

Layout::Layout(Layout&&) = default;
Layout::~Layout() = default;

template Node& Layout::get(const std::string&);
template Label& Layout::get(const std::string&);
template Sprite& Layout::get(const std::string&);
template Button& Layout::get(const std::string&);
template ListView& Layout::get(const std::string&);

Node* Layout::find(const std::string& name) const {
  auto at = outlets_.find(name);
  return at == outlets_.end() ? nullptr : at->second;
}

void Layout::problem(std::string text) {
  text = fmt::format("layout {}: {}", name_, text);
  warnOnce("{}", text);
  problems_.push_back(std::move(text));
}

Node& Layout::stub(const std::string& name, std::shared_ptr<Node> node) {
  problem(find(name) ? "outlet " + name + " is of another kind" : "no outlet " + name);
  node->setVisible(false);
  node->name = name;
  root_->addChild(node);
  stubs_.push_back(node);
  if (!find(name)) outlets_[name] = node.get();
  return *node;
}

namespace {

class TimelineStep : public ActionStep {
 public:
  explicit TimelineStep(const Timeline& timeline) : timeline_(timeline) {}
  void start(Node&) override { time_ = 0; }
  double update(Node&, double dt) override {
    time_ += dt;
    bool over = time_ >= timeline_.length;
    if (over && timeline_.loop && timeline_.length > 0) {
      time_ = std::fmod(time_, timeline_.length);
      over = false;
    }
    for (auto& [node, keys] : timeline_.tracks)
      if (auto n = node.lock()) pose(*n, keys);
    return over ? time_ - timeline_.length : -1;
  }

 private:
  using Key = Timeline::Key;
  // The channel's value between the keys that give one.
  template <class T, class Mix>
  static std::optional<T> at(const std::vector<Key>& keys, double t, std::optional<T> Key::*channel, Mix mix) {
    const Key *before = nullptr, *after = nullptr;
    for (auto& key : keys) {
      if (!(key.*channel)) continue;
      if (key.time <= t) before = &key;
      else if (!after) after = &key;
    }
    if (!before) return after ? after->*channel : std::nullopt;
    if (!after) return before->*channel;
    return mix(*(before->*channel), *(after->*channel), float((t - before->time) / (after->time - before->time)));
  }
  void pose(Node& node, const std::vector<Key>& keys) const {
    auto points = [](Point a, Point b, float k) { return a + (b - a) * k; };
    auto floats = [](float a, float b, float k) { return a + (b - a) * k; };
    auto ints = [](int a, int b, float k) { return int(std::lround(float(a) + float(b - a) * k)); };
    auto first = [](bool a, bool, float) { return a; };
    if (auto p = at(keys, time_, &Key::position, points)) node.setPosition(*p);
    if (auto s = at(keys, time_, &Key::scale, points)) node.setScale(s->x, s->y);
    if (auto r = at(keys, time_, &Key::rotation, floats)) node.setRotation(*r);
    if (auto o = at(keys, time_, &Key::opacity, ints)) node.setOpacity(*o);
    if (auto v = at(keys, time_, &Key::visible, first)) node.setVisible(*v);
    const Key* shown = nullptr;
    for (auto& key : keys)
      if (!key.frame.empty() && key.time <= time_) shown = &key;
    auto* sprite = shown ? dynamic_cast<Sprite*>(&node) : nullptr;
    if (sprite && sprite->frameName() != shown->frame) sprite->setFrame(shown->frame);
  }

  Timeline timeline_;
  double time_ = 0;
};

}  // namespace

void Layout::run(const std::string& timeline) {
  auto at = timelines_.find(timeline);
  if (at == timelines_.end()) return;
  int& running = running_[timeline];
  if (running) root_->stopAction(running);
  running = root_->run(Action(std::make_unique<TimelineStep>(at->second)));
}

float stretchSprite(Node& node) {
  float s = display().UIScaleToFullScreen(), h = node.height() * node.scaleY();
  if (s <= 1 || h <= 0) return 0;
  float grown = h + 960 * (s - 1);
  if (dynamic_cast<NineSlice*>(&node)) node.setSize({node.width(), grown / node.scaleY()});
  else node.setScale(node.scaleX() * grown / h, node.scaleY() * grown / h);
  node.moveBy(0, -(grown - h) / 2);
  return (grown - h) / 2;
}

float stretchList(Node& node) {
  float growth = 960 * (display().UIScaleToFullScreen() - 1);
  if (growth <= 0) return 0;
  const auto top = [&node] { return node.transform().apply({0, node.height()}).y; };
  const float before = top();
  node.setSize({node.width(), node.height() + growth});
  const float shift = top() - before;  // wherever its anchor is, it grows downwards
  node.moveBy(0, -shift);
  return shift;
}
