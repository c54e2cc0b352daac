// Models of features that are gone: shell chains, partners with their gems, an item bag, a queue of notices. Records
// are as the server sent them, filled up from tables.
#pragma once
#include "geometry.h"
#include "old_tables.h"

namespace legacy {

// Shells lie in three separate places: the chains by role, the bag by slot and the store as a
// plain list. Each one passes through record() on its way in, so all three hold the same kind of
// filled-up record. Moving a shell between them takes a removal here and an addition there.
class BeikeData {
 public:
  // The numbers are those found in the server's soulState. Other values are kept as they came,
  // since only putting in and taking out a shell writes these two.
  enum SoulState { kEmpty = 2, kFilled = 3 };
  struct Chain {
    std::string roleID;
    std::vector<int> soulState;  // of each slot
    // In order of arrival, not by slot; a shell's slot is its index field, which also counts from
    // 0 into soulState.
    std::vector<Json> soulItem;
  };
  explicit BeikeData(const OldTables& tables) : tables_(tables) {}

  // Null for an unknown role. The pointer stays good while this object lives, since no chain is
  // ever erased, but addBeikeChuan() replaces what it points to.
  const Chain* getBeikeChuanByRoleId(const std::string& role) const;
  void addBeikeChuan(const Json& chain);
  void addBeikeChuanByInfo(const Json& shell, const std::string& role);
  Json getBeikeChuanByIndex(int index, const std::string& role) const;
  void removeBeikeChuanByIndex(int index, const std::string& role);

  const std::map<int, Json>& getBeikeBeiBao() const { return bag_; }  // by slot, from 1
  // Adds to what is there, so a full new list needs clearBeiBao() first, or slots missing from it
  // keep their old shells.
  void setBeikeBeiBao(const std::vector<Json>& shells) {
    for (auto& shell : shells) addBeikeBeiBao(shell);
  }
  // The server counts slots from 0 and the map from 1: index 0 lies under key 1. Removal takes the
  // server's index and shifts it the same way.
  void addBeikeBeiBao(const Json& shell) { bag_[shell["index"].whole() + 1] = record(shell); }
  void removeBeikeBeiBaoByIndex(int index) { bag_.erase(index + 1); }
  void clearBeiBao() { bag_.clear(); }

  const std::vector<Json>& getBeikeCangKu() const { return store_; }
  // Merges by index, as with the bag; clearCangKu() has to come first when the list is to replace
  // the store.
  void setBeikeCangKu(const std::vector<Json>& shells) {
    for (auto& shell : shells) addBeikeCangKu(shell);
  }
  void addBeikeCangKu(const Json& shell);
  std::optional<std::pair<Json, size_t>> getBeikeCKByIndex(int index) const;  // and where it lies
  void removeBeikeCangKuByIndex(int index);
  void clearCangKu() { store_.clear(); }

  std::vector<Json> getDeComposeBeike() const;                    // of the store, what breaks into the most first
  std::vector<Json> getComposeBeike() const;                      // all that can be made, the cheapest first
  // Returns a reference to one of its arguments, so both must outlive the use of the result.
  static const Json& panDuanDenJi(const Json& a, const Json& b);  // the one to give up
  static std::string getFileName(int resource) { return fmt::format("icon/beike/beikeIcon_{}.png", resource); }

 private:
  Json record(const Json& shell) const;
  // Only a reference: the tables must outlive this object.
  const OldTables& tables_;
  std::map<std::string, Chain> chains_;
  std::map<int, Json> bag_;
  std::vector<Json> store_;
};

// What is told of partners' gear and gems.
struct NamedColor {
  std::string name;
  Color color;
  bool operator==(const NamedColor&) const = default;
};
// Holds no records of its own. The static methods answer from fixed lists and formulas, the others
// from the tables, which must outlive it.
struct PartnerData {
  const OldTables& tables;
  // The order counts: find() uses the value as an index into its list of table names.
  enum Lookup {
    skill,
    skillUpgrade,
    skillSpecialUpgrade,
    gemBuild,
    equipment,
    equipmentUpgrade,
    gem,
    gemProperty,
    gemRelation,
    shop,
    gift
  };
  Json find(Lookup what, int id) const;

