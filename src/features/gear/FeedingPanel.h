// A dialog in which a piece grows by eating others: up to four, chosen by hand or by themselves.
#pragma once
#include "food.h"
#include "grow_dialogs.h"

class FeedingPanel : public BasePanel, public GrowDialog {
 public:
  explicit FeedingPanel(Layout& layout);
  void show(const std::shared_ptr<EquipItem>& piece) override;

 protected:
  virtual void refresh() = 0;  // the piece, its level and gains
  virtual void feed() = 0;     // checks, then request()
  virtual void suggest();
  virtual std::string limit() const = 0;  // why it can't grow now; "" if it can
  virtual const char* lack() const { return "背包中没有强化材料，无法添加！"; }
  void take(Records<EquipItem> chosen);
  void fed();  // the answer has come
  std::vector<std::string> foodUids() const;

  std::shared_ptr<EquipItem> piece;
  Records<EquipItem> food;
  Meal meal;
  Rows<GrowthCell> gains = rows<GrowthCell>("gainsNod", {.gap = 4});

 private:
  void choose();
  FoodSlots slots{*this, [this] { choose(); }};
};
