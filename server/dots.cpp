#include "dots.h"
#include "answers.h"
#include "days.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

enum { said_nothing = 0, shown = 1, hidden = 2 };  // of modules

// The modules and their states are two lists that belong together. True: the state has changed.
bool keep(auto* names, auto* states, const auto& name, int state) {
  const int at = int(std::find(names->begin(), names->end(), name) - names->begin());
  if (at == names->size()) {
    *names->Add() = name;
    states->Add(said_nothing);
  }
  return std::exchange(*states->Mutable(at), state) != state;
}

std::multimap<guide_pb::GuideRedModule, bool (*)(Player&)>& rules() {
  static std::multimap<guide_pb::GuideRedModule, bool (*)(Player&)> all;
  return all;
}

std::vector<HeroDots (*)(Player&, const OneCardItem&)>& heroRules() {
  static std::vector<HeroDots (*)(Player&, const OneCardItem&)> all;
  return all;
}

// A rule may ask for something that the player hasn't got, his guild for example.
bool holds(bool (*waits)(Player&), Player& player) {
  try {
    return waits(player);
  } catch (const Refused&) {
    return false;
  }
}

const Unasked timesPass{refreshDots};

GuideRedResultMessage query(const GuideRedRequestMessage&, Player& player) {
  refreshDots(player);
  return player.of<GuideRedResultMessage>();
}
const Answers registered{query};

// "dot mail on"
const Command dot("dot", [](Player& player, std::istream& words) {
  std::string name, on;
  words >> name >> on;
  guide_pb::GuideRedModule module;
  if (!guide_pb::GuideRedModule_Parse(name, &module)) throw std::invalid_argument("no such red dot: " + name);
  setRedDot(player, module, on != "off");
});

}  // namespace

void setRedDot(Player& player, guide_pb::GuideRedModule module, bool on) {
  auto& dots = player.of<GuideRedResultMessage>();
  if (!keep(dots.mutable_modules(), dots.mutable_red(), int(module), on ? shown : hidden)) return;
  GuideRedResultMessage change;
  change.add_modules(module);
  change.add_red(on ? shown : hidden);
  player.push(change);
}

Dot::Dot(guide_pb::GuideRedModule module, bool (*waits)(Player&)) { rules().emplace(module, waits); }
HeroDot::HeroDot(HeroDots (*waits)(Player&, const OneCardItem&)) { heroRules().push_back(waits); }

void refreshDots(Player& player) {
  if (!player.exists()) return;
  std::map<guide_pb::GuideRedModule, bool> lit;
  for (auto& [module, waits] : rules()) lit[module] = lit[module] || holds(waits, player);
  for (auto& [module, on] : lit) setRedDot(player, module, on);
  for (auto& card : player.of<CardBagQueryResultMessage>().cards())
    for (auto waits : heroRules()) setRedDots(player, card, waits(player, card));
}

void setRedDots(Player& player, const OneCardItem& card, const HeroDots& his) {
  constexpr int hungry = 4;  // soup for a hero shows in the list of heroes, not on his pages
  auto& dots = player.of<GuideRedResultMessage>();
  const int grows = his.canRise + 2 * his.hasTalentToChoose, state = grows ? grows : his.isHungry ? hungry : 0;
  if (!keep(dots.mutable_carduid(), dots.mutable_cardredstate(), card.carduid(), state)) return;
  GuideRedResultMessage change;
  change.add_carduid(card.carduid());
  change.add_cardredstate(state);
  player.push(change);
}

}  // namespace practice
