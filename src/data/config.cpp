#include "config.h"

#include "files.h"
#include "log.h"

namespace {

std::unique_ptr<TableFile> load(const std::string& name) {
  const auto json = files().read(name);
  if (!json) {
    warnOnce("{} is missing", name);
    return nullptr;
  }
  std::string error;
  auto file = TableFile::parse(name, *json, error);
  if (!file) warnOnce("{} is broken: {}", name, error);
  return file;
}

}  // namespace

Row Config::table(std::string_view file) const {
  auto known = tables_.find(file);
  if (known == tables_.end()) known = tables_.emplace(file, load(fmt::format("config/{}.json", file))).first;
  return known->second ? known->second->root() : Row();
}

const Config::Fashion& Config::fashion() const {
  if (!fashion_) {
    fashion_.emplace();
    for (const Row row : equipShizhuangConfig()) {
      fashion_->forms[row.num("cardId")].push_back(row.num("relatedCardId"));
      fashion_->rows[row.num("relatedCardId")] = row;
    }
  }
  return *fashion_;
}

const std::vector<int>& Config::equipShizhuangCheckConfig(int cardId) const {
  static const std::vector<int> none;
  const auto found = fashion().forms.find(cardId);
  return found == fashion().forms.end() ? none : found->second;
}

Row Config::equipShizhuangReverseConfig(int formId) const {
  const auto found = fashion().rows.find(formId);
  return found == fashion().rows.end() ? Row() : found->second;
}

std::vector<std::string> Config::unknownFields() const {
  std::vector<std::string> all;
  for (const auto& [name, file] : tables_)
    if (file) std::ranges::move(file->unknownFields(), std::back_inserter(all));
  return all;
}
