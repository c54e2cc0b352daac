// The guild's hall: what it has done, whose troops wait there, and a look at any troop of the war.
#include "account.pb.h"
#include "answers.h"
#include "gonghui.pb.h"
#include "lists.h"
#include "strength.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

constexpr int kAllies = 4;  // other members who send a troop every morning

// Only the first call of a day gets past the counter, so whatever shows or counts the hall can
// call this first. comeHome sets the counter back, and a new season brings allies on the same day
// again.
void gather(Player& player) {
  if (player.daily(saved::warAllies)++) return;
  needCountry(player);
  for (auto& ally : troopsOf(player, matesOf(player), kAllies))
    if (!find(&hall(player), &Troop::fid, ally.fid())) {
      hall(player).Add()->CopyFrom(ally);
      hall(player).rbegin()->set_state(inHall);
    }
}

// The table holds the experience needed in all, not from level to level. With 100 for level 2 and
// 300 for level 3, an experience of 250 gives level 2. A missing row ends the climb at the highest
// level.
int levelOf(Player& player, int experience) {
  int level = 1;
  while (const Row next = player.world.tables.row("hallLevelConfig", level + 1)) {
    if (next.num("exp") > experience) break;
    ++level;
  }
  return level;
}

HallQueryResultMessage tellHall(const HallQueryRequestMessage&, Player& player) {
  gather(player);
  // A copy: the guild's name, its numbers and the list of troops are put together anew for each
  // answer, and only what is stored already, such as the experience, comes from here.
  HallQueryResultMessage told = player.of<HallQueryResultMessage>();
  const auto& guild = guildOf(player);
  told.set_ghname(guild.selfghitem().name());
  told.set_logo(guild.selfghitem().logo());
  told.set_peonum(guild.members_size());
  told.set_killnum(killsOf(player, guild));
  told.set_halllevel(levelOf(player, told.hallexp()));
  for (auto& troop : hall(player)) {
    auto& one = *told.add_zhenrongs();
    one.set_fid(troop.fid());
    one.set_playeruid(troop.playeruid());
    one.set_name(troop.name());
    one.set_cardid(troop.cardid());
    one.set_cardlevel(troop.cardlevel());
    one.set_stage(troop.stage());
    one.set_sparcolor(troop.sparcolor());
  }
  return told;
}

QueryHallFormationResultMessage waiting(const QueryHallFormationRequestMessage&, Player& player) {
  gather(player);
  return player.of<QueryHallFormationResultMessage>();
}

// Looks for the troop in the city that the request names, then among the player's own, then in the hall.
Troop troopOf(Player& player, const CheckZhenrongQueryRequestMessage& asked) {
  // A city id of 0 means that no city is named. A troop that has left the named city is still
  // looked for in the other places.
  if (auto* there = asked.cityid() ? inCity(player, asked.cityid(), asked.fid()) : nullptr) return *there;
  if (auto own = ownTroop(player, asked.fid())) return *own;
  if (auto* one = find(&hall(player), &Troop::fid, asked.fid())) return *one;
  throw Refused{"这支部队已经离开"};
}

CheckZhenrongQueryResultMessage look(const CheckZhenrongQueryRequestMessage& asked, Player& player) {
  const Troop troop = troopOf(player, asked);
  CheckZhenrongQueryResultMessage result;
  result.set_fid(troop.fid());
  result.set_state(troop.state());
  result.set_playeruid(troop.playeruid());
  result.set_playername(troop.name());
  result.set_headcardid(troop.cardid());
  // These hold for guards, who have no captain. For the others the captain's own level and head
  // card replace them below.
  result.set_level(troop.cardlevel());
  if (isOwn(player, troop)) {
    const auto& role = player.role();
    result.set_level(role.level());
    result.set_headcardid(role.headcardid());
    if (role.gonghuiid()) result.set_gonghuiname(guildOf(player).selfghitem().name());
  } else if (!troop.playeruid().empty()) {
    const auto& owner = captain(player, troop.playeruid());
    result.set_level(owner.level);
    result.set_headcardid(owner.headCardID);
    result.set_gonghuiname(owner.guild);
  }
  // Added up in 64 bits over the whole crew, and made an int only for the answer.
  int64_t strength = 0;
  for (auto& one : crewOf(player, troop)) {
    auto& card = *result.add_items();
    card.set_cardpos(one.slot);
    card.set_cardid(one.cardID);
    card.set_cardstage(one.stage);
    card.set_cardlevel(one.level);
    card.set_cardcolor(one.quality);
    strength += power(strengthOf(player.world.tables, one));
  }
  result.set_zhanli(int(strength));
  return result;
}

const Answers registered{tellHall, waiting, look};

}  // namespace

// Only the player's own guild has a real hall. For another the number is made up from its size: 2
// members give 2 troops, 30 give 4.
int troopsIn(Player& player, const GHQueryResultMessage& guild) {
  if (guild.selfghitem().ghid() != player.role().gonghuiid()) return std::min(kAllies, guild.members_size());
  gather(player);
  return hall(player).size();
}

}  // namespace practice::war
