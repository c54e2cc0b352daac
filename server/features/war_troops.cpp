// Who fights in the country war: troops of the player's, of other captains', and the cities' guards.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "lists.h"
#include "war.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice::war {
namespace {

constexpr int kGeneral = 5;                   // its slot
constexpr int kRecovery = 1800;               // seconds until a beaten general leads again
constexpr int kSoldierQuality = 2;

// A troop's id is its general's, and his card's behind it.
std::string generalOf(const std::string& fID) { return fID.substr(0, fID.rfind('_')); }

void revive(Player& player, int card) {
  auto& dead = *barracks(player).mutable_deadcards();
  if (auto* one = find(&dead, &own::BagCardState::carduid, std::to_string(card))) erase(&dead, *one);
  barracksChanged(player);
}
const Countdown recovery{"revival", revive};

own::FormationStruct* ownTroop(Player& player, const std::string& fID) {
  return find(barracks(player).mutable_zhenrongs(), &own::FormationStruct::fid, fID);
}

Troop copyOf(const own::FormationStruct& one) {
  Troop troop;
  troop.set_fid(one.fid()), troop.set_playeruid(one.playeruid()), troop.set_cardid(one.cardid()), troop.set_name(one.name());
  troop.set_stage(one.stage()), troop.set_cardlevel(one.cardlevel()), troop.set_sparcolor(one.sparcolor());
  return troop;
}

std::vector<Stranger> ownCrew(Player& player, const std::string& fID) {
  std::vector<Stranger> crew;
  auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
  if (auto* general = find(&cards, &OneCardItem::carduid, generalOf(fID)))
    crew.push_back({general->cardid(), kGeneral, general->cardlevel(), general->colorid(), 0, general->stage()});
  const int level = std::max(1, player.role().level());
  for (auto& one : barracks(player).soliders())
    if (one.fid() == fID) crew.push_back({one.cardid(), one.cardpos(), level, kSoldierQuality, 0, one.stage()});
  return crew;
}

ProduceQueryResultMessage tellBarracks(const ProduceQueryRequestMessage&, Player& player) {
  auto told = barracks(player);
  for (auto& dead : *told.mutable_deadcards()) dead.set_resttime(recovery.left(player, std::atoi(dead.carduid().c_str())));
  return told;
}

const Answers registered{tellBarracks, asKept<QueryHallFormationRequestMessage>};

// "troop 10000010": a troop led by this hero, with five soldiers, ready at home.
const Command troop{"troop", [](Player& player, std::istream& words) {
  int id = 0;
  words >> id;
  auto* general = find(player.of<CardBagQueryResultMessage>().mutable_cards(), &OneCardItem::cardid, id);
  if (!general) return;
  auto& one = *barracks(player).add_zhenrongs();
  one.set_fid(fmt::format("{}_{}", general->carduid(), id)), one.set_cardid(id), one.set_state(own::HOME);
  one.set_playeruid(player.role().playeruid()), one.set_name(player.role().playername());
  one.set_cardlevel(general->cardlevel()), one.set_stage(general->stage());
  for (int slot : {1, 2, 3, 4, 6}) {
    auto& soldier = *barracks(player).add_soliders();
    soldier.set_carduid(player.newUid()), soldier.set_cardid(10000032), soldier.set_fid(one.fid()), soldier.set_cardpos(slot);
    soldier.set_cardname(player.world.tables.row("cardInfo", 10000032).text("cardName"));
  }
  barracksChanged(player);
}};

}  // namespace

ProduceQueryResultMessage& barracks(Player& player) { return player.of<ProduceQueryResultMessage>(); }
void barracksChanged(Player& player) { player.push(tellBarracks({}, player)); }
Troops& hall(Player& player) { return *player.of<QueryHallFormationResultMessage>().mutable_formations(); }
bool isOwn(Player& player, const Troop& troop) { return !troop.playeruid().empty() && troop.playeruid() == player.role().playeruid(); }

std::vector<Stranger> crewOf(Player& player, const Troop& troop) {
  if (isOwn(player, troop)) return ownCrew(player, troop.fid());
  if (troop.playeruid().empty()) return escorted(troop.cardid(), troop.cardlevel(), 5);
  return captain(player, troop.playeruid()).crew;
}

std::vector<Troop> captainsOf(Player& player, int country, int count) {
  auto members = membersOf(player, country);   // of about the player's level, so that he can hold his own
  const int level = player.role().level();
  std::ranges::stable_sort(members, {}, [level](auto* one) { return std::abs(one->level - level); });
  members.resize(std::min(members.size(), size_t(12)));
  std::vector<Troop> chosen;
  while (int(chosen.size()) < count && !members.empty()) {
    const auto at = members.begin() + player.roll(int(members.size()));
    auto& troop = chosen.emplace_back();
    troop.set_fid(fmt::format("{}_{}", (*at)->uid, (*at)->headCardID)), troop.set_playeruid((*at)->uid);
    troop.set_cardid((*at)->headCardID), troop.set_name((*at)->name), troop.set_cardlevel((*at)->level);
    members.erase(at);
  }
  return chosen;
}

std::vector<Troop> muster(Player& player, const google::protobuf::RepeatedPtrField<std::string>& ids) {
  std::vector<Troop> troops;
  for (auto& id : ids) {
    auto* waiting = commands(player) ? find(&hall(player), &Troop::fid, id) : nullptr;
    auto* ready = ownTroop(player, id);
    if (ready && ready->state() != own::HOME) ready = nullptr;
    if (!waiting && !ready) throw Refused{"这支部队不能出战"};
    if (std::ranges::find(troops, id, &Troop::fid) == troops.end()) troops.push_back(waiting ? *waiting : copyOf(*ready));
  }
  for (auto& one : troops)
    if (auto* waiting = find(&hall(player), &Troop::fid, one.fid())) erase(&hall(player), *waiting);
  return troops;
}

void place(Player& player, const Troop& troop, Place where) {
  auto* one = isOwn(player, troop) ? ownTroop(player, troop.fid()) : nullptr;
  if (!one || one->state() == where) return;
  one->set_state(where);
  barracksChanged(player);
}

void fall(Player& player, const Troop& troop) {
  auto* one = isOwn(player, troop) ? ownTroop(player, troop.fid()) : nullptr;
  if (!one) return;
  auto& home = barracks(player);
  const std::string fID = troop.fid(), general = generalOf(fID);
  auto& soldiers = *home.mutable_soliders();
  soldiers.erase(std::remove_if(soldiers.begin(), soldiers.end(), [&](auto& soldier) { return soldier.fid() == fID; }), soldiers.end());
  erase(home.mutable_zhenrongs(), *one);
  home.add_deadcards()->set_carduid(general);
  recovery.start(player, kRecovery, std::atoi(general.c_str()));
  barracksChanged(player);
}

}  // namespace practice::war
