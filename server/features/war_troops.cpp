// Who fights in the country war: troops of the player's, of other captains', and the cities' guards.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "goods.h"
#include "lists.h"
#include "strength.h"
#include "war.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice::war {
namespace {

constexpr int kGeneral = 5, kSlots = 6;  // its slot, and all
constexpr int kRecovery = 1800;          // seconds until a beaten general leads again
constexpr size_t kPeers = 8;             // captains of a country whom the player meets
// What other captains' guilds have learnt: a rank of each technology every few levels.
constexpr int kFirstLevel = 35, kLevelsARank = 5, kRanks = 5, kPercentARank = 4;

// A troop's id is its general's, and his card's behind it.
std::string generalOf(const std::string& fID) { return fID.substr(0, fID.rfind('_')); }

// The deadline knows the hero by his uid as a number, and the list by the same uid as text.
void revive(Player& player, int card) {
  auto& dead = *barracks(player).mutable_deadcards();
  if (auto* one = find(&dead, &own::BagCardState::carduid, std::to_string(card))) erase(&dead, *one);
  barracksChanged(player);
}
const Deadline recovery{"revival", revive};

// Null if the player has no such troop. Otherwise it points into the barracks, so what is set
// through it is stored.
own::FormationStruct* kept(Player& player, const std::string& fID) {
  return find(barracks(player).mutable_zhenrongs(), &own::FormationStruct::fid, fID);
}

void describe(Player& player, const OneCardItem& general, own::FormationStruct& troop) {
  // Hero 57 with card 10000010 gives 57_10000010, and generalOf gets the 57 back from it. A troop
  // that gets another leader therefore gets another id.
  troop.set_fid(fmt::format("{}_{}", general.carduid(), general.cardid()));
  troop.set_cardid(general.cardid());
  troop.set_state(own::HOME);
  troop.set_playeruid(player.role().playeruid());
  troop.set_name(player.role().playername());
  troop.set_cardlevel(general.cardlevel());
  troop.set_stage(general.stage());
}

// The barracks and the war keep troops in different types, so the fields are carried over one by
// one. Later changes on one side don't reach the other.
Troop copyOf(const own::FormationStruct& one) {
  Troop troop;
  troop.set_fid(one.fid());
  troop.set_playeruid(one.playeruid());
  troop.set_cardid(one.cardid());
  troop.set_name(one.name());
  troop.set_stage(one.stage());
  troop.set_cardlevel(one.cardlevel());
  troop.set_sparcolor(one.sparcolor());
  troop.set_state(one.state());
  return troop;
}

std::vector<Stranger> ownCrew(Player& player, const std::string& fID) {
  std::vector<Stranger> crew;
  auto& cards = *player.of<CardBagQueryResultMessage>().mutable_cards();
  // The general is taken from the bag as he is now, with what he wears now, not as he was when the
  // troop was formed. If he isn't in the bag, the soldiers stand alone.
  if (auto* general = find(&cards, &OneCardItem::carduid, generalOf(fID)))
    crew.push_back({.cardID = general->cardid(),
                    .slot = kGeneral,
                    .level = general->cardlevel(),
                    .quality = general->colorid(),
                    .stage = general->stage(),
                    .himself = std::make_shared<Dressed>(Dressed{*general, wornBy(player, *general)})});
  // Soldiers fight at the player's present level, whatever level was written down when they were
  // made.
  const int level = std::max(1, player.role().level());
  for (auto& one : barracks(player).soliders())
    if (one.fid() == fID) crew.push_back({one.cardid(), one.cardpos(), level, kSoldierQuality, one.stage()});
  for (auto& one : crew) one.training = trainingOf(player);
  return crew;
}

// Level 35 has learnt nothing, 47 gives (47 - 35) / 5 = 2 ranks, and from 60 on it stays at 5.
// Lower levels would come out negative and are held at 0.
int learntBy(int level) { return std::clamp((level - kFirstLevel) / kLevelsARank, 0, kRanks); }

std::vector<Stranger> guardsOf(const Troop& troop) {
  // NPC_37_1_10 gives 10, the bonus that post has written there. It goes to health and attack.
  const int stronger = std::atoi(troop.fid().c_str() + troop.fid().rfind('_') + 1);
  std::vector<Stranger> crew;
  for (int slot = 1; slot <= kSlots; ++slot)
    crew.push_back({.cardID = troop.cardid(),
                    .slot = slot,
                    .level = troop.cardlevel(),
                    .quality = kSoldierQuality,
                    .stage = learntBy(troop.cardlevel()),
                    .training = {.hp = stronger, .attack = stronger}});
  return crew;
}

// Another captain's troop is one like the player's: a hero with all that he has, and five soldiers as good as his guild
// has learnt to drill them.
std::vector<Stranger> crewOf(Player& player, const Captain& owner, const Troop& troop) {
  const int learnt = learntBy(owner.level);
  std::vector<Stranger> crew;
  // The hero is looked up among the captain's present crew by his card. If he is no longer there,
  // only the soldiers fight.
  for (auto& hero : owner.crew)
    if (hero.cardID == troop.cardid()) crew.push_back(hero);
  for (auto& one : crew) one.slot = kGeneral;
  // The rank shifts the kinds, so captains differ in their soldiers, but each has the same ones
  // whenever this is asked.
  for (int slot : {1, 2, 3, 4, 6})
    crew.push_back({soldierKind(player, owner.rank + slot), slot, owner.level, kSoldierQuality, learnt});
  // With 2 ranks learnt, all three values are 8. Set last, so that the hero gets them too.
  for (auto& one : crew) one.training = {kPercentARank * learnt, kPercentARank * learnt, kPercentARank * learnt};
  return crew;
}

ProduceQueryResultMessage tellBarracks(const ProduceQueryRequestMessage&, Player& player) {
  // A copy: the seconds left change all the time and are worked out for each answer from the
  // running deadlines.
  auto told = barracks(player);
  for (auto& dead : *told.mutable_deadcards()) {
    dead.set_resttime(recovery.left(player, std::atoi(dead.carduid().c_str())));
    dead.set_revivecount(told.revivecount());  // the price counts all revivals of the day
  }
  showWorks(player, told);
  return told;
}

CardReviveResultMessage reviveAtOnce(const CardReviveRequestMessage& asked, Player& player) {
  auto& home = barracks(player);
  if (!find(home.mutable_deadcards(), &own::BagCardState::carduid, asked.carduid())) throw Refused{"这位英雄好好的"};
  // There is a row for each revival of the day: after two, the third reads row 3. Where the rows
  // end, so do the revivals, and this is found out before anything is paid.
  const Row price = player.world.tables.row("cardReviveConfig", home.revivecount() + 1);
  if (!price) throw Refused{"该英雄今天能复活的次数已达上限!"};
  pay(player, coin::diamond, price.num("cost"));
  home.set_revivecount(int(++player.daily("revivals")));
  // The hero leaves the list of the dead through his deadline, so that none is left running for
  // him.
  recovery.end(player, std::atoi(asked.carduid().c_str()));
  return {};
}
// The barracks only hold a copy of the day's counter, which must be brought in line when the date
// changes.
const OnDate today{[](Player& player) { barracks(player).set_revivecount(int(player.daily("revivals"))); }};

// Forming troops

struct Placed {
  std::string uid;
  int slot;
};

// Where the request puts everybody. Refuses what can't be a troop.
std::vector<Placed> planOf(Player& player, const MakeFormationRequestMessage& asked) {
  std::vector<Placed> plan;
  // If the two lists differ in length, what is left over in the longer one is ignored.
  for (int i = 0; i < std::min(asked.carduid_size(), asked.cardpos_size()); ++i) {
    const Placed one{asked.carduid(i), asked.cardpos(i)};
    if (one.slot < 1 || one.slot > kSlots) throw Refused{"阵容里没有这个位置"};
    if (std::ranges::any_of(plan, [&](auto& other) { return other.slot == one.slot || other.uid == one.uid; }))
      throw Refused{"一个位置只站一个人"};
    plan.push_back(one);
  }
  if (int(plan.size()) < rules(player).num("minNumLimit")) throw Refused{"上阵人数不足!"};
  return plan;
}

// The hero who may lead the troop `fID`, or a new one.
const OneCardItem& leader(Player& player, const std::string& uid, const std::string& fID) {
  const Row least = rules(player);
  const auto& card = hero(player, uid);
  if (card.stage() < least.num("heroStageLimit") || card.cardlevel() < least.num("heroLevelLimit") ||
      card.colorid() < least.num("heroColor"))
    throw Refused{"这位英雄还不能带兵"};
  if (find(barracks(player).mutable_deadcards(), &own::BagCardState::carduid, uid)) throw Refused{"这位英雄还没有复活"};
  // A hero leads one troop at a time. The troop that is being changed doesn't count, or its leader
  // could not stay.
  for (auto& troop : barracks(player).zhenrongs())
    if (troop.fid() != fID && generalOf(troop.fid()) == uid) throw Refused{"这位英雄已经在带另一支部队"};
  return card;
}

void atHomeOnly(const own::FormationStruct* troop) {
  if (!troop) throw Refused{"没有这支部队"};
  if (troop->state() != own::HOME) throw Refused{"请先召回这支部队"};
}

// Everything is checked before anything is changed, so a refused request leaves the old troop and
// its soldiers as they were.
MakeFormationResultMessage form(const MakeFormationRequestMessage& asked, Player& player) {
  needCountry(player);
  auto& home = barracks(player);
  auto* troop = asked.fid().empty() ? nullptr : kept(player, asked.fid());
  if (!asked.fid().empty()) atHomeOnly(troop);
  const auto plan = planOf(player, asked);
  const auto general = std::ranges::find(plan, kGeneral, &Placed::slot);
  if (general == plan.end()) throw Refused{"部队需要一位主将"};
  const auto& card = leader(player, general->uid, asked.fid());
  std::vector<std::pair<own::SoldierStruct*, int>> soldiers;
  for (auto& one : plan) {
    if (one.slot == kGeneral) continue;
    auto* soldier = find(home.mutable_soliders(), &own::SoldierStruct::carduid, one.uid);
    // A soldier must be free, or in the very troop that is being changed.
    if (!soldier || (!soldier->fid().empty() && soldier->fid() != asked.fid())) throw Refused{"这名士兵不在营里"};
    soldiers.push_back({soldier, one.slot});
  }

  // Sets all soldiers of the old line-up free, so that those who aren't in the new one don't stay
  // behind. This needs the old id, and must come before describe, which may change it.
  for (auto& soldier : *home.mutable_soliders())
    if (troop && soldier.fid() == troop->fid()) {
      soldier.set_fid("");
      soldier.set_cardpos(0);
    }
  if (!troop) troop = home.add_zhenrongs();
  describe(player, card, *troop);
  // Only now is the troop's id certain, for a new troop as well as for one with a new leader.
  for (auto [soldier, slot] : soldiers) {
    soldier->set_fid(troop->fid());
    soldier->set_cardpos(slot);
  }
  barracksChanged(player);
  return {};
}

BackFormationResultMessage callBack(const BackFormationRequestMessage& asked, Player& player) {
  auto* troop = kept(player, asked.fid());
  if (!troop) throw Refused{"没有这支部队"};
  // A troop is either in the hall or in a city. leaveCity refuses during a siege, and then the
  // state below isn't changed.
  if (auto* waiting = find(&hall(player), &Troop::fid, asked.fid())) erase(&hall(player), *waiting);
  else leaveCity(player, asked.fid());
  troop->set_state(own::HOME);
  barracksChanged(player);
  return {};
}

FormationToHallResultMessage toHall(const FormationToHallRequestMessage& asked, Player& player) {
  needCountry(player);
  for (auto& troop : muster(player, asked.formations())) {
    // Changes the state in the barracks if the troop is the player's own. The copy from muster
    // still has its old state, so the one in the hall is set apart below.
    place(player, troop, inHall);
    hall(player).Add()->CopyFrom(troop);
    hall(player).rbegin()->set_state(inHall);
  }
  return {};
}

QueryMyFormationResultMessage ownTroops(const QueryMyFormationRequestMessage&, Player& player) {
  QueryMyFormationResultMessage result;
  *result.mutable_formations() = barracks(player).zhenrongs();
  return result;
}

const Answers registered{tellBarracks, reviveAtOnce, form, callBack, toHall, ownTroops};

// "troop 10000010": a troop led by this hero, with five soldiers, ready at home.
const Command troop("troop", [](Player& player, std::istream& words) {
  int id = 0;
  words >> id;
  auto* general = find(player.of<CardBagQueryResultMessage>().mutable_cards(), &OneCardItem::cardid, id);
  if (!general) return;
  auto& one = *barracks(player).add_zhenrongs();
  describe(player, *general, one);
  for (int slot : {1, 2, 3, 4, 6}) {
    auto& soldier = addSoldier(player, soldierKind(player, 0), 0);
    soldier.set_fid(one.fid());
    soldier.set_cardpos(slot);
  }
  barracksChanged(player);
});

// "fallen 10000010": the troop led by this hero, or else the first one, is beaten, wherever it is.
const Command fallen("fallen", [](Player& player, std::istream& words) {
  int id = 0;
  words >> id;
  auto& all = *barracks(player).mutable_zhenrongs();
  // Without an id the first troop is taken, if there is one.
  auto* one = id || all.empty() ? find(&all, &own::FormationStruct::cardid, id) : &all[0];
  if (!one) return;
  // Has to be a copy, since fall erases the troop from the barracks.
  const Troop troop = copyOf(*one);
  if (auto* waiting = find(&hall(player), &Troop::fid, troop.fid())) erase(&hall(player), *waiting);
  fall(player, troop);
});

}  // namespace

