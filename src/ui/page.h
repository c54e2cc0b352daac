// A full-screen page: a panel with the shared bars at the top and at the bottom. Its layout is built on the part
// <page>, which brings the bars; they fill and refresh themselves.
//
//   class TaskItem : public BaseItem {
//    public:
//     static constexpr auto key = kCCB_TaskItem;
//     explicit TaskItem(Layout& layout) : BaseItem(layout) { ... }
//   };
#pragma once
#include "model_fwd.h"
#include "screen.h"

enum HeadType { kType_Big = 1, kType_Small = 2 };  // of the bar at the top

class BaseItem : public BasePanel {
 public:
  enum class Kind { normal, guozhan };  // the country war's pages show and sell grain, not stamina
  explicit BaseItem(Layout& layout, Kind kind = Kind::normal);
  const bool isGuozhanPanel;

  void setHeadType(HeadType type);
  void refreshTopData(const RoleBaseInfo& role);  // it does so by itself whenever the role changes
  void refreshFood(int food);
  virtual void onShouye();  // back to the main screen

 private:
  void wireBars();
  void showTime();
  void onIcon();
};

// A page that others open at one of its tabs.
struct Tabbed {
  virtual void onChangeTag(int tab) = 0;

 protected:
  ~Tabbed() = default;
};
inline constexpr int kType_ZB = 2;  // of the bag: equipment

// The pages that the bottom bar leads to, some from a certain level on. They take the place of all other screens.
void onCardsBag();
void onDrawCard();
void onBeibao();
void openEquipment();  // the bag, at its gear
void onTask();
void onCountryWar();
// False, and a toast, when there is no such screen yet.
bool isBuilt(Key key);
bool openPage(Key key, HeadType head);
// Whether the player has reached the level; if not, a box says which one the place of this name takes.
bool levelOpens(int level, const std::string& name);
bool systemOpens(int system);  // the same for a row of the table of systems

// What diamonds buy a few times a day: says what it costs and gives, and asks.
enum class Purchase { tili = 1, jinbi = 2, liangcao = 3 };  // as the server counts them
void offerPurchase(Purchase what, std::function<void(int diamonds)> sent = {});
void lackOfStamina();                                        // the same for a fight that costs more than there is
void buyzuanshi();                                           // the recharge screen
void offerRecharge();                                        // there aren't enough diamonds
void reportPurchase(const std::string& item, int diamonds);  // to whoever counts what is bought
// Whether one more may be bought today, by this field of the VIP level's limits; if not, a toast says so.
bool mayBuy(const char* limit, int bought);

void refreshFood(int food);  // the player's grain, for the pages that are open or will be
