// Fight records out of the server's messages, and whole fights in files.
#pragma once
#include "fight_mode.h"
#include "record.h"

// Entries that name no slot of the field are logged and left out.
FightRecord readRecord(const FightRecordResult& message);

// What each slot has when the record is over; nothing for slots without a card. By slot, from -6 to 6.
class FinalStates {
 public:
  explicit FinalStates(const FightRecord& record);
  const std::optional<CardState>& operator[](int slot) const { return states_[size_t(slot + 6)]; }
  bool ownAlive() const;

 private:
  std::array<std::optional<CardState>, 13> states_;
};

// {"fight": 10700003, "records": [{"hurtRound": ...}, ...]}: a stage or a mode, and a record for each wave.
Fight readFight(std::string_view json);  // throws what is wrong with it
