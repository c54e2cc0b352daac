// JSON from services and in our own small files. A missing field reads as nothing, and numbers and numeric texts stand
// for each other, because services mix them. Objects keep their keys in the order in which they were set.
#pragma once
#include "pch.h"

class Json {
 public:
  using Array = std::vector<Json>;
  using Object = std::vector<std::pair<std::string, Json>>;

  Json() = default;  // null
  Json(bool value) : value_(value) {}
  template <std::integral T> Json(T value) : value_(int64_t(value)) {}
  Json(double value) : value_(value) {}
  Json(std::string value) : value_(std::move(value)) {}
  Json(std::string_view value) : value_(std::string(value)) {}
  Json(const char* value) : value_(std::string(value)) {}
  static Json array() { return Json(Value(Array{})); }
  static Json object(Object fields = {}) { return Json(Value(std::move(fields))); }

  static std::optional<Json> parse(std::string_view text);  // nothing when it isn't JSON
  std::string dump() const;

  bool isNull() const { return value_.index() == 0; }
  bool isObject() const { return std::holds_alternative<Object>(value_); }
  const Json& operator[](std::string_view key) const;
  const Json& operator[](size_t index) const;
  const Array& items() const;  // empty unless it is an array
  const Object& fields() const;
  std::string text() const;
  double num() const;
  template <class T = int> T whole() const {  // the nearest that a T can hold
    constexpr std::numeric_limits<T> range;
    const double number = num();
    return number >= double(range.max()) ? range.max() : number <= double(range.min()) ? range.min() : T(number);
  }
  bool flag() const;

  Json& set(std::string_view key, Json value);  // gives back this object
  Json& add(Json value);

 private:
  using Value = std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object>;
  explicit Json(Value value) : value_(std::move(value)) {}
  void dumpTo(std::string& out) const;
  Value value_;
};
