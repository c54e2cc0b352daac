#include "material.h"

#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"

namespace {

bool isPlain(const std::shared_ptr<EquipItem>& piece) {
  return piece->level() <= 1 && !piece->exp() && !piece->stoneid();
}

}  // namespace

Records<EquipItem> materials(const std::function<bool(const EquipItem&)>& suits) {
  Records<EquipItem> found;
  for (const auto& piece : dataCenter().beibaoData())
    if (piece->onwhichcard().empty() && suits(*piece)) found.push_back(piece);
  std::ranges::stable_sort(found, {}, [](const auto& piece) {
    const Row row = rowOf(*piece);
    return std::tuple(row.num("colorID"), piece->stoneid() != 0, piece->level(), piece->exp(),
                      !piece->bindcarduid().empty(), row.num("type"));
  });
  return found;
}

Records<EquipItem> materials(int equipId) {
  return materials([equipId](const EquipItem& piece) { return piece.equipid() == equipId; });
}

void useUp(Piece& screen, const Records<EquipItem>& pieces, std::function<void()> then, const std::string& question) {
  std::ranges::all_of(pieces, isPlain) ? then() : screen.confirm(question, std::move(then));
}
