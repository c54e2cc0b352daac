#include "skeleton.h"

#include <simdjson.h>

#include "action.h"
#include "director.h"
#include "files.h"

struct SkeletonData {
  struct Key {
    double t = 0;
    float x = 0, y = 0, sx = 1, sy = 1, r = 0, o = 255;
    int frame = 0;
  };
  struct Bone {
    std::string name;
    std::vector<std::string> frames;
    int z = 0;
    Key rest;
  };
  struct Animation {
    double length = 0;
    bool loop = false;
    std::map<std::string, std::vector<Key>> keys;
    std::vector<std::pair<double, std::string>> events;  // in order of time
  };
  std::string name;
  Size size;
  std::vector<Bone> bones;
  std::map<std::string, Animation> animations;
};

namespace {

using simdjson::dom::element;

double number(const element& e, const char* field, double otherwise) {
  double value;
  return e[field].get(value) ? otherwise : value;
}

SkeletonData::Key readKey(const element& e, SkeletonData::Key k) {
  k.t = number(e, "t", 0);
  k.x = float(number(e, "x", k.x));
  k.y = float(number(e, "y", k.y));
  k.sx = float(number(e, "sx", number(e, "s", k.sx)));
  k.sy = float(number(e, "sy", number(e, "s", k.sy)));
  k.r = float(number(e, "r", k.r));
  k.o = float(number(e, "o", k.o));
  k.frame = int(number(e, "f", k.frame));
  return k;
}

SkeletonData::Key between(const std::vector<SkeletonData::Key>& keys, double t) {
  if (t <= keys.front().t) return keys.front();
  for (size_t i = 1; i < keys.size(); ++i) {
    const auto &a = keys[i - 1], &b = keys[i];
    if (t >= b.t) continue;
    float k = float((t - a.t) / (b.t - a.t));
    auto mix = [k](float from, float to) { return from + (to - from) * k; };
    return {t, mix(a.x, b.x), mix(a.y, b.y), mix(a.sx, b.sx), mix(a.sy, b.sy), mix(a.r, b.r), mix(a.o, b.o), a.frame};
  }
  return keys.back();
}

// Keys for "all" move every part together, about the middle.
void moveTogether(const SkeletonData& data, SkeletonData::Animation& animation) {
  const auto all = animation.keys.extract("all");
  if (!all) return;
  for (const auto& bone : data.bones) {
    auto& keys = animation.keys[bone.name];
    const auto own = keys.empty() ? std::vector{bone.rest} : keys;
    std::set<double> times;
    for (const auto& key : own) times.insert(key.t);
    for (const auto& key : all.mapped()) times.insert(key.t);
    keys.clear();
    for (double t : times) {
      auto key = between(own, t);
      const auto body = between(all.mapped(), t);
      const float turn = body.r * float(M_PI) / 180, x = key.x * body.sx, y = key.y * body.sy;
      key.t = t;
      key.x = body.x + x * std::cos(turn) + y * std::sin(turn);
      key.y = body.y - x * std::sin(turn) + y * std::cos(turn);
      key.sx *= body.sx;
      key.sy *= body.sy;
      key.r += body.r;
      key.o *= body.o / 255;
      keys.push_back(key);
    }
  }
}

std::shared_ptr<SkeletonData> parse(const std::string& json) {
  simdjson::dom::parser parser;
  element root = parser.parse(json);
  auto data = std::make_shared<SkeletonData>();
  data->name = std::string(std::string_view(root["name"]));
  simdjson::dom::array size;
  if (!root["size"].get(size) && size.size() == 2) data->size = {float(double(size.at(0))), float(double(size.at(1)))};
  for (element b : root["bones"].get_array()) {
    SkeletonData::Bone bone;
    bone.name = std::string(std::string_view(b["name"]));
    simdjson::dom::array frames;
    if (!b["frames"].get(frames))
      for (std::string_view f : frames) bone.frames.emplace_back(f);
    bone.z = int(number(b, "z", int(data->bones.size())));
    element rest;
    if (!b["rest"].get(rest)) bone.rest = readKey(rest, {});
    data->bones.push_back(std::move(bone));
  }
  for (auto [name, a] : root["animations"].get_object()) {
    auto& animation = data->animations[std::string(name)];
    animation.length = number(a, "length", 0);
    bool loop;
    animation.loop = !a["loop"].get(loop) && loop;
    simdjson::dom::object keys;
    if (!a["keys"].get(keys))
      for (auto [bone, list] : keys) {
        auto at = std::find_if(data->bones.begin(), data->bones.end(), [&](auto& b) { return b.name == bone; });
        SkeletonData::Key last = at == data->bones.end() ? SkeletonData::Key{} : at->rest;
        for (element k : list.get_array()) animation.keys[std::string(bone)].push_back(last = readKey(k, last));
      }
    moveTogether(*data, animation);
    simdjson::dom::array events;
    if (!a["events"].get(events))
      for (element e : events)
        animation.events.emplace_back(number(e, "t", 0), std::string(std::string_view(e["name"])));
    std::stable_sort(animation.events.begin(), animation.events.end(),
                     [](auto& a, auto& b) { return a.first < b.first; });
  }
  return data;
}

// "armature/CardAction/body.json" -> its sheet "armature/CardAction/body0.plist"
std::string sheetOf(const std::string& path) { return path.substr(0, path.rfind('.')) + "0.plist"; }

const SkeletonData::Animation* animationOf(const SkeletonData* data, const std::string& animation) {
  if (!data) return nullptr;
  const auto at = data->animations.find(animation);
  return at == data->animations.end() ? nullptr : &at->second;
}

constexpr double kNothingToPlay = 0.5;  // how long an animation lasts that doesn't exist

}  // namespace

