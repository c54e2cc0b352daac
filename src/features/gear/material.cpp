#include "material.h"

#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"

namespace {

constexpr size_t kNamed = 4;

bool isPlain(const EquipItem& piece) { return piece.level() <= 1 && !piece.exp() && !piece.stoneid(); }

std::string describe(const EquipItem& piece) {
  return fmt::format("{}（{}级{}）", rowOf(piece).text("equipName"), piece.level(), piece.stoneid() ? "，有宝石" : "");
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
  const auto names = namesOfValuable(pieces);
  names.empty() ? then() : screen.confirm(question + names, std::move(then));
}

std::string namesOfValuable(const Records<EquipItem>& pieces) {
  Records<EquipItem> valuable = pieces;
  std::erase_if(valuable, [](const auto& piece) { return isPlain(*piece); });
  std::ranges::stable_sort(valuable, std::greater(), [](const auto& piece) { return piece->level(); });
  std::string names;
  for (size_t i = 0; i < std::min(valuable.size(), kNamed); ++i) names += "\n" + describe(*valuable[i]);
  return valuable.size() > kNamed ? names + fmt::format("\n等{}件", valuable.size()) : names;
}
