#include "tables.h"
#include <fstream>
#include <google/protobuf/util/json_util.h>

namespace practice {

std::optional<Json> readJson(const std::filesystem::path& file, std::string* wrong) {
  std::ifstream in(file, std::ios::binary);
  std::string text{std::istreambuf_iterator<char>(in), {}};
  if (text.starts_with('[')) text = fmt::format(R"({{"rows":{}}})", text);
  Json json;
  auto read = google::protobuf::util::JsonStringToMessage(text, &json);
  if (in && read.ok()) return json;
  if (wrong) *wrong = in ? read.ToString() : "cannot be read";
  return {};
}

const google::protobuf::Value* Row::value(const std::string& field) const {
  if (!fields_) return nullptr;
  auto found = fields_->fields().find(field);
  return found == fields_->fields().end() ? nullptr : &found->second;
}

int64_t Row::num(const std::string& field) const {
  auto* value = this->value(field);
  if (!value) return 0;
  if (value->has_string_value()) return std::strtoll(value->string_value().c_str(), nullptr, 10);
  return int64_t(value->number_value());
}

double Row::real(const std::string& field) const {
  auto* value = this->value(field);
  return value ? value->number_value() : 0;
}

std::string Row::text(const std::string& field) const {
  auto* value = this->value(field);
  if (!value) return {};
  return value->has_number_value() ? fmt::format("{}", value->number_value()) : value->string_value();
}

Row Row::record(const std::string& field) const {
  auto* value = this->value(field);
  return value && value->has_struct_value() ? &value->struct_value() : nullptr;
}

std::vector<Row> Row::list(const std::string& field) const {
  std::vector<Row> rows;
  auto* value = this->value(field);
  if (value && value->has_list_value())
    for (auto& row : value->list_value().values()) rows.push_back(&row.struct_value());
  return rows;
}

std::vector<int64_t> Row::numbers(const std::string& field) const {
  std::vector<int64_t> numbers;
  auto* value = this->value(field);
  if (value && value->has_list_value())
    for (auto& one : value->list_value().values()) numbers.push_back(int64_t(one.number_value()));
  return numbers;
}

const Json& Tables::load(const std::string& table) {
  auto found = tables_.find(table);
  if (found == tables_.end())
    found = tables_.emplace(table, readJson(folder_ / (table + ".json")).value_or(Json{})).first;
  return found->second;
}

Row Tables::row(const std::string& table, const std::string& key) {
  auto& rows = load(table).fields();
  auto found = rows.find(key);
  return found != rows.end() && found->second.has_struct_value() ? &found->second.struct_value() : nullptr;
}

std::map<std::string, Row> Tables::rows(const std::string& table) {
  std::map<std::string, Row> rows;
  for (auto& [id, row] : load(table).fields()) {
    if (row.has_struct_value()) rows.emplace(id, &row.struct_value());
  }
  return rows;
}

}  // namespace practice
