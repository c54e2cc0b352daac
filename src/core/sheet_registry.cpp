#include "sheet_registry.h"

#include "frames.h"

void SheetRegistry::addPlistToCache(const std::string& sheet, bool isLoaded, Keep keep) {
  if (keep) kept_.insert(sheet);
  const bool fresh = users_[sheet]++ == 0;
  if (fresh && !isLoaded) frames().load(sheet);
}

void SheetRegistry::release(const std::string& sheet) {
  auto at = users_.find(sheet);
  if (at != users_.end() && --at->second <= 0 && !isProtected(sheet, named())) removePlistFromCache(sheet);
}

void SheetRegistry::removePlistFromCache(const std::string& sheet) {
  print("\t removePlist:{}", sheet);
  frames().remove(sheet);
  users_.erase(sheet);
}

void SheetRegistry::removeAllPlistFromCache() {
  if (inBattle()) return;
  const auto spared = named();
  for (auto& [sheet, users] : std::map(users_))
    if (!isProtected(sheet, spared)) removePlistFromCache(sheet);
}

bool SheetRegistry::isProtected(const std::string& sheet, const std::vector<std::string>& named) const {
  return kept_.contains(sheet) || std::find(named.begin(), named.end(), sheet) != named.end();
}

std::vector<std::string> SheetRegistry::named() const { return inUse ? inUse() : std::vector<std::string>{}; }
