// What diamonds buy wherever the player is.
#pragma once
#include "model_fwd.h"

// A few times a day: says what it costs and gives, and asks.
enum class Purchase { tili = 1, jinbi = 2, liangcao = 3 };  // as the server counts them
void offerPurchase(Purchase what, std::function<void(int diamonds)> sent = {});
void buyjinbi();
void buytili();
void lackOfStamina();                                        // the same for a fight that costs more than there is
void offerRecharge(const std::string& words = "");           // there aren't enough diamonds, in the asker's own words
void reportPurchase(const std::string& item, int diamonds);  // to whoever counts what is bought
// Whether one more may be bought today, by this field of the VIP level's limits; if not, a toast says so.
bool mayBuy(const char* limit, int bought);

struct BoughtToday {
  int times, limit;
};
BoughtToday boughtToday(Purchase what, const RoleBaseInfo& role);
