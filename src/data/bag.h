// Lists of the server's records. A record is one shared object: whoever holds it sees what becomes of it.
#pragma once
#include "model_fwd.h"
#include "pch.h"

template <class T> using Records = std::vector<std::shared_ptr<T>>;

enum class BagChange { add = 0, del = 1, update = 2 };  // as the messages count them
enum class Replace { inPlace, atEnd };

// One of the player's bags, in the server's order. `loaded` tells whether all of it is known: news of one record says
// nothing about the others.
template <class T> class Bag : public Records<T> {
 public:
  Bag() = default;
  Bag(const google::protobuf::RepeatedPtrField<T>& records) : loaded(true) {
    this->reserve(size_t(records.size()));
    for (const T& record : records) this->push_back(std::make_shared<T>(record));
  }
  std::shared_ptr<T> find(std::string_view uid) const;  // nullptr: no such record
  std::shared_ptr<T> find(int id) const;                // the first one of this table id
  bool loaded = false;

  // Adds, removes or replaces one record, as the server says. If several have its key, the last one is meant; if none
  // has, nothing changes. Returns the place of a removed record.
  std::optional<size_t> apply(BagChange change, const T& record, Replace where = Replace::inPlace);
};

using CardBag = Bag<OneCardItem>;
