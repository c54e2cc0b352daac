// Pages side by side, of which one is seen. A swipe brings its neighbour, also when the finger comes down on a button.
//   Neighbours<HeroPage> pages{*this, "pagesNod", {.ended = [this](int at) { ... }}};
//   pages.show(heroes, 3);                    // calls page.show(record) or page.show(record, index)
//   button("nextMBn", [this] { pages.turn(1); });
// A page is a piece; only the one in view and those beside it exist. A second show() fills them anew in place.
#pragma once
#include "screen.h"

// A finger drawn sideways over a node or anything on it: 1 to the next, -1 to the one before.
//   onSwipe(pageNod, [this](int step) { ... });
struct SwipeRule {
  float reach = 160;  // how far, in design units
  bool held = false;  // once the finger has gone further than that, with each of its moves
  float above = 0;    // a finger that comes down lower in the node is not for it
};
void onSwipe(Node& node, std::function<void(int step)> fn, const SwipeRule& rule = {});

struct Turning {
  double seconds = 0.3;
  SwipeRule swipe;
  std::function<void(int at)> started, ended;  // with the page that comes into view
};

// The pages as nodes; they live as long as this one.
class PageRow : public Node {
 public:
  struct Source {
    int count = 0;
    std::function<std::shared_ptr<Piece>()> make;
    std::function<void(Piece&, int)> fill;
  };
  PageRow(Size size, Turning turning);
  void show(Source source, int at);
  void turn(int by);  // nothing at the ends and while another turn lasts
  int at() const { return at_; }
  int count() const { return source_.count; }
  Piece* page(int i) const;

 private:
  struct Page;
  void settle();
  float placeOf(int i) const { return float(i - first_) * width(); }
  Turning turning_;
  Source source_;
  int at_ = 0, first_ = 0;  // in view; at the row's own left end
  bool turns_ = false;
  Node& all_ = add<Node>();
  std::map<int, std::shared_ptr<Page>> pages_;
};

template <class T> class Neighbours {
 public:
  Neighbours(Piece& owner, const std::string& holder, Turning turning = {}) {
    Node& node = owner.outlet(holder);
    row_ = &node.add<PageRow>(node.size(), std::move(turning));
  }
  template <class Range> void show(const Range& records, int at) {
    using Record = std::decay_t<decltype(*std::begin(records))>;
    auto all = std::make_shared<std::vector<Record>>(std::begin(records), std::end(records));
    row_->show({int(all->size()), [] { return makePiece<T>(); },
                [all](Piece& piece, int i) {
                  auto& page = static_cast<T&>(piece);
                  if constexpr (requires { page.show((*all)[size_t(i)], i); }) page.show((*all)[size_t(i)], i);
                  else page.show((*all)[size_t(i)]);
                }},
               at);
  }
  void turn(int by) { row_->turn(by); }
  int at() const { return row_->at(); }
  bool isFirst() const { return at() == 0; }
  bool isLast() const { return at() + 1 >= row_->count(); }
  T* page() const { return static_cast<T*>(row_->page(at())); }  // the one in view; none without records

 private:
  PageRow* row_;
};
