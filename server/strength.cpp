#include "strength.h"
#include "attributes.h"
#include "gear_types.h"
#include "lineups.h"
#include "lists.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

using Bonus = std::array<int64_t, attribute::count>;
constexpr int kLinkedGems = 4, kPurple = 4;

void add(Bonus& bonus, int64_t id, int64_t value) {
  if (id > 0 && id < attribute::count) bonus[size_t(id)] += value;
}

void add(Bonus& bonus, Row row, std::string_view Attribute::*column) {
  for (int id = 1; id < attribute::count; ++id)
    if (const auto field = kAttributes[id].*column; !field.empty()) add(bonus, id, row.num(field));
}

// Adds one piece of gear with its level, its gem, and what it does for this race or this hero alone.
void add(Bonus& bonus, Tables& tables, const EquipItem& piece, const OneCardItem& card) {
  const auto row = tables.row("equipConfig", piece.equipid());
  const int64_t race = tables.row("cardInfo", card.cardid()).num("raceID");
  add(bonus, row, &Attribute::ofGear);
  add(bonus, row.num("mainPropID"), (std::max(1, piece.level()) - 1) * row.num("promoteValue"));
  add(bonus, tables.row("equipConfig", piece.stoneid()), &Attribute::ofGear);
  if (auto raised = wingsFrom(tables, piece, piece.color() - 1)) {
    const auto at = std::ranges::find(kAttributes, raised.text("addField"), &Attribute::ofGear);
    if (at != std::end(kAttributes)) add(bonus, at - kAttributes, raised.num("addValue"));
  }
  if (holds(row.rows("raceAdd"), race)) {
    auto extra = tables.row("equipRaceExtraConfig", fmt::format("{}_{}", piece.equipid(), race));
    add(bonus, extra.num("addPropID"), extra.num("addPropValue"));
  }
  auto bond = tables.row("equipJibanConfig", piece.equipid());
  if (holds(bond.rows("jibanCardID"), card.cardid())) add(bonus, bond.num("jibanAddPropID"), bond.num("addPropValue"));
}

// Pieces of one suit and gems of one quality help each other.
void addSets(Bonus& bonus, Tables& tables, const std::vector<EquipItem>& worn) {
  std::map<int64_t, std::set<int>> suits;
  std::map<int64_t, int> gems;
  for (auto& piece : worn) {
    if (auto suit = tables.row("equipConfig", piece.equipid()).num("taozhuangID")) suits[suit].insert(piece.equipid());
    if (auto gem = tables.row("equipConfig", piece.stoneid())) ++gems[gem.num("colorID")];
  }
  for (auto& [suit, pieces] : suits)
    for (const Row step : tables.row("equipTaozhuangConfig", suit).rows("equipTaozhuangItemConfigs"))
      if (step.num("hasNum") <= int64_t(pieces.size())) add(bonus, step.num("addPropID"), step.num("addValue"));
  for (auto [quality, count] : gems) {
    if (count < kLinkedGems) continue;
    auto link = tables.row("stoneLinkConfig", quality);
    add(bonus, link.num("addPropID"), link.num("addPropValue"));
  }
}

// A captain's hero wears a whole suit, forged the further the better he is, and has learnt what his stage lets him.
Dressed outfit(Tables& tables, const Stranger& who) {
  if (who.himself) return *who.himself;
  const auto row = tables.row("cardInfo", who.cardID);
  Dressed hero;
  auto& card = hero.card;
  card.set_cardid(who.cardID);
  card.set_cardname(row.text("cardName"));
  card.set_raceid(row.num("raceID"));
  card.set_cardlevel(who.level);
  card.set_colorid(who.quality);
  card.set_stage(who.stage);
  if (!who.suit) return hero;
  if (who.stage >= 2) card.set_talenta(row.num("talentA"));
  if (who.stage >= 4) card.set_talentb(row.rows("talentB")[0].num());
  if (who.stage >= 6) card.set_talentc(row.rows("talentC")[0].num());
  for (const Row id : tables.row("equipTaozhuangConfig", who.suit).rows("taozhuangList")) {
    const auto piece = tables.row("equipConfig", id.num());
    auto& worn = hero.gear.emplace_back();
    worn.set_equipid(id.num());
    worn.set_color(piece.num("colorID"));
    worn.set_pos(piece.num("type"));  // the first four places are for these four types
    worn.set_level(1 + who.level * who.level / 61);
  }
  return hero;
}

}  // namespace

// The client foretells a rise by the same rule: foretell() in src/features/raise/forecast.cpp.
Strength strengthOf(Tables& tables, int cardID, int level, int quality, int stage) {
  const auto card = tables.row("cardInfo", cardID);
  const auto type = tables.row("cardInitRatio", card.num("typeID"));
  const double grace = tables.row("cardGraceInfo", 10 * quality + card.num("growType")).real("graceValue") +
                       (stage > 0 ? tables.row("cardStageUpConfig", stage - 1).real("graceAddValue") : 0);
  const double growth = 0.2 + level / 100.0, tough = card.real("ratio");
  const double hp = ((1 + 3 * tough) * 600 * growth - 70) * type.real("hp") * grace * card.real("xueliangRate");
  const double attack = (1 - 4 * tough) * 100 * growth * type.real("attack") * grace * card.real("gongjiRate");
  return {.hp = int(std::clamp(hp, 1.0, 1e6)),
          .attack = int(std::clamp(attack, 1.0, 1e6)),
          .defence = card.num("fangyu"),
          .speed = card.num("speed")};
}

