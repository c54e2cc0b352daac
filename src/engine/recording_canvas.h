// A canvas that records what a frame is made of before it draws: so it needn't draw what was there in the last one.
#pragma once
#include "canvas.h"

// A draw, or the beginning or end of a mask.
struct Step {
  enum Kind { pictures, mask, endOfMask } kind;
  Brush brush;
  uint64_t texture = 0;  // its number: another one may come to lie at the same address
  Area clip;             // all that it may change
  bool inverted = false;
  size_t first = 0, count = 0;  // of the frame's stamps
  bool operator==(const Step&) const = default;
  bool continues(const Step& o) const {
    return kind == o.kind && brush == o.brush && texture == o.texture && clip == o.clip && inverted == o.inverted;
  }
};

struct Record {
  std::vector<Step> steps;
  std::vector<Stamp> stamps;
  std::vector<Area> areas;  // that the stamps cover
  bool operator==(const Record&) const = default;
  void clear() {
    steps.clear();
    stamps.clear();
    areas.clear();
  }
};

class RecordingCanvas : public Canvas {
 public:
  explicit RecordingCanvas(const Area& area) : area_(area) {}
  Area area() const override { return area_; }
  void start() override { now_.clear(); }
  void setClip(const Area& clip) override { clip_ = clip.intersection(area_); }

  void draw(const Brush& brush, std::span<const Stamp> stamps) override {
    if (!clip_.empty()) record({Step::pictures, brush, 0, clip_}, stamps);
  }
  void beginMask(const Area& box, bool inverted) override {
    record({Step::mask, {}, 0, box.intersection(area_), inverted}, {});
    masks_.push_back(now_.steps.back().clip);
  }
  void endMask(const Brush& brush, const Stamp& mask, bool inverted) override {
    record({Step::endOfMask, brush, 0, masks_.back(), inverted}, {&mask, 1});
    masks_.pop_back();
  }
  void finish() final {
    changed_ = drawChanges();
    std::swap(now_, before_);
    ++frame_;
  }
  const std::vector<Area>& changed() const final { return changed_; }

 protected:
  virtual std::vector<Area> drawChanges() = 0;  // draws what differs from the last frame, and says where
  Area clip_;
  Record before_, now_;  // the last frame's and this one's
  int frame_ = 0;        // there is none before the first

 private:
  void record(Step step, std::span<const Stamp> stamps) {
    step.texture = step.brush.texture ? step.brush.texture->number() : 0;
    step.first = now_.stamps.size();
    step.count = stamps.size();
    now_.steps.push_back(step);
    now_.stamps.insert(now_.stamps.end(), stamps.begin(), stamps.end());
    for (const Stamp& s : stamps) now_.areas.push_back(step.clip.intersection(s.area()));
  }
  Area area_;
  std::vector<Area> masks_, changed_;
};
