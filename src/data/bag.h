// Lists of the server's records. A record is one shared object: whoever holds it sees what becomes of it.
#pragma once
#include "model_fwd.h"
#include "pch.h"

template <class T> using Records = std::vector<std::shared_ptr<T>>;

enum class BagChange { add = 0, del = 1, update = 2 };  // as the messages count them
enum class Replace { inPlace, atEnd };

// One of the player's bags, in the server's order; `loaded` tells an empty bag from one that hasn't come yet.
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

  // A push changes one record: of several with its key the last. It adds at the end, takes out, or replaces, in place
  // or at the end; a key that nobody has changes nothing. Gives the place of a record taken out.
  std::optional<size_t> apply(BagChange change, const T& record, Replace where = Replace::inPlace);
};

using CardBag = Bag<OneCardItem>;
