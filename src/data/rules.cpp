/*
 * Answers common questions of the screens by joining what the server sent with the rows of the
 * config tables. The list functions look up colour and type once per entry and then sort by a
 * tuple of keys through one shared helper. The lookups of systems go the other way, from a screen
 * or another name to the system's row, and from its id to the level and music in sysOpen.
 */
#include "rules.h"

#include "attributes.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "item.pb.h"
#include "log.h"
#include "split.h"
#include "zhenrong.pb.h"

namespace {

// Talents have numbers of their own for what they raise.
constexpr AttributeName kTalentNames[] = {
    {},
    {"攻击", "gongjili"},
    {"攻击百分比", "gongjili_prop", true},
    {"血上限", "hpLimit"},
    {"血上限百分比", "hpLimit_prop", true},
    {"防御", "fangyu"},
    {"初始怒气", "angerNum"},
    {"暴击概率", "baojiProp", true},
    {"暴击伤害", "baojiHurt"},
    {"闪避概率", "shanbiProp", true},
    {"吸血比例", "xixueProp", true},
    {"普攻额外伤害", "pugongHurt"},
    {"技攻额外伤害", "jigongHurt"},
    {"抗暴率", "kangbaoProp", true},
    {"速度", "speed"},
    {},
    {"命中率", "mingzhongProp", true},
};

// Sorts by a tuple of keys. `~` turns a key around, to count from high to low; `-` would overflow.
template <class List, class Keys> void sortBy(List& list, Keys keys) {
  // Tuples compare from left to right, and entries with equal keys keep the order they came in. ~5
  // is -6 and ~3 is -4, so 5 stands before 3.
  std::ranges::stable_sort(list, std::less<>(), keys);
}

}  // namespace

AttributeName getInfoName(int attributeId) {
  if (attributeId <= 0 || attributeId >= attribute::count) return {};
  const auto& known = kAttributes[attributeId];
  return {known.label, known.ofGear, known.percent};
}
// The position in the table is the talent's number, so the empty entries at 0 and 15 must stay:
// without the latter, 16 would be out of range.
AttributeName getTalentInfoName(int attributeId) {
  return attributeId >= 0 && attributeId < int(std::size(kTalentNames)) ? kTalentNames[attributeId] : AttributeName();
}

void rangeLineupData(Records<OneCardItem>& cards) {
  // A later key counts only where the earlier ones are equal: a card of level 30 stands before one
  // of level 29, whatever their colours.
  sortBy(cards, [](const auto& card) {
    return std::tuple(~card->cardlevel(), ~card->colorid(), ~card->stage(), ~card->zhandouli());
  });
}

void rangeSuipianData(Records<EquipSuipian>& suipians) {
  sortBy(suipians, [](const auto& suipian) { return std::tuple(~suipian->number(), ~suipian->equipsuipianid()); });
}

std::vector<EquipEntry> rangeEquipData(const Records<EquipItem>& equips) {
  std::vector<EquipEntry> entries;
  const Row table = config().equipConfig();
  for (const auto& equip : equips)
    if (const Row row = table[equip->equipid()]) entries.push_back({equip, row.num("colorID"), row.num("type")});
  // `equipType` is the one key without `~`: within a level and colour, types go from low to high.
  sortBy(entries, [](const EquipEntry& entry) {
    return std::tuple(~entry.item->level(), ~entry.colorID, entry.equipType, ~entry.item->equipid());
  });
  return entries;
}

std::vector<DaojuEntry> rangeDaojuData(const Records<ItemInfo>& items) {
  std::vector<DaojuEntry> entries;
  const Row table = config().wupingConfig();
  for (const auto& item : items)
    if (const Row row = table[item->itemid()]) entries.push_back({item, row.num("colorID")});
  sortBy(entries, [](const DaojuEntry& entry) { return std::tuple(~entry.colorID, ~entry.item->itemid()); });
  return entries;
}

double getGraceValue(const OneCardItem& card, Grace which) {
  const Row type = config().cardinfo()[card.cardid()];
  if (!type) return 0;
  // Widened before the addition, so that neither the next colour nor the product below can
  // overflow an int.
  const int64_t color = int64_t(card.colorid()) + (which == Grace::nextColor);
  // The key is made of two numbers: colour 3 with growType 2 reads row 32. The stage adds its
  // bonus only to the current value, not to the preview of the next colour.
  const double grace = config().table("cardGraceInfo")[color * 10 + type.num("growType")].real("graceValue");
  return which == Grace::nextColor ? grace : grace + config().cardStageUpConfig()[card.stage()].real("graceAddValue");
}

// One item can lie in several heaps, so they are added up: heaps of 99 and 20 give 119.
int ownedItems(int itemId) {
  int count = 0;
  for (const auto& heap : dataCenter().baoguoData())
    if (heap->itemid() == itemId) count += heap->itemnum();
  return count;
}

Row systemWith(std::string_view field, std::string_view name) {
  // Compares whole names between spaces, not parts of them, and the first row that fits wins.
  for (const Row system : config().clientSystemConfig())
    if (std::ranges::count(split(system.text(field), ' '), name)) return system;
  return {};
}
int minLevelOf(const Row& system) { return system && system.id() ? minLevelOf(system.id()) : 0; }  // 0 is the harbour
int minLevelOf(int system) {
  const Row row = config().sysOpen()[system];
  return row ? row.num("minLevel") : kNoLevel;
}

std::string getSysSoundName(std::string_view screenKey) {
  // Without a "/" rfind gives npos, and npos + 1 wraps to 0, so nothing is cut off. "ui/shop"
  // loses its first 3 characters.
  screenKey.remove_prefix(screenKey.rfind('/') + 1);  // keys may name the folder of their layout
  const Row system = systemWith("screen", screenKey);
  // An unknown screen gets -1 and not 0, or it would play the harbour's music.
  const int id = system ? system.id() : -1;
  const auto music = id ? config().sysOpen()[id].text("bgMusic") : kMainMusic;  // 0 is the harbour
  print("name:{} id:{} soundName:{}", screenKey, id, music);
  return music;
}
