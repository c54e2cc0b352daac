#include "fighter.h"
#include "world.h"

namespace practice {
namespace {

Fighter fighter(Player& player, int id, int slot, const Strength& strength) {
  Tables& tables = player.world.tables;
  const Row row = tables.row("cardInfo", id), look = tables.row("clientSkillConfig", row.text("skillID") + "_1");
  Fighter f{.strength = strength,
            .skill = {Aim(row.num("aim")), row.num("power"), row.num("state"), look.text("special") == "duel"},
            .passive = passiveOf(tables.row("passiveSkill", row.num("passive"))),
            .race = row.num("raceID"),
            .woman = !row.num("gender"),
            .who = std::to_string(std::abs(slot))};
  f.card.set_cardid(id);
  f.card.set_pos(slot);
  f.card.set_cardname(row.text("cardName"));
  f.card.set_hp(strength.hp);
  f.card.set_hplimit(strength.hp);
  f.card.set_nuqilimit(kRage);
  f.card.set_nuqi(std::min(kRage, strength.rage));
  f.card.set_skillid(row.num("skillID"));
  return f;
}

}  // namespace

Passive passiveOf(const Row& row) {
  if (!row) return {};
  return {.when = Passive::When(row.num("when")),
          .attack = row.num("attack"),
          .defence = row.num("defence"),
          .speed = row.num("speed"),
          .hit = row.num("hit"),
          .dodge = row.num("dodge"),
          .critical = row.num("critical"),
          .skill = row.num("skill"),
          .damage = row.num("damage"),
          .healing = row.num("healing"),
          .suffered = row.num("suffered"),
          .lasting = row.num("lasting"),
          .toWomen = row.num("toWomen"),
          .chance = row.num("chance"),
          .leaves = row.num("leaves"),
          .plain = row.flag("plain"),
          .immune = row.num("immune"),
          .recovers = row.num("recovers"),
          .cheers = row.num("cheers"),
          .lives = std::max(1, row.num("lives")),
          .clings = row.flag("clings"),
          .repairs = row.num("repairs")};
}

Fighter fighter(Player& player, const OneCardItem& card, int slot) {
  auto f = fighter(player, card.cardid(), slot, strengthOf(player, card));
  f.who = card.carduid();
  f.card.set_cardlevel(card.cardlevel());
  f.card.set_cardcolor(card.colorid());
  f.card.set_stage(card.stage());
  return f;
}

Fighter fighter(Player& player, const Stranger& who, int side) {
  auto f = fighter(player, who.cardID, side * who.slot, strengthOf(player.world.tables, who));
  f.card.set_cardlevel(who.level);
  f.card.set_cardcolor(who.quality);
  f.card.set_stage(who.stage);
  if (!who.who.empty()) f.who = who.who;
  return f;
}

}  // namespace practice
