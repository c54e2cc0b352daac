#include "edit_box.h"

#include <charconv>

#include "font.h"
#include "reach.h"

namespace {
constexpr float kPadding = 12;  // between the frame and the text
constexpr float kCaretWidth = 2;
constexpr double kBlink = 0.5;
constexpr Color kPlaceholder = Color::hex(0x9a8a6a), kSelected = Color::hex(0x2f6fb0);

std::u32string charactersOf(std::string_view utf8) {
  std::u32string characters;
  while (!utf8.empty()) characters += font::next(utf8);
  return characters;
}

std::string utf8Of(std::u32string_view characters) {
  std::string utf8;
  for (const char32_t c : characters) font::append(utf8, c);
  return utf8;
}

class ClippingNode : public Node {
 public:
  bool clips() const override { return true; }
};
}  // namespace

EditBox::EditBox(std::string_view frame, Size size)
    : Node(size),
      plate_(std::make_shared<NineSlice>(frame, size)),
      inside_(std::make_shared<ClippingNode>()),
      label_(std::make_shared<Label>()),
      mark_(std::make_shared<ColorLayer>()),
      caret_(std::make_shared<ColorLayer>()) {
  addChild(plate_, -1);
  addChild(inside_);
  label_->setAnchor(anchor::left);
  inside_->addChild(mark_);
  inside_->addChild(label_);
  inside_->addChild(caret_);
  onTouch({.began =
               [this](Point p) {
                 enterComposed();
                 touched_ = placeAt(p);
                 return true;
               },
           .moved =
               [this](Point p) {
                 if (editing()) select(touched_, placeAt(p));
               },
           .ended =
               [this](Point p) {
                 if (!editing() && !covers(*this, p)) return;
                 const int place = placeAt(p);
                 focus();
                 select(touched_, place);
               },
           .cancelled = [](Point) {}});
  setSize(size);
}

std::string EditBox::text() const {
  constexpr std::u32string_view blanks = U" \u00a0\u2006\u3000";
  const size_t first = text_.find_first_not_of(blanks);
  return first == text_.npos ? "" : utf8Of(text_.substr(first, text_.find_last_not_of(blanks) + 1 - first));
}

void EditBox::setText(std::string_view text) {
  text_ = charactersOf(text);
  select(kWholeLine, kWholeLine);
}

void EditBox::setPlaceholder(std::string_view text) {
  placeholder_ = text;
  show();
}

void EditBox::setStyle(const TextStyle& style) {
  style_ = style;
  show();
}

void EditBox::setMasked(bool on) {
  masked_ = on;
  show();
}

void EditBox::setMaxLength(int characters) { maxLength_ = characters; }

void EditBox::setRange(int low, int high) {
  range_ = {low, std::max(low, high)};
  maxLength_ = int(std::to_string(range_->second).size());
  if (!editing()) fitRange();
}

std::optional<int> EditBox::number() const {
  const std::string digits = utf8Of(text_);
  int64_t typed = 0;
  if (std::from_chars(digits.data(), digits.data() + digits.size(), typed).ec != std::errc()) return {};
  return int(range_ ? std::clamp<int64_t>(typed, range_->first, range_->second) : typed);
}

void EditBox::fitRange() {
  if (range_ && !text_.empty()) setText(std::to_string(number().value_or(range_->second)));
}

void EditBox::setSize(Size size) {
  Node::setSize(size);
  plate_->setSize(size);
  plate_->setPosition(size.width / 2, size.height / 2);
  inside_->setSize({std::max(0.f, size.width - 2 * kPadding), size.height});
  inside_->setPosition(size.width / 2, size.height / 2);
  show();
}

void EditBox::focus() {
  if (editing() || !running()) return;
  if (focused_) focused_->blur();
  focused_ = this;
  elsewhere_ = touches().starting.connect([this](Point p) {
    if (covers(*this, p)) return;
    if (!isComposing()) return blur();
    // No button may act on what the player hasn't chosen yet: this tap enters it as it is seen, and does nothing else.
    enterComposed();
    touches().cancelled();
  });
  blink_ = owner().every(kBlink, [this] { caret_->setVisible(!caret_->visible()); });
  select(kWholeLine, kWholeLine);
}

void EditBox::blur() {
  if (!editing()) return;
  enterComposed();
  stopEditing();
  fitRange();
  show();
  if (onDone) guarded("end of editing", onDone);
}

