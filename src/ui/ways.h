// The ways to the rooms' screens, from wherever the player is: a button, a task, the bars of the pages.
//   goTo(kCCB_PvpItem);
// How one comes there, and from which level on, is said beside the screen. Without a word it just opens.
//   const RegisterWay way{kCCB_PvpItem, asks<ArenaQueryRequestMessage>, systemLevel};
#pragma once
#include "client.h"
#include "gates.h"
#include "key.h"

class Button;

void goTo(Key way);
int opensAt(Key way);                        // the level; 0: it is open to all, kNoLevel: to nobody yet
void dimUntilOpen(Button& button, Key way);  // its sign, if it is a building

struct Way {
  void (*go)(Key way);
  int (*level)(std::string_view way) = nullptr;
};
std::map<Key, Way>& ways();
struct RegisterWay {
  RegisterWay(Key key, void (*go)(Key), int (*level)(std::string_view) = nullptr);
};

void opens(Key panel);
void opensBigPage(Key page);  // in place of all others, with this bar at the top
void opensSmallPage(Key page);
template <class Request> void asks(Key) { client().send(Request()); }  // the answer opens the screen