// Takes the kinds in the order of their technology and begins again after the last: with four
// kinds, 5 gives the second. n may not be negative. Without any kinds the result is 0.
int soldierKind(Player& player, int n) {
  std::map<int, int> kinds;  // by technology, the first of each
  for (const Row kind : player.world.tables["soldierTypeConfig"]) kinds.emplace(kind.num("techId"), kind.num("cardId"));
  return kinds.empty() ? 0 : std::next(kinds.begin(), n % int(kinds.size()))->second;
}

// Doesn't tell the client; whoever calls this sends the barracks when he has finished. The new
// soldier belongs to no troop.
own::SoldierStruct& addSoldier(Player& player, int cardID, int stage) {
  auto& soldier = *barracks(player).add_soliders();
  soldier.set_carduid(player.newUid());
  soldier.set_cardid(cardID);
  soldier.set_stage(stage);
  soldier.set_fid("");
  soldier.set_cardcolor(kSoldierQuality);
  soldier.set_cardlevel(std::max(1, player.role().level()));
  soldier.set_cardname(player.world.tables.row("cardInfo", cardID).text("cardName"));
  return soldier;
}

ProduceQueryResultMessage& barracks(Player& player) { return player.of<ProduceQueryResultMessage>(); }
void barracksChanged(Player& player) { player.push(tellBarracks({}, player)); }
Troops& hall(Player& player) { return *player.of<QueryHallFormationResultMessage>().mutable_formations(); }
bool isOwn(Player& player, const Troop& troop) {
  // Guards have no playeruid and must not pass for the player's.
  return !troop.playeruid().empty() && troop.playeruid() == player.role().playeruid();
}

