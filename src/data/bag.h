// Lists of the server's records. A record is one shared object: whoever holds it sees what becomes of it.
#pragma once
#include "messages_fwd.h"
#include "pch.h"

template <class T> using Records = std::vector<std::shared_ptr<T>>;

// One of the player's bags, in the server's order; `loaded` tells an empty bag from one that hasn't come yet.
template <class T> class Bag : public Records<T> {
 public:
  Bag() = default;
  Bag(const google::protobuf::RepeatedPtrField<T>& records) : loaded(true) {
    this->reserve(size_t(records.size()));
    for (const T& record : records) this->push_back(std::make_shared<T>(record));
  }
  std::shared_ptr<T> find(std::string_view uid) const;   // nullptr: no such record
  std::shared_ptr<T> find(int id) const;                 // the first one of this table id
  bool loaded = false;
};

using CardBag = Bag<OneCardItem>;
