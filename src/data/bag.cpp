#include "bag.h"

#include "equip.pb.h"
#include "item.pb.h"
#include "zhenrong.pb.h"

namespace {

const std::string& uidOf(const OneCardItem& card) { return card.carduid(); }
const std::string& uidOf(const EquipItem& equip) { return equip.equipuid(); }
const std::string& uidOf(const ItemInfo& item) { return item.itemuid(); }

int idOf(const OneCardItem& card) { return card.cardid(); }
int idOf(const OneCardSuipianItem& suipian) { return suipian.cardsuipianid(); }
int idOf(const EquipItem& equip) { return equip.equipid(); }
int idOf(const EquipSuipian& suipian) { return suipian.equipsuipianid(); }
int idOf(const ItemInfo& item) { return item.itemid(); }

// The key by which the server names a record. Fragments have no UID, so it is their id.
template <class T> auto keyOf(const T& record) {
  if constexpr (requires { uidOf(record); }) return uidOf(record);
  else return idOf(record);
}

template <class T> std::shared_ptr<T> first(const Records<T>& records, auto&& matches) {
  const auto found = std::ranges::find_if(records, [&](const auto& record) { return matches(*record); });
  return found == records.end() ? nullptr : *found;
}

// Screens hold a record and see its changes, so it is changed in place. Only a hero is replaced by a new record: a draw
// compares him with what he was before.
template <class T> std::shared_ptr<T> renewed(const std::shared_ptr<T>& mine, const T& now) {
  if (std::is_same_v<T, OneCardItem>) return std::make_shared<T>(now);
  *mine = now;
  return mine;
}

}  // namespace

template <class T> std::shared_ptr<T> Bag<T>::find(std::string_view uid) const {
  return first(*this, [uid](const T& record) { return uidOf(record) == uid; });
}

template <class T> std::shared_ptr<T> Bag<T>::find(int id) const {
  return first(*this, [id](const T& record) { return idOf(record) == id; });
}

template <class T> std::optional<size_t> Bag<T>::apply(BagChange change, const T& record, Replace where) {
  if (change == BagChange::add) {
    this->push_back(std::make_shared<T>(record));
    return {};
  }
  const auto last = std::find_if(this->rbegin(), this->rend(), [&](auto& one) { return keyOf(*one) == keyOf(record); });
  if (last == this->rend()) return {};
  const auto at = std::next(last).base();
  const size_t place = size_t(at - this->begin());
  if (change == BagChange::del) {
    this->erase(at);
    return place;
  }
  if (change != BagChange::update) return {};
  *at = renewed(*at, record);
  if (where == Replace::atEnd) std::rotate(at, std::next(at), this->end());
  return {};
}

template std::shared_ptr<OneCardItem> Bag<OneCardItem>::find(std::string_view) const;
template std::shared_ptr<EquipItem> Bag<EquipItem>::find(std::string_view) const;
template std::shared_ptr<ItemInfo> Bag<ItemInfo>::find(std::string_view) const;
template std::shared_ptr<OneCardItem> Bag<OneCardItem>::find(int) const;
template std::shared_ptr<OneCardSuipianItem> Bag<OneCardSuipianItem>::find(int) const;
template std::shared_ptr<EquipItem> Bag<EquipItem>::find(int) const;
template std::shared_ptr<EquipSuipian> Bag<EquipSuipian>::find(int) const;
template std::shared_ptr<ItemInfo> Bag<ItemInfo>::find(int) const;

template std::optional<size_t> Bag<OneCardItem>::apply(BagChange, const OneCardItem&, Replace);
template std::optional<size_t> Bag<OneCardSuipianItem>::apply(BagChange, const OneCardSuipianItem&, Replace);
template std::optional<size_t> Bag<EquipItem>::apply(BagChange, const EquipItem&, Replace);
template std::optional<size_t> Bag<EquipSuipian>::apply(BagChange, const EquipSuipian&, Replace);
template std::optional<size_t> Bag<ItemInfo>::apply(BagChange, const ItemInfo&, Replace);
