// Lists in messages that a player keeps: find(items, &ItemInfo::itemid, 10300001) is one of them, or nullptr.
#pragma once
#include "pch.h"

namespace practice {

template <class T, class Get, class Value>
T* find(google::protobuf::RepeatedPtrField<T>* list, Get get, const Value& value) {
  auto found = std::find_if(list->begin(), list->end(), [&](const T& one) { return (one.*get)() == value; });
  return found == list->end() ? nullptr : &*found;
}

template <class T> void erase(google::protobuf::RepeatedPtrField<T>* list, const T& one) {
  for (auto at = list->begin(); at != list->end(); ++at)
    if (&*at == &one) return void(list->erase(at));
}

template <class T> void eraseIf(google::protobuf::RepeatedPtrField<T>* list, auto&& rule) {
  list->erase(std::remove_if(list->begin(), list->end(), rule), list->end());
}

// A list that stops growing: logs, reports, chats. The newest come last.
template <class T> void keepLast(google::protobuf::RepeatedPtrField<T>* list, int most) {
  if (list->size() > most) list->DeleteSubrange(0, list->size() - most);
}

}  // namespace practice
