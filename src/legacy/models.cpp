/*
 * Keeps server records in memory and fills them up from table rows, so that a lookup yields one
 * complete record. Shells and partners are built the same way: the row is the base and the
 * server's fields go over it. Changes find their record by a key field and mostly do nothing when
 * it isn't there, while lookups answer with a null Json, an empty list or an empty optional. The
 * helpers at the top carry these rules for the classes below.
 */
#include "models.h"

namespace legacy {
namespace {

// A record without the field matches no number, not even 0.
auto has(std::string_view field, double value) {
  return [=](const Json& record) { return !record[field].isNull() && record[field].num() == value; };
}
auto named(std::string_view field, const std::string& value) {
  return [=](const Json& record) { return record[field].text() == value; };
}

Json found(const std::vector<Json>& list, const auto& which) {
  const auto at = std::ranges::find_if(list, which);
  return at == list.end() ? Json() : *at;
}
// Keeps one record for a key: a newcomer takes over the place of the old one, otherwise it goes to
// the end.
void replaceOrAdd(std::vector<Json>& list, std::string_view key, const Json& record) {
  const auto at = std::ranges::find_if(list, has(key, record[key].num()));
  if (at == list.end()) list.push_back(record);
  else *at = record;
}
// Fields that are null in the source are skipped, so what the target already had stands.
void copy(Json& to, const Json& from, std::initializer_list<std::string_view> fields) {
  for (auto field : fields)
    if (!from[field].isNull()) to.set(field, from[field]);
}
// A slot outside the states the chain came with is ignored; the list never grows here.
void mark(BeikeData::Chain& chain, int slot, BeikeData::SoulState state) {
  if (slot >= 0 && size_t(slot) < chain.soulState.size()) chain.soulState[size_t(slot)] = state;
}
// Fields are set on the result, so a missing table row becomes an empty object.
Json orObject(Json row) { return row.isObject() ? row : Json::object(); }

// Counts from 1, as the ids do: 1 gives the first entry, while 0, negative numbers and those past
// the end give the fallback.
template <class T> T pick(const auto& all, int at, T otherwise) {
  return at >= 1 && at <= int(std::size(all)) ? T(all[at - 1]) : otherwise;
}

constexpr Color kWhite{255, 255, 255}, kGreen{1, 215, 36}, kBlue{0, 142, 244}, kPurple{165, 55, 235}, kRed{255, 0, 0};

}  // namespace

// Shells

Json BeikeData::record(const Json& shell) const {
  // The row comes first and the shell's own fields go over it. The picture depends on the row's
  // resourceID, so it is worked out after the merge.
  Json all = orObject(tables_.row("beikeRes", shell["soulID"].text()));
  copy(all, shell, {"soulID", "index"});
  return all.set("fileName", getFileName(all["resourceID"].whole())).set("soulInitExp", shell["exp"]);
}

const BeikeData::Chain* BeikeData::getBeikeChuanByRoleId(const std::string& role) const {
  const auto chain = chains_.find(role);
  return chain == chains_.end() ? nullptr : &chain->second;
}

// Replaces the whole chain of this role, slots and shells, if there was one.
void BeikeData::addBeikeChuan(const Json& info) {
  Chain chain{.roleID = info["roleID"].text()};
  for (auto& state : info["soulState"].items()) chain.soulState.push_back(state.whole());
  for (auto& shell : info["soulItem"].items()) chain.soulItem.push_back(record(shell));
  chains_[chain.roleID] = std::move(chain);
}

// The chain must have been added before; a shell for an unknown role is dropped. The slot's state
// and the shell list change together, as they do on removal.
void BeikeData::addBeikeChuanByInfo(const Json& shell, const std::string& role) {
  const auto chain = chains_.find(role);
  if (chain == chains_.end()) return;
  mark(chain->second, shell["index"].whole(), kFilled);
  replaceOrAdd(chain->second.soulItem, "index", record(shell));
}

Json BeikeData::getBeikeChuanByIndex(int index, const std::string& role) const {
  const Chain* chain = getBeikeChuanByRoleId(role);
  return chain ? found(chain->soulItem, has("index", index)) : Json();
}

void BeikeData::removeBeikeChuanByIndex(int index, const std::string& role) {
  const auto chain = chains_.find(role);
  if (chain == chains_.end()) return;
  std::erase_if(chain->second.soulItem, has("index", index));
  mark(chain->second, index, kEmpty);
}

void BeikeData::addBeikeCangKu(const Json& shell) { replaceOrAdd(store_, "index", record(shell)); }

// The position counts from 0 in the store and holds only until the store changes.
std::optional<std::pair<Json, size_t>> BeikeData::getBeikeCKByIndex(int index) const {
  const auto at = std::ranges::find_if(store_, has("index", index));
  if (at == store_.end()) return {};
  return std::pair(*at, size_t(at - store_.begin()));
}

void BeikeData::removeBeikeCangKuByIndex(int index) { std::erase_if(store_, has("index", index)); }

// Shells whose soulType has no rule can't be broken up and are left out. Equal yields keep the
// order of the store.
std::vector<Json> BeikeData::getDeComposeBeike() const {
  std::vector<Json> all;
  for (Json shell : store_) {
    const Json rule = tables_.row("beikeComposeRes", shell["soulType"].text());
    if (!rule.isObject()) continue;
    copy(shell, rule, {"decomposeNum", "composeNum", "buildSoulID"});
    all.push_back(std::move(shell));
  }
  std::ranges::stable_sort(all, std::greater(), [](auto& shell) { return shell["decomposeNum"].num(); });
  return all;
}

// One record for each rule, whether or not the player owns such a shell. There is no server record
// to take the experience from, so the table gives it by range and level.
std::vector<Json> BeikeData::getComposeBeike() const {
  std::vector<Json> all;
  for (auto& rule : tables_.rows("beikeComposeRes")) {
    Json shell = orObject(tables_.row("beikeRes", rule["buildSoulID"].text()));
    copy(shell, rule, {"decomposeNum", "composeNum", "buildSoulID"});
    shell.set("fileName", getFileName(shell["resourceID"].whole()))
        .set("soulInitExp", tables_.getBeikeProResByid(shell["soulRange"].whole(), shell["soulLevel"].whole()));
    all.push_back(std::move(shell));
  }
  std::ranges::stable_sort(all, std::less(), [](auto& shell) { return shell["composeNum"].num(); });
  return all;
}

// A shell with attrType1 of 1 goes before one without. Between two of a kind range decides, then
// level, then experience: range 2 at level 9 is given up before range 3 at level 1. If all are
// equal, it is b.
const Json& BeikeData::panDuanDenJi(const Json& a, const Json& b) {
  const bool plainA = a["attrType1"].num() == 1, plainB = b["attrType1"].num() == 1;
  if (plainA != plainB) return plainA ? a : b;
  const auto worth = [](const Json& shell) {
    return std::tuple(shell["soulRange"].num(), shell["soulLevel"].num(), shell["soulInitExp"].num());
  };
  return worth(a) < worth(b) ? a : b;
}

// Partners' gear

Json PartnerData::find(Lookup what, int id) const {
  // In the order of the Lookup enum, which serves as the index here; a new table needs its entry
  // at the same place in both.
  static constexpr std::string_view names[] = {
      "skill",  "skillUpgrade", "skillSpecialUpgrade", "juanzhouRes", "equipment", "equipUpgrade",
      "baoshi", "baoshiPro",    "baoshiRelation",      "shop",        "xiuxing"};
  return tables.row(names[what], std::to_string(id));
}

// Quality 1 is white and 7 red; 0 or 8 has no colour.
std::optional<Color> PartnerData::getColorforEquip(int quality) {
  static constexpr Color all[] = {kWhite, kGreen, kBlue, kPurple, {241, 238, 9}, {254, 202, 21}, kRed};
  return pick<std::optional<Color>>(all, quality, {});
}

// This scale starts at green, so id 1 here has the colour of quality 2 in getColorforEquip.
std::optional<NamedColor> PartnerData::fushiColorById(int id) {
  static const NamedColor all[] = {{"绿色", kGreen},           {"蓝色", kBlue},
                                   {"紫色", kPurple},          {"金色", {241, 238, 9}},
                                   {"暗金色", {254, 202, 30}}, {"红色", kRed}};
  return pick<std::optional<NamedColor>>(all, id, {});
}

std::optional<Color> PartnerData::getBaoshi_color_ByName(std::string_view gem) {
  static const std::map<std::string_view, Color> all{
      {"黄宝石", {254, 202, 21}},  {"绿宝石", kGreen},         {"黑曜石", {219, 220, 197}}, {"虎眼石", {255, 26, 164}},
      {"月光石", kBlue},           {"红宝石", kRed},           {"钻石", {123, 194, 204}},   {"紫宝石", kPurple},
      {"白水晶", {241, 242, 232}}, {"橙宝石", {247, 135, 30}}, {"青绿石", {16, 198, 170}}};
  const auto color = all.find(gem);
  return color == all.end() ? std::nullopt : std::optional(color->second);
}

// The gem's row names the id to describe, its own or the next one's; 0 there gives the fixed
// yellow text. Otherwise a level of 3 and the name 红宝石 make "3级红宝石" in red. The colour is looked
// up by the bare name, before the level is put in front, and an unknown name is white.
NamedColor PartnerData::getBaoshi_Des_ById(int id, Which which) const {
  const int told = find(gem, id)[which == Which::itself ? "baoshiID" : "nextID"].whole();
  if (!told) return {"无极", {255, 255, 0}};
  const Json row = find(gem, told);
  const auto name = row["baoshiName"].text();
  return {row["baoshiLevel"].text() + "级" + name, getBaoshi_color_ByName(name).value_or(kWhite)};
}

NamedColor PartnerData::getBaoshi_Des_ByName(const std::string& gem) {
  return {"一级" + gem, getBaoshi_color_ByName(gem).value_or(kWhite)};
}

// The ids of neighbouring types lie 12 apart: type 1 gives 31100001, type 2 gives 31100013 and
// type 11 gives 31100121.
std::string PartnerData::getBaoshiId_by_Type(int type) {
  return type >= 1 && type <= 11 ? std::to_string(31100001 + 12 * (type - 1)) : "";
}
int PartnerData::getBaoshiLevel1_Png_type(int type) { return type >= 1 && type <= 11 ? 45000120 + 12 * (type - 1) : 0; }

// The empty entries hold the places of 2, 9 and 10, so that the later numbers keep their words; 11
// is 战魂碎片.
std::string PartnerData::getTypeStr(int reward) {
  static constexpr const char* all[] = {"晶币", "",     "元宝", "道具", "装备",     "声望",
                                        "体力", "战功", "",     "",     "战魂碎片", "神符"};
  return pick<std::string>(all, reward, "");
}

// Steps 1 to 6 have their own edge, and any other number, 0 included, gets the red one. Step 4
// gives "#icon_edge_purple.png".
std::string PartnerData::getSkillbkgByJie(int step) {
  static constexpr const char* all[] = {"white", "green", "blue", "purple", "golden", "dark_golden"};
  return fmt::format("#icon_edge_{}.png", pick<std::string>(all, step, "red"));
}

// Partners

Json PartnerListData::getInfo(const Json& info) const {
  Json partner = orObject(tables_.row("partner", info["partnerID"].text()));
  copy(partner, info,
       {"partnerID", "status", "roleID", "skillLevel", "exp", "level", "HP", "physical_attack", "skill_attack",
        "physical_defense", "skill_defense", "attack", "sunder_armor_attack", "crit", "crit_value", "intelligence",
        "sunder_armor_defense"});
  return partner.set("score", std::min(info["score"].num(), partner["relationNeed"].num()));
}

void PartnerListData::setPartListInfo(const std::vector<Json>& infos) {
  partners_.clear();
  for (auto& info : infos) partners_.push_back(getInfo(info));
}

Json PartnerListData::getPartnerInfo(const std::string& role) const { return found(partners_, named("roleID", role)); }

std::vector<Json> PartnerListData::getPartnerYiZhaoMu(bool all) const {
  auto list = partners_;
  // Status 5 always stays in, status 4 only when all are asked for.
  std::erase_if(list, [all](auto& one) { return one["status"].num() != 5 && !(all && one["status"].num() == 4); });
  return list;
}
// Goes by the type field and not by the status; a partner without a type is left out.
std::vector<Json> PartnerListData::getPartnerWeiZhaoMu() const {
  auto list = partners_;
  std::erase_if(list, [](auto& one) { return one["type"].isNull() || one["type"].num() != 0; });
  return list;
}

void PartnerListData::updatePartInfo(const Json& info, Update kind) {
  // The messages spell the key differently: full records carry roleID, the smaller ones roleId.
  const auto key = kind == Update::whole ? "roleID" : "roleId";
  const auto at = std::ranges::find_if(partners_, named("roleID", info[key].text()));
  if (at == partners_.end()) return;
  switch (kind) {
    // Built anew from the row, so a field this message lacks falls back to the table's value and
    // not to the one held before.
    case Update::whole: *at = getInfo(info); break;
    case Update::score: at->set("score", std::min(info["score"].num(), (*at)["relationNeed"].num())); break;
    case Update::status: at->set("status", info["status"]); break;
    case Update::dismissed: at->set("status", info["status"]).set("score", 0); break;
  }
}

// Takes the partner's growth back: level, experience and score to 0, the skill to level 1. The
// last step then reads the starting values of five fields from the row, found by the partnerID
// that the record still holds.
void PartnerListData::updateInfoAfterDown(const Json& info) {
  const auto at = std::ranges::find_if(partners_, named("roleID", info["roleId"].text()));
  if (at == partners_.end()) return;
  at->set("status", info["status"]).set("score", 0).set("level", 0).set("exp", 0).set("skillLevel", 1);
  copy(*at, tables_.row("partner", (*at)["partnerID"].text()), {"HP", "attack", "hpLevel", "quick", "iq"});
}

// A sorted copy; the stored order stays. The position is negated, so high positions come first,
// and within one the smaller item_id: positions 1, 3, 3 with ids 7, 9, 8 come out as 8, 9, 7.
std::vector<Json> PartnerListData::getEquipByUid(const std::string& uid) const {
  const auto list = equips_.find(uid);
  if (list == equips_.end()) return {};
  auto all = list->second;
  std::ranges::stable_sort(all, std::less(),
                           [](auto& one) { return std::pair(-one["equip_position"].num(), one["item_id"].num()); });
  return all;
}
Json PartnerListData::getEquipInfo(const std::string& uid, int item) const {
  return found(getEquipByUid(uid), has("item_id", item));
}
// A position holds one piece, so new gear pushes out what was there. The first piece for a uid
// also creates its list.
void PartnerListData::addEqu(const Json& equip, const std::string& uid) {
  replaceOrAdd(equips_[uid], "equip_position", equip);
}
// For an unknown uid this leaves an empty list behind, which getEquiplist() then shows.
void PartnerListData::removeEqu(int position, const std::string& uid) {
  std::erase_if(equips_[uid], has("equip_position", position));
}

std::vector<Json> PartnerListData::getSkillByUid(const std::string& uid) const {
  const auto list = skills_.find(uid);
  return list == skills_.end() ? std::vector<Json>{} : list->second;
}
Json PartnerListData::getSkillInfo(const std::string& uid, int skill) const {
  return found(getSkillByUid(uid), has("skillId", skill));
}
// Only the level is taken over; a skill that isn't in the list is not added.
void PartnerListData::updateSkillInfo(const Json& info, const std::string& uid) {
  for (auto& skill : skills_[uid])
    if (skill["skillId"].num() == info["skillId"].num()) skill.set("skillLevel", info["skillLevel"]);
}

// The bag and the queue

std::optional<int> BagData::removeItemByindex(int index) {
  const auto at = std::ranges::find_if(items_, has("index", index));
  if (at == items_.end()) return {};
  items_.erase(at);
  return index;
}
// An item the bag doesn't hold is ignored; new ones come in through addItem.
void BagData::updateItem(const Json& item) {
  const auto at = std::ranges::find_if(items_, has("index", item["index"].num()));
  if (at != items_.end()) *at = item;
}
// Stacks aren't summed: entries of 5 and then 3 give 3, and none gives 0.
int BagData::quantity(int id) const {
  int count = 0;
  for (auto& item : items_)
    if (item["tid"].num() == id) count = item["quantity"].whole();
  return count;
}

std::optional<Json> GgCenter::shift() {
  if (items_.empty()) return {};
  // Moved out before pop_front() destroys the element.
  Json first = std::move(items_.front());
  items_.pop_front();
  return first;
}

}  // namespace legacy
