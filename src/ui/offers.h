// What diamonds buy wherever the player is.
#pragma once
#include "model_fwd.h"

// Asks the player whether to buy this for diamonds, which he may do a few times a day.
enum class Purchase { tili = 1, jinbi = 2, liangcao = 3 };  // as the server counts them
void offerPurchase(Purchase what, std::function<void(int diamonds)> sent = {});
void buyjinbi();
void buytili();
void lackOfStamina();  // offers stamina when a fight needs more than the player has
void offerRecharge();  // says that a draw takes more diamonds than there are, and leads to where they are sold
void reportPurchase(const std::string& item, int diamonds);  // to whoever counts what is bought
// True if the player may buy one more today. `limit` is a field of the VIP levels' table. If not, a toast says so.
bool mayBuy(const char* limit, int bought);

struct BoughtToday {
  int times, limit;
};
BoughtToday boughtToday(Purchase what, const RoleBaseInfo& role);
