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

// What no screen needs costs time or memory without end further on.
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

void Layout::forgetFiles() {
  documents().clear();
}

std::string filled(std::string text, const Scope& scope) {
  if (text.find('{') == text.npos) return text;
  for (auto at = scope.rbegin(); at != scope.rend(); ++at) replaceAll(text, at->first, at->second);
  return text;
}

Attributes::Attributes(const pugi::xml_node& element, const Scope& scope) {
  for (auto attribute : element.attributes()) over(attribute, scope);
}

void Attributes::over(const pugi::xml_attribute& attribute, const Scope& scope) {
  set(attribute.name(), filled(attribute.value(), scope));
}

void Attributes::set(const std::string& name, std::string value) {
  replaceAll(value, "\\n", "\n");
  if (value.empty() || value == "${size}") values_.erase(name);   // a part's parameter that wasn't given
  else values_[name] = std::move(value);
}

std::string Attributes::text(const char* name, const std::string& otherwise) {
  asked_.insert(name);
  auto at = values_.find(name);
  return at == values_.end() ? otherwise : at->second;
}

float Attributes::number(const char* name, float otherwise) {
  return toNumber(text(name), otherwise);
}

float Attributes::length(const char* name, float whole) {
  return toLength(text(name), whole);
}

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
  static const std::map<std::string, Point> words = {
      {"topLeft", anchor::topLeft},       {"top", anchor::top},       {"topRight", anchor::topRight},
      {"left", anchor::left},             {"centre", anchor::centre}, {"right", anchor::right},
      {"bottomLeft", anchor::bottomLeft}, {"bottom", anchor::bottom}, {"bottomRight", anchor::bottomRight}};
  auto word = words.find(text("anchor"));
  return word == words.end() ? point("anchor") : word->second;
}

std::map<std::string, std::string> Attributes::left() const {
  std::map<std::string, std::string> rest;
  for (auto& [name, value] : values_)
    if (!asked_.contains(name)) rest.emplace(name, value);
  return rest;
}
