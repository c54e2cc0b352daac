// What a player gains, spends and owns. Whatever changes here reaches the client by itself, after the answer.
#pragma once
#include "equip_fwd.h"
#include "player.h"
#include "tables.h"
#include "thing_ids.h"
#include "zhenrong_fwd.h"

namespace practice {

struct Award {
  int id = 0;
  int64_t count = 1;
  int quality = 0;  // 0: its own
};
using Awards = std::vector<Award>;

Awards awardsOf(const Row& rows);                           // awardsOf(row.rows("awards"))
template <class List> Awards awardsOf(const List& items) {  // awardsOf(result.items())
  Awards awards;
  for (auto& item : items) awards.push_back({item.itemid(), item.itemnum(), item.itemcolor()});
  return awards;
}
template <class Item> void show(const Award& award, Item* item) {  // in a result
  item->set_itemid(award.id);
  item->set_itemnum(int(award.count));
  if constexpr (requires { item->set_itemcolor(0); }) item->set_itemcolor(award.quality);
}
template <class Item> void show(const Awards& awards, google::protobuf::RepeatedPtrField<Item>* items) {
  for (auto& award : awards) show(award, items->Add());
}

// Anything that an id can name: heroes, gear, things, currencies, fragments, packages. A hero whom the player has
// becomes fragments, or rises to the better quality; a package gives one of its prizes. Returned is what came out.
// What was won in a fight may come as gold: show it to the player as it came.
enum class From { promise, fight };
Awards grant(Player& player, const Awards& awards, From from = From::promise);
Awards grant(Player& player, int id, int64_t count = 1, int quality = 0);
void bestLast(Awards& awards);  // of what comes out of one chest: the screens have most room for the last

// A room whose things are no goods of the bags takes their first three digits:
//   const GoodsKind boxes{thing::box, [](Player& player, const Award& box) { ... }};
struct GoodsKind {
  using Fn = void (*)(Player& player, const Award& award);
  GoodsKind(int digits, Fn fn);
};

int64_t owned(Player& player, int id);
std::string nameOf(Player& player, int id);           // as players read it
void pay(Player& player, int id, int64_t count = 1);  // currencies, things, fragments; refuses when there are too few
void pay(Player& player, const Awards& prices);       // all or nothing

// One piece of the bags. `hero` and `gear` refuse an id that the player doesn't have; `changed` sends the piece, and
// heroes with the strength that they have now; `remove` takes it away, but not the gem in it.
OneCardItem& hero(Player& player, const std::string& uid);
EquipItem& gear(Player& player, const std::string& uid);
std::vector<EquipItem*> spare(Player& player, int id);  // copies that nobody wears, the plainest first: to be used up
void changed(Player& player, OneCardItem& card);
void changed(Player& player, EquipItem& piece);  // and who wears it
void remove(Player& player, EquipItem& piece);
void refine(Player& player, OneCardItem& card, int quality);  // he is better from now on

// Runs while the hero still has his old quality, to settle what depends on it:
//   const BeforeRefining registered{[](Player& player, const OneCardItem& card) { ... }};
struct BeforeRefining {
  using Fn = void (*)(Player& player, const OneCardItem& card);
  explicit BeforeRefining(Fn fn);
};

void setLevel(Player& player, int level);  // a rise is announced and fills up the stamina
void recover(Player& player);              // the stamina that has come back since
int64_t& purchases(Player& player, int kind);  // of stamina (1), gold (2) or food (3), today
void countPurchases(Player& player);           // what the VIP level still allows of them
netmessage::zhenrong_pb::OneCardItem makeCard(Player& player, int cardID, int quality = 0, int level = 1);

}  // namespace practice
