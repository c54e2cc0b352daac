#include "layout_values.h"

#include <charconv>

#include "files.h"
#include "layout.h"

namespace {
using Document = std::shared_ptr<const pugi::xml_document>;

std::map<std::string, Document>& documents() {
  static std::map<std::string, Document> parsed;
  return parsed;
}

constexpr size_t kLongestValue = 1 << 16;

// Keeps a number within what a screen can need: a huge one would cost endless time or memory.
float bounded(float number) { return std::isfinite(number) ? std::clamp(number, -1e5f, 1e5f) : 0; }

float toLength(std::string_view text, float whole) {
  auto percent = text.find('%');
  if (percent == text.npos) return toNumber(text);
  return bounded(toNumber(text.substr(0, percent)) / 100 * whole + toNumber(text.substr(percent + 1)));
}

// "12,40"; a single value stands for both.
std::pair<std::string_view, std::string_view> halves(std::string_view text) {
  auto comma = text.find(',');
  return comma == text.npos ? std::pair{text, text} : std::pair{text.substr(0, comma), text.substr(comma + 1)};
}

void replaceAll(std::string& text, const std::string& what, const std::string& with) {
  for (size_t at = 0; text.size() < kLongestValue && (at = text.find(what, at)) != text.npos; at += with.size())
    text.replace(at, what.size(), with);
}
std::optional<std::string> valueOf(std::string_view name, const Scope& scope) {
  for (auto at = scope.rbegin(); at != scope.rend(); ++at)
    if (at->first == name) return at->second;
  return {};
}

// What stands in ${}: a parameter as it is, or numbers and parameters with + - * / ( ).
class Sum {
 public:
  Sum(std::string_view source, const Scope& scope) : source_(source), rest_(source), scope_(scope) {}
  std::optional<std::string> value() {
    if (auto whole = valueOf(source_, scope_)) return whole;
    if (source_.size() > 100) return {};  // not by hand, and brackets nest
    double result = sum();
    if (bad_ || peek() || !std::isfinite(result)) return {};
    return fmt::format("{}", std::round(result * 1000) / 1000);
  }

 private:
  char peek() {
    while (!rest_.empty() && rest_.front() == ' ') rest_.remove_prefix(1);
    return rest_.empty() ? 0 : rest_.front();
  }
  bool take(char c) {
    if (peek() != c) return false;
    rest_.remove_prefix(1);
    return true;
  }
  double sum() {
    for (double left = product();;) {
      if (take('+')) left += product();
      else if (take('-')) left -= product();
      else return left;
    }
  }
  double product() {
    for (double left = atom();;) {
      if (take('*')) left *= atom();
      else if (take('/')) left /= atom();
      else return left;
    }
  }
  double atom() {
    if (take('-')) return -atom();
    if (take('(')) {
      double inner = sum();
      bad_ |= !take(')');
      return inner;
    }
    peek();
    auto end = std::ranges::find_if(rest_, [](unsigned char c) { return !std::isalnum(c) && c != '.' && c != '_'; });
    auto word = rest_.substr(0, size_t(end - rest_.begin()));
    rest_.remove_prefix(word.size());
    auto given = valueOf(word, scope_);
    auto text = given ? std::string_view(*given) : word;
    double number = 0;
    auto [read, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    bad_ |= error != std::errc{} || read != text.data() + text.size();
    return number;
  }

  std::string_view source_, rest_;
  const Scope& scope_;
  bool bad_ = false;
};
}  // namespace

float toNumber(std::string_view text, float otherwise) {
  while (!text.empty() && (text.front() == ' ' || text.front() == '+')) text.remove_prefix(1);
  float value;
  return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc{} ? bounded(value) : otherwise;
}

Document xmlFile(const std::string& path) {
  auto [at, isNew] = documents().try_emplace(path);
  if (!isNew) return at->second;
  auto text = files().read(path);
  if (!text) return nullptr;
  auto document = std::make_shared<pugi::xml_document>();
  auto result = document->load_buffer(text->data(), text->size());
  if (!result) {
    warnOnce("{} is broken at byte {}: {}", path, result.offset, result.description());
    return nullptr;
  }
  return at->second = document;
}

void Layout::forgetFiles() { documents().clear(); }

std::string filled(std::string text, const Scope& scope) {
  if (text.find('{') == text.npos) return text;
  std::string out;
  for (size_t at = 0;;) {
    size_t open = text.find('{', at), close = text.find('}', open);
    if (close == text.npos || out.size() > kLongestValue) return out.append(text, at);
    auto inside = std::string_view(text).substr(open + 1, close - open - 1);
    bool sum = open > at && text[open - 1] == '$';
    auto value = sum ? Sum(inside, scope).value() : inside == "i" ? valueOf(inside, scope) : std::nullopt;
    out.append(text, at, (value && sum ? open - 1 : open) - at);
    out += value.value_or("{");
    at = (value ? close : open) + 1;
  }
}

Attributes::Attributes(const pugi::xml_node& element, const Scope& scope) {
  for (auto attribute : element.attributes()) over(attribute, scope);
}

void Attributes::over(const pugi::xml_attribute& attribute, const Scope& scope) {
  if (attribute.name() != std::string_view("if")) set(attribute.name(), filled(attribute.value(), scope));
}

void Attributes::set(const std::string& name, std::string value) {
  replaceAll(value, "\\n", "\n");
  if (value.empty() || value == "${size}") values_.erase(name);  // a part's parameter that wasn't given
  else values_[name] = std::move(value);
}

std::string Attributes::text(const char* name, const std::string& otherwise) {
  asked_.insert(name);
  auto at = values_.find(name);
  return at == values_.end() ? otherwise : at->second;
}

float Attributes::number(const char* name, float otherwise) { return toNumber(text(name), otherwise); }

float Attributes::length(const char* name, float whole) { return toLength(text(name), whole); }

Size Attributes::size(const char* name, Size parent, Size otherwise) {
  auto value = text(name);
  if (value.empty()) return otherwise;
  auto [width, height] = halves(value);
  return {toLength(width, parent.width), toLength(height, parent.height)};
}

std::optional<Point> Attributes::point(const char* name) {
  auto value = text(name);
  if (value.empty()) return {};
  auto [x, y] = halves(value);
  return Point{toNumber(x), toNumber(y)};
}

std::optional<Point> Attributes::anchor() {
  static const std::map<std::string, Point> words = {{"topLeft", anchor::topLeft},        {"top", anchor::top},
                                                     {"topRight", anchor::topRight},      {"left", anchor::left},
                                                     {"centre", anchor::centre},          {"right", anchor::right},
                                                     {"bottomLeft", anchor::bottomLeft},  {"bottom", anchor::bottom},
                                                     {"bottomRight", anchor::bottomRight}};
  auto word = words.find(text("anchor"));
  return word == words.end() ? point("anchor") : word->second;
}

std::map<std::string, std::string> Attributes::left() const {
  std::map<std::string, std::string> rest;
  for (auto& [name, value] : values_)
    if (!asked_.contains(name)) rest.emplace(name, value);
  return rest;
}
