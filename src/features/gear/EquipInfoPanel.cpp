#include "EquipInfoPanel.h"

#include "config.h"
#include "equip.pb.h"

std::shared_ptr<EquipItem> barePiece(int equipId, int level, int color) {
  auto piece = std::make_shared<EquipItem>();
  piece->set_equipid(equipId);
  piece->set_level(level);
  piece->set_pos(1);
  piece->set_color(color ? color : config().equipConfig()[equipId].num("colorID"));
  return piece;
}
