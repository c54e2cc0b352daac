/*
 * Turns JSON text into a tree of Json values and back, and reads that tree forgivingly. simdjson
 * checks the text and parse copies its elements into values of our own; dump walks them
 * recursively. A lookup with a wrong type, a missing key or an index beyond the end leads to a
 * shared empty value, so lookups can be chained without checks. The writers set and add replace a
 * value that has another type than they need.
 */
#include "json.h"

#include <charconv>
#include <simdjson.h>

namespace {

const Json kNothing;

void quote(std::string& out, const std::string& text) {
  const bool utf8 = simdjson::validate_utf8(text);  // one broken byte would make the whole file unreadable
  out += '"';
  for (unsigned char c : text) {
    if (c == '"' || c == '\\') out += '\\';
    if (c < 0x20 || (c >= 0x80 && !utf8)) out += fmt::format("\\u{:04x}", c);
    else out += char(c);
  }
  out += '"';
}

// Writes a number without an exponent, also a time in milliseconds.
std::string plain(double number) {
  // JSON has no way to write infinity or NaN.
  if (!std::isfinite(number)) return "0";
  // Whole numbers get all their digits: 1e17 gives 100000000000000000, where the format below
  // would choose 1e+17.
  if (number == std::floor(number) && std::abs(number) < 1e18) return fmt::format("{:.0f}", number);
  return fmt::format("{}", number);
}

}  // namespace

std::optional<Json> Json::parse(std::string_view text) {
  struct Reader {
    static Json convert(simdjson::dom::element element) {
      using Type = simdjson::dom::element_type;
      switch (element.type()) {
        case Type::ARRAY: {
          Array all;
          for (auto item : simdjson::dom::array(element)) all.push_back(convert(item));
          return Json(Value(std::move(all)));
        }
        case Type::OBJECT: {  // `set` would look through all fields for each
          Object all;
          for (auto [key, value] : simdjson::dom::object(element)) all.emplace_back(key, convert(value));
          return Json(Value(std::move(all)));
        }
        case Type::INT64: return int64_t(element);
        case Type::UINT64: return double(uint64_t(element));  // beyond 63 bits
        case Type::DOUBLE: return double(element);
        case Type::STRING: return std::string(std::string_view(element));
        case Type::BOOL: return bool(element);
        default: return {};
      }
    }
  };
  // The elements point into the parser's memory, so it must live until convert has copied them.
  simdjson::dom::parser parser;
  simdjson::dom::element root;
  if (parser.parse(simdjson::padded_string(text)).get(root)) return {};
  return Reader::convert(root);
}

std::string Json::dump() const {
  std::string out;
  dumpTo(out);
  return out;
}

void Json::dumpTo(std::string& out) const {
  if (auto* object = std::get_if<Object>(&value_)) {
    out += '{';
    for (auto& [key, value] : *object) {
      // A brace stands at the end only before the first field, because no written value ends in an
      // open one.
      if (out.back() != '{') out += ',';
      quote(out, key);
      out += ':';
      value.dumpTo(out);
    }
    out += '}';
  } else if (auto* array = std::get_if<Array>(&value_)) {
    out += '[';
    for (auto& value : *array) {
      if (&value != array->data()) out += ',';
      value.dumpTo(out);
    }
    out += ']';
  } else if (auto* string = std::get_if<std::string>(&value_)) {
    quote(out, *string);
  } else {
    out += isNull() ? "null" : text();
  }
}

const Json& Json::operator[](std::string_view key) const {
  auto& all = fields();
  for (auto at = all.rbegin(); at != all.rend(); ++at)  // of two with one name the later counts
    if (at->first == key) return at->second;
  return kNothing;
}

const Json& Json::operator[](size_t index) const { return index < items().size() ? items()[index] : kNothing; }

const Json::Array& Json::items() const {
  static const Array none;
  auto* array = std::get_if<Array>(&value_);
  return array ? *array : none;
}

const Json::Object& Json::fields() const {
  static const Object none;
  auto* object = std::get_if<Object>(&value_);
  return object ? *object : none;
}

std::string Json::text() const {
  if (auto* text = std::get_if<std::string>(&value_)) return *text;
  if (auto* flag = std::get_if<bool>(&value_)) return *flag ? "true" : "false";
  if (auto* whole = std::get_if<int64_t>(&value_)) return std::to_string(*whole);
  if (auto* number = std::get_if<double>(&value_)) return plain(*number);
  return "";
}

double Json::num() const {
  if (auto* whole = std::get_if<int64_t>(&value_)) return double(*whole);
  if (auto* number = std::get_if<double>(&value_)) return *number;
  if (auto* flag = std::get_if<bool>(&value_)) return *flag;
  // A text counts up to the first character that doesn't belong to a number: "12px" gives 12.
  // "px", or a number too large for a double, leaves the 0.
  double number = 0;
  const std::string text = this->text();
  std::from_chars(text.data(), text.data() + text.size(), number);
  return std::isfinite(number) ? number : 0;
}

bool Json::flag() const {
  // Of the texts just these two are true, so "2" is false although the number 2 is true.
  if (auto* text = std::get_if<std::string>(&value_)) return *text == "true" || *text == "1";
  return num() != 0;
}

Json& Json::set(std::string_view key, Json value) {
  if (!isObject()) value_ = Object{};
  auto& fields = std::get<Object>(value_);
  // Searches from the end as operator[] does, so that of two fields with one name the one that is
  // read gets changed.
  auto at = std::find_if(fields.rbegin(), fields.rend(), [&](auto& field) { return field.first == key; });
  if (at != fields.rend()) at->second = std::move(value);
  else fields.emplace_back(key, std::move(value));
  return *this;
}

Json& Json::add(Json value) {
  // Whatever isn't an array yet, null included, gives way to an empty one.
  if (!std::holds_alternative<Array>(value_)) value_ = Array{};
  std::get<Array>(value_).push_back(std::move(value));
  return *this;
}
