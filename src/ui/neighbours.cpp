/*
 * Tells sideways swipes from other finger movements and turns a row of pages with them. The pages
 * hang on one inner node, which slides while they keep their places on it. turn() moves that node,
 * and settle() then builds the missing neighbours and drops the pages out of reach. show()
 * renumbers the pages that exist instead of moving them, so new records appear without a jump.
 */
#include "neighbours.h"

#include "action.h"
#include "scale.h"

void onSwipe(Node& node, std::function<void(int)> fn, const SwipeRule& rule) {
  struct Finger {
    Point start;
    bool swipes = false;
  };
  // Shared, because the handlers below are separate copies that must see the same finger.
  auto finger = std::make_shared<Finger>();
  const auto way = [finger](Point p) { return UIPoint2HD(p - finger->start); };
  const auto began = [=, &node](Point p) {
    *finger = {p};
    return node.toLocal(p).y >= rule.above;
  };
  node.onTouch({.began = began,
                .moved =
                    [=, &node](Point p) {
                      const Point gone = way(p);
                      const float across = std::abs(gone.x);
                      // Tested on each move until it holds once: farther than a tap reaches, and
                      // more sideways than up or down. After that the direction is no longer
                      // compared.
                      if (!finger->swipes && across > kTapReach && across > std::abs(gone.y)) {
                        finger->swipes = true;
                        touches().claimOnly(node);
                      }
                      if (rule.held && finger->swipes && across > rule.reach) fn(gone.x < 0 ? 1 : -1);
                    },
                .ended =
                    [=](Point p) {
                      const Point gone = way(p);
                      // A finger that went from 300 to 120 in design units has gone -180; with a
                      // reach of 160 that gives 1, the next page.
                      if (!rule.held && finger->swipes && std::abs(gone.x) >= rule.reach) fn(gone.x < 0 ? 1 : -1);
                    },
                .cancelled = [](Point) {},
                .follows = [began](Point p, Node&) { return began(p); },
                .swallow = false});
}

struct PageRow::Page : Node {
  using Node::Node;
  std::shared_ptr<Piece> piece;
};

PageRow::PageRow(Size size, Turning turning) : Node(size), turning_(std::move(turning)) {
  setPlacedByCorner(true);
  all_.setAnchor(anchor::bottomLeft);
  onSwipe(
      *this, [this](int step) { turn(step); }, turning_.swipe);
}

// Fills the pages with new records. They stay where they are.
void PageRow::show(Source source, int at) {
  source_ = std::move(source);
  at = std::clamp(at, 0, std::max(source_.count - 1, 0));
  // Page numbers and first_ shift by the same amount, so placeOf() gives the same x as before.
  // Going from record 3 to 5 with first_ at 0, page 3 becomes page 5, first_ becomes 2, and both
  // ways the place is 3 widths.
  const int by = at - std::exchange(at_, at);
  first_ += by;
  for (auto& [i, page] : std::exchange(pages_, {}))
    if (i + by >= 0 && i + by < source_.count) pages_[i + by] = page;
    else page->removeFromParent();
  for (auto& [i, page] : pages_) source_.fill(*page->piece, i);
  // During a turn this is left to the turn's end; settling now would hide the page that is sliding
  // out.
  if (!turns_) settle();
}

// at_ changes at once, so at() names the new page while the row still slides. ended is called
// after settle(), when the neighbours are ready.
void PageRow::turn(int by) {
  const int next = at_ + by;
  if (turns_ || next < 0 || next >= source_.count) return;
  turns_ = true;
  at_ = next;
  // settle() hides the neighbours, so they must be made visible before the slide.
  for (auto& [i, page] : pages_) page->setVisible(true);
  all_.run(act::sequence(act::moveTo(turning_.seconds, {-placeOf(at_), 0}), act::call([this] {
                           turns_ = false;
                           settle();
                           if (turning_.ended) turning_.ended(at_);
                         })));
  if (turning_.started) turning_.started(at_);
}

Piece* PageRow::page(int i) const {
  const auto at = pages_.find(i);
  return at == pages_.end() ? nullptr : at->second->piece.get();
}

// Shows the page in view, makes its neighbours ready and removes the others.
void PageRow::settle() {
  for (int i : {at_, at_ + 1, at_ - 1}) {
    if (i < 0 || i >= source_.count || pages_.contains(i)) continue;
    auto page = std::make_shared<Page>(size());
    page->piece = source_.make();
    page->setAnchor(anchor::bottomLeft);
    page->setPosition(placeOf(i), 0);
    auto& node = page->piece->node();
    node.setAnchor(anchor::bottomLeft);
    page->addChild(node.shared());
    all_.addChild(page);
    source_.fill(*page->piece, i);
    pages_[i] = page;
  }
  std::erase_if(pages_, [this](auto& each) {
    const bool far = std::abs(each.first - at_) > 1;
    each.second->setVisible(each.first == at_);
    if (far) each.second->removeFromParent();
    return far;
  });
}
