// The game's tables as far as the server needs them. A missing table, row or field reads as nothing.
#pragma once
#include "pch.h"
#include <google/protobuf/struct.pb.h>

namespace practice {

using Json = google::protobuf::Struct;
// Nothing when it is missing or broken; `wrong` then says why and where. A plain list becomes a record's field `rows`.
std::optional<Json> readJson(const std::filesystem::path& file, std::string* wrong = nullptr);

class Row {
 public:
  Row(const Json* fields = nullptr) : fields_(fields) {}
  explicit operator bool() const { return fields_; }
  int64_t num(const std::string& field) const;  // numeric text counts
  double real(const std::string& field) const;
  std::string text(const std::string& field) const;
  Row record(const std::string& field) const;  // rows inside this one: a record, or a list
  std::vector<Row> list(const std::string& field) const;
  std::vector<int64_t> numbers(const std::string& field) const;

 private:
  const google::protobuf::Value* value(const std::string& field) const;
  const Json* fields_;
};

class Tables {
 public:
  explicit Tables(std::filesystem::path folder) : folder_(std::move(folder)) {}
  Row row(const std::string& table, int64_t id) { return row(table, std::to_string(id)); }
  Row row(const std::string& table, const std::string& key);
  Row record(const std::string& table) { return &load(table); }  // of a table that is one record
  std::map<std::string, Row> rows(const std::string& table);

 private:
  const Json& load(const std::string& table);
  std::filesystem::path folder_;
  std::map<std::string, Json> tables_;
};

}  // namespace practice
