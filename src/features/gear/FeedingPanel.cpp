#include "FeedingPanel.h"

#include "data_center.h"
#include "equip.pb.h"

FeedingPanel::FeedingPanel(Layout& layout) : BasePanel(layout) {
  sound("ui_composewing");
  button("closeMBn", [this] { close(); });
  button("autoMBn", [this] { suggest(); });
  button("qianghuaMBn", [this] { feed(); });
  keep(dataCenter().equipBagChanged.connect([this] {
    if (!piece) return;
    std::erase_if(food, [](auto& one) { return !dataCenter().beibaoData().find(one->equipuid()); });
    take(food);
  }));
}

void FeedingPanel::show(const std::shared_ptr<EquipItem>& shown) {
  piece = shown;
  take({});
}

std::vector<std::string> FeedingPanel::foodUids() const {
  std::vector<std::string> uids;
  for (const auto& one : food) uids.push_back(one->equipuid());
  return uids;
}

void FeedingPanel::choose() {
  gameUI().openOrGet<BeishiQhSelectPanel>().show(
      piece, food, whileAlive([this](const Records<EquipItem>& chosen) { take(chosen); }));
}

void FeedingPanel::suggest() {
  if (const auto why = limit(); !why.empty()) return createAutoCloseAlert(why);
  const auto found = suggestFood(*piece);
  if (found.empty()) createAutoCloseAlert(lack());
  take(found);
}

void FeedingPanel::take(Records<EquipItem> chosen) {
  food = std::move(chosen);
  meal = mealOf(*piece, food);
  std::vector<Icon> icons;
  for (const auto& one : food) icons.push_back(getLayerByItemID(one->equipid()));
  slots.show(icons);
  refresh();
}

void FeedingPanel::fed() {
  grownSound(*this);
  take({});
}
