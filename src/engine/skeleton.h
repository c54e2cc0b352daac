// Skeletal animation: named slots that hold frames, moved by keys, with events.
#pragma once
#include "sprite.h"

// What an export file holds; shared by all objects made from it. JSON:
//   {"name": "CardBody", "size": [200, 260], "bones": [{"name": "cardSprBone", "frames": ["a.png"], "z": 0}],
//    "animations": {"beiji": {"length": 0.4, "loop": false,
//        "keys": {"cardSprBone": [{"t": 0, "x": 0, "y": 0, "sx": 1, "sy": 1, "r": 0, "o": 255, "f": 0}]},
//        "events": [{"t": 0.4, "name": "over"}]}}}
// A slot without keys in an animation stays at rest ("rest" in its bone, same fields as a key). A key keeps what the
// one before it had and it doesn't name; keys for "all" move every slot together.
struct SkeletonData;

class Skeletons {
 public:
  void load(const std::string& path);  // with the sheet of the same path plus "0"
  void remove(const std::string& path);
  std::shared_ptr<const SkeletonData> find(const std::string& name) const;

 private:
  struct Export {
    int uses = 0;
    std::shared_ptr<const SkeletonData> data;
  };
  std::map<std::string, Export> exports_;
};
Skeletons& skeletons();  // the director's

class Skeleton : public Node {
 public:
  explicit Skeleton(const std::string& name);  // a missing export gives an empty one
  // Frame events come to the ONE handler, replaced by each play. The end always gives "over", once a pass; an unknown
  // animation or a missing export gives it after 0.5 s.
  void play(const std::string& animation, std::function<void(const std::string& event)> onEvent = {});
  void stop();
  void gotoFirstFrame();
  const std::string& current() const { return animation_; }

  void setBoneFrame(const std::string& bone, std::string_view frame);  // put in as display 0, and shown
  void showDisplay(const std::string& bone, int index);                // -1: nothing
  void setBoneScale(const std::string& bone, float scale);             // on top of the keys
  void setBoneOpacity(const std::string& bone, int opacity);
  Sprite* bone(const std::string& bone) const;

 private:
  struct Slot;
  void pose(double time);
  void step(double dt);
  std::shared_ptr<const SkeletonData> data_;
  std::map<std::string, std::shared_ptr<Slot>> slots_;
  std::string animation_;
  double time_ = 0, length_ = 0;
  int action_ = 0;
  std::function<void(const std::string&)> onEvent_;
};
