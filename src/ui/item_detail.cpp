/*
 * Maps kinds of things to the functions that show their details; a tap looks its kind up, and a
 * kind without an entry does nothing.
 */
#include "item_detail.h"

#include "registry.h"
#include "tap.h"

// Made on first use, so that registration objects in other files can enrol during start-up in
// whatever order they are built.
std::map<int, std::function<void(const ItemTap&)>>& itemDetails() {
  static std::map<int, std::function<void(const ItemTap&)>> details;
  return details;
}

void enrolItemDetail(int kind, std::function<void(const ItemTap&)> show) {
  enrol(itemDetails(), kind, std::move(show));
}

void addClickEventForIcon(Node& node, const ItemTap& item) {
  onTap(node, [item] {
    if (auto at = itemDetails().find(kindOf(item.id)); at != itemDetails().end()) at->second(item);
  });
}
