// Which sprite sheets are loaded, and when they leave again: a moment after the last who loaded one has released it and
// nothing shows it any more, or in a purge, which spares kept sheets, those that open screens name and those that
// something shows.
#pragma once
#include "asset_handler.h"
#include "scheduler.h"
#include "service.h"

class SheetRegistry : public Service<SheetRegistry> {
 public:
  AssetHandler assetHandler;
  // Asked of higher floors.
  std::function<bool()> inBattle = [] { return false; };  // nothing is purged during a fight
  std::function<std::vector<std::string>()> inUse;        // the sheets that open screens name

  ~SheetRegistry() { soon_.stop(); }

  enum Keep : bool { purgeable = false, keep = true };
  // `isLoaded`: a layout has made the engine load it already.
  void addPlistToCache(const std::string& sheet, bool isLoaded = false, Keep keep = purgeable);
  void release(const std::string& sheet);               // undoes one addPlistToCache
  void borrow(const std::string& sheet);                // loads it for as long as something shows it
  void sweepSoon();                                     // something closed: what is unused now leaves
  void removePlistFromCache(const std::string& sheet);  // at once, also a kept one
  void removeAllPlistFromCache();                       // the purge
  bool isRegistered(const std::string& sheet) const { return users_.contains(sheet); }

 private:
  bool isProtected(const std::string& sheet, const std::vector<std::string>& named) const;
  std::vector<std::string> named() const;
  void sweep();
  std::map<std::string, int> users_;  // of every registered sheet
  std::set<std::string> kept_;
  Timer soon_;
};
inline SheetRegistry& sheetRegistry() { return SheetRegistry::get(); }
inline AssetHandler& assetHandler() { return sheetRegistry().assetHandler; }
