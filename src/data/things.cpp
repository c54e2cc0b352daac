/*
 * Finds the id's kind first, as that names its table.
 */
#include "things.h"

#include "config.h"

Thing thingOf(int id) {
  const auto* kind = thingKind(id);
  return {kind, kind ? config().table(kind->table)[id] : Row()};
}
