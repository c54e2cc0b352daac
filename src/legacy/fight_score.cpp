/*
 * Runs the talk around a fight, the combo counter on the screen and the final score. PlotHandler
 * sorts its lines into two talks, and each call of show() takes one of them a step further until
 * the box closes. ComboText adds up hits, while a frame tick measures the pause since the last one
 * and fades the number out. The two score functions keep no state: they turn counts into points by
 * bounds, and the sum into a letter.
 */
#include "fight_score.h"

#include "action.h"
#include "director.h"
#include "label.h"
#include "log.h"
#include "tick_handler.h"

namespace legacy {

void PlotHandler::init(const Json& rows, const std::string& playerName) {
  print("初始化剧情对话");
  talks_ = {};
  const auto add = [&](const Json& row) {
    const int when = row["time_id"].whole();
    // The value serves as the index into talks_, so rows with another one are dropped.
    if (when != 0 && when != 1) return;
    const auto name = row["speak_name"].text();
    talks_[size_t(when)].lines.push_back(
        {row["position"].whole(), row["res_id"].text(), name == "[%role%]" ? playerName : name, row["content"].text()});
  };
  for (auto& row : rows.items()) add(row);
  for (auto& [id, row] : rows.fields()) add(row);
  for (auto& talk : talks_) talk.flag = !talk.lines.empty();
}

void PlotHandler::show(size_t mode, std::function<void()> done) {
  Talk& talk = talks_[mode];
  // Does nothing for a talk without lines, or while the open box isn't ready to go on; in both
  // cases done isn't called or kept.
  if (talk.lines.empty() || (box_ && !box_->isCanGoNext())) return;
  mode_ = mode;
  if (talk.next < talk.lines.size()) {
    // The callback of the first call is kept; those of later calls are ignored until it has been
    // used.
    if (!talk.done) talk.done = std::move(done);
    if (!box_) box_ = open_();
    // Moves on only if the box took the line, otherwise the next call offers the same one again.
    if (box_->setData(talk.lines[talk.next])) ++talk.next;
  } else if (box_ && box_->getDuihuaFlag()) {
    box_->setData(talk.lines.back());
  } else if (box_) {
    closePlotPanel();
    // Taken out before it is called, so it runs once, and it may call show() again, as the box is
    // already closed.
    if (const auto over = std::exchange(talk.done, nullptr)) over();
  }
}

void PlotHandler::closePlotPanel() {
  if (!box_) return;
  box_.reset();
  for (auto& talk : talks_) talk.flag = false;
}

void ComboText::remove() {
  count_ = 0;
  frame_.stop();
  if (display_) display_->removeFromParent();
  display_.reset();
}

void ComboText::add(int hits) {
  count_ += hits;
  idle_ = 0;
  if (count_ <= 0) return;
  frame_ = tickHandler().addFunc([this](double dt) { tick(dt); });
  if (count_ < 2) return;
  if (!display_) create();
  // The first hit isn't counted in what is shown: two hits show 1, ten show 9, and best_ follows
  // the same count.
  setCount(count_ - 1);
  best_ = std::max(best_, count_ - 1);
}

void ComboText::create() {
  const Size screen = display().PreferredUISize;
  display_ = layer_.add<Node>().shared();
  display_->setPosition(screen.width - 220, screen.height - 200);
  display_->setCascade(true);
  ground_ = &display_->add<Sprite>("combo_number_bg.png");
  ground_->setPosition(50, 14);
  const TextStyle gold{
      .font = "bold", .size = 56, .color = {255, 211, 94}, .outline = Color{90, 20, 4}, .outlineWidth = 3};
  TextStyle white = gold;
  white.color = {255, 255, 255};
  number_ = &display_->add<Label>("", gold);
  white_ = &display_->add<Label>("", white);
  for (auto* label : {number_, white_}) label->setAnchor(anchor::right);
}

void ComboText::setCount(int count) {
  for (auto* label : {number_, white_}) label->setText(count);
  display_->setVisible(true);
  white_->setVisible(true);
  // A fade from onOver() may still be running. Stopping it also drops the call at its end, which
  // would hide the display in the middle of a new combo.
  for (Node* part : std::initializer_list<Node*>{ground_, number_}) {
    part->stopAllActions();
    part->setOpacity(255);
  }
}

std::string ComboText::shown() const {
  // A number that has faded out completely counts as not shown, even if its node is still visible.
  return display_ && display_->visible() && number_->opacity() ? number_->text() : "";
}

void ComboText::tick(double dt) {
  idle_ += dt;
  // The white copy lies over the gold number for a moment after each hit, which makes it flash.
  if (idle_ > 0.05 && white_ && display_) white_->setVisible(false);
  if (idle_ > 2) onOver();
}

void ComboText::onOver() {
  count_ = 0;
  if (display_) {
    ground_->run(act::sequence(act::fadeOut(1), act::call([this] { display_->setVisible(false); })));
    number_->run(act::fadeOut(1));
  }
  frame_.stop();  // last: it is this that runs
}

namespace {

// The most for the first bound, less for the second, the least for the rest.
int few(double value, double good, double fair) { return value <= good ? 10000 : value <= fair ? 6000 : 3000; }
// Negating all three turns the comparison round, so that more is better: with bounds 251 and 151,
// a combo of 251 gives 10000, 200 gives 6000 and 150 gives 3000.
int many(double value, double good, double fair) { return few(-value, -good, -fair); }

}  // namespace

FightScore calculate(const FightCounts& fight, const Json& awards) {
  FightScore score{.hurt = few(fight.hurts, 30, 50),
                   .time = few(fight.seconds, 120, 180),
                   .combo = many(fight.combo, 251, 151),
                   .kill = many(fight.kills, 30, 20)};
  // The rows have to come in the order A, B, C: the sum is held between the least of C and the
  // most of A. For example, 40 hurts, 100 seconds, a combo of 251 and 10 kills make 6000 + 10000 +
  // 10000 + 3000 = 29000 before that.
  const Json &a = awards[0], &b = awards[1], &c = awards[2];
  score.total = score.hurt + score.time + score.combo + score.kill;
  if (score.total > a["max_score"].num()) score.total = a["max_score"].whole();
  else if (score.total < c["min_score"].num()) score.total = c["min_score"].whole();
  score.level = score.total >= a["min_score"].num() ? 'A' : score.total >= b["min_score"].num() ? 'B' : 'C';
  return score;
}

FightScore calculateSea(const FightCounts& fight) {
  FightScore score{.hurt = few(fight.hurts, 30, 50), .time = few(fight.seconds, 120, 180)};
  // Exactly two thirds still gives 6000, and exactly one third does too.
  score.hp = fight.hpShare > 2. / 3 ? 10000 : fight.hpShare >= 1. / 3 ? 6000 : 3000;
  score.total = score.hurt + score.time + score.hp;
  // One full mark and two middle ones make 22000, just enough for A; two middle ones and a low one
  // make 15000, just enough for B.
  score.level = score.total >= 22000 ? 'A' : score.total >= 15000 ? 'B' : 'C';
  return score;
}

}  // namespace legacy