void EditBox::next() {
  auto form = parent()->children();
  std::ranges::rotate(form, std::ranges::find(form, this, &std::shared_ptr<Node>::get) + 1);
  for (auto& node : form)
    if (auto* box = dynamic_cast<EditBox*>(node.get()); box && box->shown()) return box->focus();
}

void EditBox::stopEditing() {
  focused_ = nullptr;
  composing_.clear();
  ++compositions_;
  blink_.stop();
  elsewhere_.stop();
}

void EditBox::left() {
  if (editing()) stopEditing();
}

void EditBox::input(std::string_view utf8) {
  composing_.clear();
  const int start = std::min(from_, to_);
  text_.erase(size_t(start), size_t(std::abs(to_ - from_)));
  std::u32string typed = charactersOf(deleteEmoji(utf8));
  if (range_) std::erase_if(typed, [](char32_t c) { return c < '0' || c > '9'; });
  const int room = maxLength_ > 0 ? std::max(0, maxLength_ - int(text_.size())) : kWholeLine;
  typed.resize(std::min(typed.size(), size_t(room)));
  text_.insert(size_t(start), typed);
  const int end = start + int(typed.size());
  select(end, end);
}

void EditBox::composing(std::string_view utf8) {
  if (!utf8.empty() && from_ != to_) input("");
  composing_ = utf8;
  show();
}

void EditBox::enterComposed() {
  if (!isComposing()) return;
  ++compositions_;
  input(std::exchange(composing_, {}));
}

void EditBox::backspace() {
  if (isComposing()) return;  // the input method's own business
  if (from_ == to_) moveCursor(-1, true);
  input("");
}

void EditBox::erase() {
  if (from_ == to_) moveCursor(1, true);
  input("");
}

void EditBox::moveCursor(int by, bool selecting) {
  int to = to_;
  if (!selecting && from_ != to_) to = by < 0 ? std::min(from_, to_) + 1 : std::max(from_, to_) - 1;  // on to its edge
  to = std::clamp(to + by, 0, int(text_.size()));
  select(selecting ? from_ : to, to);
}

void EditBox::select(int from, int to) {
  from_ = std::clamp(from, 0, int(text_.size()));
  to_ = std::clamp(to, 0, int(text_.size()));
  show();
}

std::string EditBox::selected() const {
  return masked_ ? "" : utf8Of(text_.substr(size_t(std::min(from_, to_)), size_t(std::abs(to_ - from_))));
}

std::u32string EditBox::seen() const {
  std::u32string all = text_;
  all.insert(size_t(to_), charactersOf(composing_));
  return masked_ ? std::u32string(all.size(), U'●') : all;
}

float EditBox::widthOf(int characters) const {
  return Label(utf8Of(seen().substr(0, size_t(characters))), style_).width();
}

int EditBox::placeAt(Point screen) const {
  const float x = label_->toScreenTransform().inverse().apply(screen).x;
  int place = 0;
  while (place < int(text_.size()) && (widthOf(place) + widthOf(place + 1)) / 2 < x) ++place;
  return place;
}

void EditBox::show() {
  const std::u32string all = seen();
  TextStyle style = style_;
  if (all.empty()) style.color = kPlaceholder;
  label_->setStyle(style);
  label_->setText(all.empty() ? placeholder_ : utf8Of(all));

  const int composed = int(all.size() - text_.size());
  const float start = widthOf(std::min(from_, to_)), end = widthOf(std::max(from_, to_) + composed);
  const float cursor = to_ < from_ ? start : end;
  // While typing, the cursor is in view; afterwards the beginning of the text.
  const float room = inside_->width() - kCaretWidth, hidden = widthOf(int(all.size())) - room;
  scrolled_ = editing() ? std::max(0.f, std::min({std::max(scrolled_, cursor - room), cursor, hidden})) : 0;
  const float middle = inside_->height() / 2, height = style_.size * 1.2f, bottom = middle - height / 2;
  label_->setPosition(-scrolled_, middle);
  mark_->setSize({end - start, composed ? kCaretWidth : height});
  mark_->setColor(composed ? style_.color : kSelected);
  mark_->setPosition(start - scrolled_, bottom);
  mark_->setVisible(editing());
  caret_->setSize({kCaretWidth, height});
  caret_->setColor(style_.color);
  caret_->setPosition(cursor - scrolled_, bottom);
  caret_->setVisible(editing());
}