std::optional<Troop> ownTroop(Player& player, const std::string& fID) {
  auto* one = kept(player, fID);
  return one ? std::optional(copyOf(*one)) : std::nullopt;
}

// There are three kinds of troops, told apart by whose uid they bear: the player's, a guard
// without one, and another captain's.
std::vector<Stranger> crewOf(Player& player, const Troop& troop) {
  if (isOwn(player, troop)) return ownCrew(player, troop.fid());
  return troop.playeruid().empty() ? guardsOf(troop) : crewOf(player, captain(player, troop.playeruid()), troop);
}

// Each captain sends one troop at most, led by a hero chosen by chance, so there may be fewer than
// asked for.
std::vector<Troop> troopsOf(Player& player, std::vector<const Captain*> captains, size_t count) {
  const int level = player.role().level();
  // For a player of level 40, captains of 38, 45 and 60 are 2, 5 and 20 away and come in this
  // order. Only the nearest eight stay in the choice.
  std::ranges::stable_sort(captains, {}, [level](auto* one) { return std::abs(one->level - level); });
  captains.resize(std::min(captains.size(), kPeers));
  std::vector<Troop> chosen;
  while (chosen.size() < count && !captains.empty()) {
    const auto at = captains.begin() + player.roll(int(captains.size()));
    // Every captain needs at least one hero in his crew, because the roll is used as an index into
    // it.
    const auto& general = (*at)->crew[size_t(player.roll(int((*at)->crew.size())))];
    auto& troop = chosen.emplace_back();
    troop.set_fid(fmt::format("{}_{}", (*at)->uid, general.cardID));
    troop.set_playeruid((*at)->uid);
    troop.set_cardid(general.cardID);
    troop.set_name((*at)->name);
    troop.set_cardlevel(general.level);
    troop.set_stage(general.stage);
    captains.erase(at);
  }
  return chosen;
}