  static std::optional<Color> getColorforEquip(int quality);
  static std::optional<NamedColor> fushiColorById(int id);
  static std::optional<Color> getBaoshi_color_ByName(std::string_view gem);
  enum class Which { itself = 1, next = 2 };
  NamedColor getBaoshi_Des_ById(int gem, Which which) const;
  static NamedColor getBaoshi_Des_ByName(const std::string& gem);
  // As text, and empty for a type outside 1 to 11.
  static std::string getBaoshiId_by_Type(int type);
  static int getBaoshiLevel1_Png_type(int type);  // the item whose icon it has; 0: none
  static std::string getPng_Level(int n) { return fmt::format("equ_{}.png", n); }
  static std::string getPng_Num(int n) { return fmt::format("bao_{}.png", n); }
  static std::string getMake_Png_Level(int n) { return fmt::format("makebao_1_{}.png", n); }
  static std::string getMake_Png_Num(int n) { return fmt::format("makebao_{}.png", n); }
  static std::string getNameLevel_Quality_id() { return "等级"; }
  static std::string getTypeStr(int reward);
  static std::string getSkillbkgByJie(int step);
};

// The partners are one list of filled-up records, while gear and skills are kept by uid just as
// they were handed in. The two sides aren't tied together: replacing the partner list leaves gear
// and skills as they are.
class PartnerListData {
 public:
  explicit PartnerListData(const OldTables& tables) : tables_(tables) {}
  void setPartListInfo(const std::vector<Json>& infos);
  Json getInfo(const Json& info) const;
  const std::vector<Json>& getPartListInfo() const { return partners_; }
  Json getPartnerInfo(const std::string& role) const;
  std::vector<Json> getPartnerYiZhaoMu(bool all) const;  // recruited ones; not all: those who are with the captain
  size_t zhaoMuPartnerCount() const { return getPartnerYiZhaoMu(true).size(); }
  std::vector<Json> getPartnerWeiZhaoMu() const;
  // Whole rebuilds the record, score and status change that one field, and dismissed sets the
  // status and clears the score.
  enum class Update { whole, score, status, dismissed };
  void updatePartInfo(const Json& info, Update kind);
  void updateInfoAfterDown(const Json& info);

  // Replaces the whole list of this uid without looking for two pieces in one position; addEqu()
  // and removeEqu() change it piece by piece.
  void addEquip(std::vector<Json> list, const std::string& uid) { equips_[uid] = std::move(list); }
  std::vector<Json> getEquipByUid(const std::string& uid) const;
  Json getEquipInfo(const std::string& uid, int item) const;
  const std::map<std::string, std::vector<Json>>& getEquiplist() const { return equips_; }
  void addEqu(const Json& equip, const std::string& uid);
  void removeEqu(int position, const std::string& uid);

  void setSkillInfo(std::vector<Json> list, const std::string& uid) { skills_[uid] = std::move(list); }
  std::vector<Json> getSkillByUid(const std::string& uid) const;
  void removeSkillInfo(const std::string& uid) { skills_.erase(uid); }
  Json getSkillInfo(const std::string& uid, int skill) const;
  void updateSkillInfo(const Json& info, const std::string& uid);

 private:
  const OldTables& tables_;
  // Each went through getInfo(), so relationNeed is at hand when a later score has to be capped.
  std::vector<Json> partners_;
  std::map<std::string, std::vector<Json>> equips_, skills_;
};

// Items are told apart by their index field, not by their place in the list. Nothing checks that
// it is unique when items are added, and both removal and update reach only the first match.
class BagData {
 public:
  void init(std::vector<Json> items) { items_ = std::move(items); }
  const std::vector<Json>& getBagData() const { return items_; }
  size_t count() const { return items_.size(); }
  void addItem(Json item) { items_.push_back(std::move(item)); }
  std::optional<int> removeItemByindex(int index);
  void updateItem(const Json& item);
  int quantity(int id) const;  // of the last entry with this `tid`

 private:
  std::vector<Json> items_;
};

// First in, first out.
class GgCenter {
 public:
  void push(Json item) { items_.push_back(std::move(item)); }
  std::optional<Json> shift();
  // A look at those still waiting, the oldest in front, without taking any out.
  const std::deque<Json>& data() const { return items_; }

 private:
  std::deque<Json> items_;
};

struct PlayerData {
  std::string uid, resId, line;
};
struct ZhuanbeiliData {
  Json baoxiang_return_time;
};

}  // namespace legacy
