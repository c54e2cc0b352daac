// A tap on an icon shows what the thing is.
//   addClickEventForIcon(*icon.node, {.id = award.id, .quality = award.color});
#pragma once
#include "game_ui.h"
#include "thing_ids.h"

struct ItemTap {
  int id = 0;
  int quality = 0, stage = 0;  // of heroes
  bool hideTalent = false;
};
void addClickEventForIcon(Node& node, const ItemTap& item);  // lists still scroll under it

// The rooms of the detail screens say what opens, by its kind. An open one makes room.
//   const RegisterItemDetail<PropPanel> things(thing::item, [](PropPanel& panel, auto& tap) { panel.show(tap.id); });
std::map<int, std::function<void(const ItemTap&)>>& itemDetails();
void enrolItemDetail(int kind, std::function<void(const ItemTap&)> show);

template <class Panel> struct RegisterItemDetail {
  RegisterItemDetail(int kind, void (*show)(Panel&, const ItemTap&)) {
    enrolItemDetail(kind, [show](const ItemTap& item) {
      gameUI().removeNow(Panel::key);
      show(gameUI().add<Panel>(), item);
    });
  }
};