std::vector<Troop> captainsOf(Player& player, int country, int count) {
  return troopsOf(player, membersOf(player, country), size_t(count));
}

// Collects the troops that a request names. A commander may also take those in the hall; anybody
// else only his own that are at home. The copies keep their old state, and the caller puts them in
// their new place through add or place.
std::vector<Troop> muster(Player& player, const google::protobuf::RepeatedPtrField<std::string>& ids) {
  std::vector<Troop> troops;
  for (auto& id : ids) {
    auto* waiting = commands(player) ? find(&hall(player), &Troop::fid, id) : nullptr;
    auto* ready = kept(player, id);
    if (ready && ready->state() != own::HOME) ready = nullptr;
    if (!waiting && !ready) throw Refused{"这支部队不能出战"};
    // An id that is named twice counts once.
    if (std::ranges::find(troops, id, &Troop::fid) == troops.end())
      troops.push_back(waiting ? *waiting : copyOf(*ready));
  }
  // Troops leave the hall only when all ids have passed, so a refusal half-way loses none.
  for (auto& one : troops)
    if (auto* waiting = find(&hall(player), &Troop::fid, one.fid())) erase(&hall(player), *waiting);
  return troops;
}

// Empties the hall and calls the player's troops back, but doesn't look into the cities;
// beginSeason has cleared those before.
void comeHome(Player& player) {
  hall(player).Clear();
  // Lets gather bring allies into the emptied hall again today.
  player.daily(saved::warAllies) = 0;
  for (auto& troop : *barracks(player).mutable_zhenrongs()) troop.set_state(own::HOME);
  barracksChanged(player);
}

// Keeps the barracks in step with where a troop stands in the war. Troops of others and guards
// have no entry there, and an unchanged state isn't sent again.
void place(Player& player, const Troop& troop, Place where) {
  auto* one = isOwn(player, troop) ? kept(player, troop.fid()) : nullptr;
  if (!one || one->state() == where) return;
  one->set_state(where);
  barracksChanged(player);
}

// The troop and its soldiers are gone for good, while the general waits among the dead for half an
// hour. Lists of the hall and the cities are left to the caller.
void fall(Player& player, const Troop& troop) {
  auto* one = isOwn(player, troop) ? kept(player, troop.fid()) : nullptr;
  if (!one) return;
  auto& home = barracks(player);
  const std::string fID = troop.fid(), general = generalOf(fID);
  eraseIf(home.mutable_soliders(), [&](auto& soldier) { return soldier.fid() == fID; });
  erase(home.mutable_zhenrongs(), *one);
  home.add_deadcards()->set_carduid(general);
  // Started under the hero's uid as a number, which revive turns back into text to find him, so
  // uids have to be plain numbers.
  recovery.start(player, kRecovery, std::atoi(general.c_str()));
  barracksChanged(player);
}

}  // namespace practice::war
