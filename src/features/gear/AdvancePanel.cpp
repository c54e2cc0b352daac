#include "AdvancePanel.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"

AdvancePanel::AdvancePanel(Layout& layout) : BasePanel(layout) {
  sound("ui_card_stageup");
  button("closeMBn", [this] { close(); });
  button("jinjieMBn", [this] { onAdvance(); });
  const auto follow = [this] {
    if (piece) refresh();
  };
  keep(dataCenter().equipBagChanged.connect(follow));
  keep(dataCenter().itemBagChanged.connect(follow));
}

void AdvancePanel::show(const std::shared_ptr<EquipItem>& shown) {
  piece = shown;
  refresh();
}

void AdvancePanel::showSides(const Row& now, int quality, const Row& next, int nextQuality) {
  const auto side = [this](const std::string& name, const Row& row, int quality) {
    auto& label = ui.get<Label>(name + "BTF");
    label.setText(row.text("equipName"));
    showQuality(label, quality);
  };
  showIcon(ui.get<Node>("nowNod"), getLayerByItemID(now.id(), {.quality = quality}));
  showEquipIcon(ui.get<Sprite>("nextSpr"), next.text("resourceID"));
  side("now", now, quality);
  side("next", next, nextQuality);
}

void AdvancePanel::showPrice(int item, int count, int gold) {
  price = gold;
  ui.get<Label>("coinBTF").setText(gold);
  material.show(item, count);
}

void AdvancePanel::onAdvance() {
  if (!material.enough()) return createAutoCloseAlert("进阶材料不足，继续努力哦！");
  if (dataCenter().gold() < price) return createAutoCloseAlert("金币不足，无法进阶！\u2028");
  advance();
}
