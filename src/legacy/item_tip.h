// What a tooltip tells of a thing, by the kind that its id begins with, and the panel that shows it above all screens.
#pragma once
#include "models.h"
#include "screen.h"

namespace legacy {

enum class TipAction { none, use, make, path, useSoul, takeOffSoul, useBounty };

struct TipLine {
  std::string outlet, text;
  std::optional<Color> color;
};
struct ItemTip {
  std::string_view layout;  // none: nothing is told of this kind
  std::string_view title;   // a picture
  std::vector<TipLine> lines;
  std::string caption;
  TipAction action = TipAction::none;  // none: no button, or one that does nothing
  std::string text(std::string_view outlet) const;
};

struct TipAsk {
  int mode = 0;       // 0, 1 or 2: which button shows
  std::string extra;  // fights still needed, or what follows a description
  int level = 1;      // of equipment
};
inline int kindOf(const Json& item) { return item["tid"].whole() / 100000; }
ItemTip tipOf(const Json& item, const TipAsk& ask, const OldTables& tables, const BagData& bag);

// The screens that a tooltip's button speaks to. False: that screen isn't open.
struct TipScreens {
  virtual ~TipScreens() = default;
  virtual bool use(const Json&) { return false; }
  virtual void make(int) {}  // a gem
  virtual void findPath(int /*chapter*/, int /*stage*/, std::optional<int> /*fights*/) {}
  virtual bool useSoul(int) { return false; }
  virtual void takeOffSoul(int) {}
  virtual bool useBounty(int) { return false; }
};

class ItemTipPanel : public Piece {
 public:
  static constexpr auto layout = "legacy/ItemTipPanel";
  static constexpr int kTag = 10, kDepth = 1000;
  explicit ItemTipPanel(Layout& layout);
  void show(const Json& item, const ItemTip& tip, const std::string& extra, TipScreens& screens);
  void close();

 private:
  bool act(TipAction action, const Json& item, const std::string& extra, TipScreens& screens);  // whether it closes
};

// Whoever asks keeps it as long as it may show. Of an id alone, `tables` know the item: getItemInfoByItemId().
std::shared_ptr<ItemTipPanel> addShowTip(const Json& item, const TipAsk& ask, const OldTables& tables,
                                         const BagData& bag, TipScreens& screens);

}  // namespace legacy
