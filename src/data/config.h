// The tables of config/, one accessor for each file: config().cardinfo()[id].num("raceID").
#pragma once
#include "service.h"
#include "table.h"

class Config : public Service<Config> {
 public:
  // Parsed at its first use and kept; a missing or broken file is named once and reads as empty. Whoever sorts or
  // edits takes a copy: std::vector<Row>.
#define X(accessor, file) \
  Row accessor() const { return table(k_##accessor); }
#include "tables.def"
#undef X

  // The fashion forms of a card, and the row of a form (its `cardId` is the card).
  const std::vector<int>& equipShizhuangCheckConfig(int cardId) const;
  Row equipShizhuangReverseConfig(int formId) const;

  std::vector<std::string> unknownFields() const;  // asked for, but in no row of their table: spelling mistakes

  // Shows a short text to the player; the UI fills it in.
  std::function<void(const std::string& text)> notice = [](const std::string&) {};

 private:
  enum TableId {
#define X(accessor, file) k_##accessor,
#include "tables.def"
#undef X
    kTables
  };
  struct Fashion {
    std::unordered_map<int, std::vector<int>> forms;
    std::unordered_map<int, Row> rows;
  };
  Row table(TableId id) const;
  const Fashion& fashion() const;

  struct Slot {
    bool asked = false;
    std::unique_ptr<TableFile> file;
  };
  mutable std::array<Slot, kTables> tables_;
  mutable std::optional<Fashion> fashion_;
};
inline Config& config() { return Config::get(); }
