// A dialog in which wings or a pet become better ones, for a material and gold: now on the left, then on the right.
#pragma once
#include "grow_dialogs.h"
#include "model_fwd.h"

class AdvancePanel : public BasePanel, public GrowDialog {
 public:
  explicit AdvancePanel(Layout& layout);
  void show(const std::shared_ptr<EquipItem>& piece) override;

 protected:
  virtual void refresh() = 0;
  virtual void advance() = 0;  // there is enough of all that it costs
  void showSides(const Row& now, int quality, const Row& next, int nextQuality);
  void showPrice(int item, int count, int gold);

  std::shared_ptr<EquipItem> piece;
  Rows<GrowthCell> gains = rows<GrowthCell>("gainsNod", {.gap = 4});

 private:
  void onAdvance();
  int price = 0;
  MaterialBar material{*this};
};
