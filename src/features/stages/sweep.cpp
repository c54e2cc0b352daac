#include "sweep.h"

#include "draws/arrival.h"
#include "icons.h"
#include "rewards.h"

namespace {
constexpr double kStep = 0.2;
constexpr float kScrollSpeed = 300;  // a second
constexpr size_t kInOneLine = 4;
}  // namespace

void SweepScreen::Cell::show(const SweepRound& round) {
  titleTTF.setText(round.title);
  expBTF.setText(round.earned);
  jinbiBTF.setText(round.gold);
  attrTTF.setText(round.blessing);
  blessed = !round.blessing.empty();
  showMoneyIcon(expSpr, round.currency);
  things = showRewards(itemsNod, round.items, {.step = 126, .scale = 0.84f, .names = true});
}

void SweepScreen::Cell::reveal(int count) {
  mainNod.setVisible(count >= 0);
  for (int i = 0; i < int(things.size()); ++i) things[size_t(i)]->setVisible(i < count);
  attrNod.setVisible(blessed && count >= int(things.size()));
}

SweepScreen::SweepScreen(Layout& layout) : BasePanel(layout) {
  button("closeMBn", [this] { close(); });
  button("sdwcMBn", [this] { close(); });
  notclickSpr.onTouch({.began = [](Point) { return true; }});
  list_.each<SmallCell>() = [this](SmallCell& cell, int i) { fill(cell, i); };
  list_.each<BigCell>() = [this](BigCell& cell, int i) { fill(cell, i); };
}

void SweepScreen::show(std::vector<SweepRound> rounds) {
  step_.stop();
  rounds_ = std::move(rounds);
  round_ = 0;
  thing_ = -1;
  std::vector<std::variant<SweepRound, SweepRound>> rows;
  for (auto& round : rounds_) {
    if (round.items.size() > kInOneLine) rows.emplace_back(std::in_place_index<1>, round);
    else rows.emplace_back(std::in_place_index<0>, round);
  }
  list_.show(rows);
  notclickSpr.setVisible(true);
  finishNod.setVisible(false);
  beginRound();
}

void SweepScreen::fill(Cell& cell, int round) const {
  cell.reveal(round < round_ ? int(cell.things.size()) : round == round_ ? thing_ : -1);
}

void SweepScreen::draw(int round) {
  if (auto* small = list_.cell<SmallCell>(round)) fill(*small, round);
  if (auto* big = list_.cell<BigCell>(round)) fill(*big, round);
}

void SweepScreen::beginRound() {
  if (round_ >= int(rounds_.size())) {
    notclickSpr.setVisible(false);
    finishNod.setVisible(true);
    return revealed();
  }
  step_ = after(scrollTo(round_), [this] {
    thing_ = 0;
    draw(round_);
    next();
  });
}

// Scrolls until the whole round is in view. Returns how many seconds that takes.
double SweepScreen::scrollTo(int round) {
  static const float small = Layout(SmallCell::layout).root()->height(), big = Layout(BigCell::layout).root()->height();
  auto& view = list_.view();
  float below = -view.height();
  for (int i = 0; i <= round; ++i) below += rounds_[size_t(i)].items.size() > kInOneLine ? big : small;
  const float way = below - view.offset();
  if (way <= 0) return 0;
  view.scrollTo(below, way / kScrollSpeed);
  return way / kScrollSpeed;
}

void SweepScreen::next() {
  step_ = after(kStep, [this] {
    const auto& items = rounds_[size_t(round_)].items;
    if (thing_ >= int(items.size())) {
      ++round_;
      thing_ = -1;
      return beginRound();
    }
    const auto& item = items[size_t(thing_)];
    if (isHero(item.id)) showArrival(item, whileAlive([this] { uncover(); }));
    else uncover();
  });
}

void SweepScreen::uncover() {
  if (round_ >= int(rounds_.size())) return;  // another answer has come since
  ++thing_;
  draw(round_);
  if (thing_ < int(rounds_[size_t(round_)].items.size())) return next();
  ++round_;
  thing_ = -1;
  beginRound();
}
