// Fights, computed here and played by the client.
#pragma once
#include "captains.h"
#include "deeds.h"
#include "fight.pb.h"
#include "lineup_types.h"
#include "tables.h"

namespace practice {

struct Strength;

std::vector<Stranger> enemiesOf(Player& player, Row stage, int wave = 1);  // today's, by the stage's row
std::vector<Stranger> strangers(Player& player, int level);                // another captain's crew
std::vector<Stranger> escorted(int cardID, int level, int guards);  // someone strong in the middle of the front row

// Wounds can last from one fight to the next, under a name of the room's own: the crew's under "tower", a boss's under
// "guild 10740101". The fallen stay out until they are healed.
struct Condition {
  int hp = 0, limit = 0, rage = 0;  // limit 0: hasn't fought yet
  bool fallen() const { return limit && !hp; }
};
struct FightRules {
  int rounds = 30;
  bool defends = false;  // the crew was attacked: a draw is enough for it
  std::string crew = "", enemies = "";
  std::function<void(Strength&)> raise = {};  // what makes each of the crew stronger in this fight alone
  std::vector<Stranger> allies = {};          // take their places in the crew
  Condition giant = {};  // of the one enemy whose health isn't its own strength's; limit 0: there is none
};
void heal(Player& player, const std::string& name);
// `who`: a hero's UID, or an enemy's place: "2".
Condition conditionOf(Player& player, const std::string& name, const std::string& who);
void setCondition(Player& player, const std::string& name, const std::string& who, const Condition& now);

// The player's line-up of this type (1 to 19) against them.
FightRecordResult makeFight(Player& player, int lineup, const std::vector<Stranger>& enemies,
                            const FightRules& rules = {});
FightRecordResult makeFight(Player& player, const std::vector<Stranger>& own, const std::vector<Stranger>& enemies);
// A fight between others. Nothing of it is kept: the same number makes the same fight again, for reports that show it.
FightRecordResult duel(Player& player, const std::vector<Stranger>& attack, const std::vector<Stranger>& defence,
                       uint32_t number, const std::function<void(Strength&)>& raiseDefence = {});
bool won(const FightRecordResult& fight);
int64_t damageIn(const FightRecordResult& fight);  // by the player's side
// The most that the player has done in one fight at this stage, `damage` too.
int64_t recordAt(Player& player, int stage, int64_t damage = 0);

// The room that tells the reports whose keys begin so:
//   const Reports sieges{"CountryWar_", [](Player& player, const std::string& key) { ... }};
struct Reports {
  using Fn = FightRecordResult (*)(Player& player, const std::string& key);
  Reports(const std::string& beginning, Fn fn) { all()[beginning] = fn; }
  static std::map<std::string, Fn>& all();
};

// For a fight that is over at once: the mode's result goes first and says how it went in a field of its own, the record
// follows.
template <class Result> Result outcomeOf(const FightRecordResult& fight, Player& player) {
  player.push(fight);
  Result result;
  if constexpr (requires { result.set_success(true); }) result.set_success(won(fight));
  if constexpr (requires { result.set_win(true); }) result.set_win(won(fight));
  if (won(fight)) did(player, deed::wonFight);
  return result;
}

}  // namespace practice