Skeletons& skeletons() { return director().skeletons; }

void Skeletons::load(const std::string& path) {
  auto& entry = exports_[path];
  if (entry.uses++) return;
  if (files().exists(sheetOf(path))) frames().load(sheetOf(path));
  auto json = files().read(path);
  if (!json) return warnOnce("skeletal animation {} is missing", path);
  try {
    entry.data = parse(*json);
  } catch (const std::exception& e) {
    warnOnce("skeletal animation {} is broken: {}", path, e.what());
  }
}

void Skeletons::remove(const std::string& path) {
  auto at = exports_.find(path);
  if (at == exports_.end() || --at->second.uses > 0) return;
  frames().remove(sheetOf(path));
  exports_.erase(at);
}

std::shared_ptr<const SkeletonData> Skeletons::find(const std::string& name) const {
  for (auto& [path, entry] : exports_)
    if (entry.data && entry.data->name == name) return entry.data;
  return nullptr;
}

struct Skeleton::Slot {
  std::shared_ptr<Sprite> sprite = std::make_shared<Sprite>();
  std::vector<std::string> frames;
  int shown = -2;    // -2: follows the keys
  int display = -1;  // what the sprite shows now
  float scale = 1, opacity = 1;
};

Skeleton::Skeleton(const std::string& name) : data_(skeletons().find(name)) {
  if (!data_) {
    warnOnce("skeletal animation \"{}\" isn't loaded", name);
    return;
  }
  setSize(data_->size);
  for (auto& bone : data_->bones) {
    auto slot = std::make_shared<Slot>();
    slot->frames = bone.frames;
    slot->sprite->name = bone.name;
    addChild(slot->sprite, bone.z);
    slots_[bone.name] = slot;
  }
  pose(0);
}

