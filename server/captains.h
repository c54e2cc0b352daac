// Other captains, the same two hundred for everybody: whom one meets in the arena, robs, finds in guilds, the chat, the
// war and on rankings. They are as strong as they are for ever, but for the best: these keep up with the player.
#pragma once
#include "player.h"
#include "tables.h"

namespace practice {

// More than level and gear give, in percent: what a guild's smiths have learnt, say.
struct Training {
  int hp = 0, attack = 0, defence = 0;
};

struct Dressed;  // strength.h

// A fighter who belongs to no player's crew.
struct Stranger {
  int cardID = 0, slot = 1, level = 1, quality = 1, stage = 0;
  int suit = 0;          // of gear; who wears one has learnt his talents, too
  std::string who = {};  // his wounds are kept under this; "": his place
  Training training = {};
  std::shared_ptr<const Dressed> himself = {};  // a player's hero away from his crew, with all that he has
};

struct Captain {
  int rank = 0;                  // 1 is the strongest
  std::string uid, name, guild;  // six guilds, 1 to 6; 0: none
  int guildID = 0, level = 1, vip = 0, headCardID = 0, power = 0;
  std::vector<Stranger> crew;
};

// By rank, as they are beside a player whose strongest crew has this power.
std::vector<Captain> makeCaptains(Tables& tables, int64_t strongest);
int64_t crowdOf(Player& player);                         // which of them he meets today
const std::vector<Captain>& captainsOf(Player& player);  // as he meets them
// Without the server's part before the colon, by which a client knows that this is a person.
std::string_view numberOf(std::string_view uid);
const Captain& captain(Player& player, const std::string& uid);                 // refuses an unknown one
const Captain& captain(Player& player, const std::string& uid, int64_t crowd);  // as he was on another day
const Captain& captainOfLevel(Player& player, int level);                       // another one after each fight
// The first gives so many captains who are about as strong, the strongest first; the second one of them, another after
// each fight.
std::vector<const Captain*> equalsOf(Player& player, int power, size_t count);
const Captain& equalOf(Player& player, int power);
std::vector<const Captain*> membersOf(Player& player, int guildID);
const std::string& guildName(int guildID);

}  // namespace practice
