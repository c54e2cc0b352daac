#include "things.h"

#include "config.h"

namespace {

Row tableNamed(std::string_view name) {
#define X(accessor, file) \
  if (name == #file) return config().accessor();
#include "tables.def"
#undef X
  return {};
}

}  // namespace

Thing thingOf(int id) {
  const auto* kind = thingKind(id);
  return {kind, kind ? tableNamed(kind->table)[id] : Row()};
}