void Skeleton::pose(double time) {
  if (!data_) return;
  const auto* animation = animationOf(data_.get(), animation_);
  for (auto& bone : data_->bones) {
    auto& slot = *slots_[bone.name];
    auto key = bone.rest;
    if (animation)
      if (auto keys = animation->keys.find(bone.name); keys != animation->keys.end()) key = between(keys->second, time);
    slot.sprite->setPosition(width() / 2 + key.x, height() / 2 + key.y);
    slot.sprite->setScale(key.sx * slot.scale, key.sy * slot.scale);
    slot.sprite->setRotation(key.r);
    slot.sprite->setOpacity(int(key.o * slot.opacity));
    int display = slot.shown == -2 ? key.frame : slot.shown;
    bool exists = display >= 0 && display < int(slot.frames.size());
    if (exists && display != slot.display) slot.sprite->setFrame(slot.frames[display]);
    slot.display = display;
    slot.sprite->setVisible(exists);
  }
}

namespace {
// Hands each frame's time to the skeleton, so that it follows pause, time scale and removal like every action.
class Playing : public ActionStep {
 public:
  explicit Playing(std::function<void(double)> step) : step_(std::move(step)) {}
  double update(Node&, double dt) override {
    auto step = step_;
    step(dt);
    return -1;
  }

 private:
  std::function<void(double)> step_;
};
}  // namespace

void Skeleton::play(const std::string& animation, std::function<void(const std::string&)> onEvent) {
  stop();
  animation_ = animation;
  onEvent_ = std::move(onEvent);
  time_ = 0;
  const auto* known = animationOf(data_.get(), animation);
  if (!known && data_) warnOnce("skeletal animation \"{}\" has no \"{}\"", data_->name, animation);
  length_ = known && known->length > 0 ? known->length : kNothingToPlay;
  pose(0);
  action_ = run(Action(std::make_unique<Playing>([this](double dt) { step(dt); })));
}

void Skeleton::step(double dt) {
  auto hold = shared();
  const auto* animation = animationOf(data_.get(), animation_);
  int playing = action_;
  double from = time_;
  time_ += dt;
  bool ended = time_ >= length_, saysOver = false;
  pose(std::min(time_, length_));
  auto send = [&](const std::string& name) {  // a handler may play another animation: then the rest is void
    if (auto handler = onEvent_) handler(name);
    return action_ == playing;
  };
  if (animation)
    for (auto& [t, name] : animation->events) {
      saysOver = saysOver || name == "over";
      if (t >= time_ && !ended) break;
      if (t >= from && !send(name)) return;
    }
  if (!ended) return;
  bool loop = animation && animation->loop;
  if (loop) time_ = std::fmod(time_, length_);
  else {
    stop();
    playing = action_;
  }
  if (!saysOver) send("over");
}

void Skeleton::stop() {
  if (action_) stopAction(std::exchange(action_, 0));
}

// Shows the skeleton as it was made. The first frame of an animation may look different: it may already glow.
void Skeleton::gotoFirstFrame() {
  animation_.clear();
  time_ = 0;
  pose(0);
}

Sprite* Skeleton::bone(const std::string& bone) const {
  auto at = slots_.find(bone);
  return at == slots_.end() ? nullptr : at->second->sprite.get();
}

void Skeleton::setBoneFrame(const std::string& bone, std::string_view frame) {
  auto at = slots_.find(bone);
  if (at == slots_.end()) return;
  auto& slot = *at->second;
  if (slot.frames.empty()) slot.frames.emplace_back();
  slot.frames[0] = frame;
  slot.display = -1;
  showDisplay(bone, 0);
}

void Skeleton::showDisplay(const std::string& bone, int index) {
  auto at = slots_.find(bone);
  if (at == slots_.end()) return;
  at->second->shown = index;
  pose(std::min(time_, length_));
}

void Skeleton::setBoneScale(const std::string& bone, float scale) {
  if (auto at = slots_.find(bone); at != slots_.end()) {
    at->second->scale = scale;
    pose(std::min(time_, length_));
  }
}

void Skeleton::setBoneOpacity(const std::string& bone, int opacity) {
  if (auto at = slots_.find(bone); at != slots_.end()) {
    at->second->opacity = float(opacity) / 255;
    pose(std::min(time_, length_));
  }
}