static Strength strengthOf(Tables& tables, const OneCardItem& card, const std::vector<EquipItem>& gear) {
  Bonus bonus{};
  for (auto& piece : gear) add(bonus, tables, piece, card);
  addSets(bonus, tables, gear);
  for (int talent : {card.talenta(), card.talentb(), card.talentc()})
    add(bonus, tables.row("cardTalentConfig", talent), &Attribute::ofTalent);

  Strength s = strengthOf(tables, card.cardid(), card.cardlevel(), card.colorid(), card.stage());
  // Percents count from what he is in plain purple: so a rise leaves them alone, and the client can foretell it.
  const Strength plain = strengthOf(tables, card.cardid(), card.cardlevel(), std::max(kPurple, card.colorid()));
  auto raised = [&](int64_t base, int more, int64_t whole = 0, int percent = 0) {
    return int(std::clamp<int64_t>(base + whole * bonus[size_t(percent)] / 100 + bonus[size_t(more)], 0, 100'000'000));
  };
  return {.hp = std::max(1, raised(s.hp, attribute::hp, plain.hp, attribute::hpPercent)),
          .attack = raised(s.attack, attribute::attack, plain.attack, attribute::attackPercent),
          .defence = raised(s.defence, attribute::defence, plain.defence, attribute::defencePercent),
          .speed = raised(s.speed, attribute::speed),
          .rage = raised(0, attribute::rage),
          .critical = raised(0, attribute::critical),
          .steady = raised(0, attribute::steady),
          .hit = raised(0, attribute::hit),
          .dodge = raised(0, attribute::dodge),
          .drain = raised(0, attribute::drain),
          .criticalHurt = raised(0, attribute::criticalHurt),
          .plainHurt = raised(0, attribute::plainHurt),
          .skillHurt = raised(0, attribute::skillHurt)};
}

Strength strengthOf(Tables& tables, const Stranger& who) {
  const auto hero = outfit(tables, who);
  Strength s = strengthOf(tables, hero.card, hero.gear);
  s.hp += s.hp * who.training.hp / 100;
  s.attack += s.attack * who.training.attack / 100;
  s.defence += s.defence * who.training.defence / 100;
  return s;
}

std::vector<EquipItem> wornBy(Player& player, const OneCardItem& card) {
  std::vector<EquipItem> worn;
  for (auto& piece : player.of<EquipBagQueryResultMessage>().equips())
    if (!card.carduid().empty() && piece.onwhichcard() == card.carduid()) worn.push_back(piece);
  return worn;
}

Strength strengthOf(Player& player, const OneCardItem& card) {
  return strengthOf(player.world.tables, card, wornBy(player, card));
}

int power(const Strength& s) {
  const int chances = s.critical + s.steady + s.hit + s.dodge + s.drain;  // each percent is worth one of the attack
  return s.hp / 10 + s.attack + s.defence + s.attack * chances / 100 + (s.criticalHurt + s.plainHurt + s.skillHurt) / 5;
}

static void measure(Tables& tables, OneCardItem& card, const std::vector<EquipItem>& gear, const Strength& now) {
  const auto clean = strengthOf(tables, card.cardid(), card.cardlevel(), card.colorid(), card.stage());
  auto& told = *card.mutable_fightdatainfo();
  told.set_hplimit(now.hp);
  told.set_gongjili(now.attack);
  told.set_fangyu(now.defence);
  told.set_speed(now.speed);
  told.set_baojiprop(now.critical);
  told.set_kangbaoprop(now.steady);
  told.set_mingzhongprop(now.hit);
  told.set_shanbiprop(now.dodge);
  told.set_xixueprop(now.drain);
  told.set_anger(now.rage);
  told.set_angerlimit(100);
  card.set_cleanhp(clean.hp);
  card.set_cleangongji(clean.attack);
  card.set_zhandouli(power(now));
  card.set_sparcolor(0);
  for (auto& piece : gear)
    if (tables.row("equipConfig", piece.equipid()).num("type") == kCrystal) card.set_sparcolor(piece.color());
}

void measure(Player& player, OneCardItem& card) {
  const auto worn = wornBy(player, card);
  measure(player.world.tables, card, worn, strengthOf(player.world.tables, card, worn));
}

Dressed dressed(Tables& tables, const Stranger& who) {
  auto hero = outfit(tables, who);
  measure(tables, hero.card, hero.gear, strengthOf(tables, who));
  return hero;
}

int powerOf(Player& player, int lineup) {
  int64_t sum = 0;
  for (auto& card : player.of<CardBagQueryResultMessage>().cards())
    if (slotIn(card, lineup)) sum += card.zhandouli();
  return int(std::min<int64_t>(sum, INT_MAX));
}

}  // namespace practice
