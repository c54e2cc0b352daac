// Whatever a player can be given, by its id.
//   nameTTF.setText(thingOf(award.id).name());
#pragma once
#include "table.h"
#include "thing_ids.h"

struct Thing {
  const ThingKind* kind = nullptr;
  Row row;  // none: no table knows the id
  std::string name() const { return row ? row.text(kind->name) : ""; }
  std::string text() const { return row && *kind->text ? row.text(kind->text) : ""; }
};
Thing thingOf(int id);
