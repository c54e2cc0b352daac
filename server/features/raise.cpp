// What makes a hero more: experience, grades and stages, talents; heroes made of fragments; and the captain in person.
#include "account.pb.h"
#include "answers.h"
#include "cardpro.pb.h"
#include "deeds.h"
#include "dots.h"
#include "goods.h"
#include "world.h"
#include "zhenrong.pb.h"

namespace practice {
namespace {

constexpr int kPurple = 4, kHighestStage = 6;
constexpr int kFirstTalent = 2, kSecondTalent = 4, kThirdTalent = 6;  // the stages that open them
constexpr int kTalentResetPrice = 200;
constexpr int kCaptains = 100002;  // the first six digits of all that he can be

Row rowOf(Player& player, const OneCardItem& card) { return player.world.tables.row("cardInfo", card.cardid()); }

// Feeding

int64_t span(Player& player, int level) {  // 0: there is no higher one
  auto& tables = player.world.tables;
  const auto next = tables.row("cardShengjiConfig", level + 1);
  return next ? next.num("exp") - tables.row("cardShengjiConfig", level).num("exp") : 0;
}

// Feeds a hero one bowl. He grows up to the captain's level; there his bar gets full, and he takes no more.
bool eat(Player& player, OneCardItem& card, int64_t worth) {
  const int most = player.role().level();
  int level = card.cardlevel();
  const bool full = level > most || (level == most && card.exp() >= span(player, level));
  if (full || !span(player, level)) return false;
  int64_t exp = card.exp() + worth;
  if (exp > span(player, level)) {
    do exp -= span(player, level++);
    while (span(player, level) && exp >= span(player, level));
  }
  if (level > most) {
    level = most;
    exp = span(player, most);
  }
  card.set_cardlevel(level);
  card.set_exp(span(player, level) ? int(exp) : 0);
  return true;
}

CardProResultMessage feed(const CardProRequestMessage& asked, Player& player) {
  auto& card = hero(player, asked.carduid());
  const Awards served{{10300004, asked.xiaojingyandannum()},
                      {10300005, asked.zhongjingyandannum()},
                      {10300006, asked.dajingyandannum()}};
  for (auto& bowl : served)
    if (bowl.count < 0 || owned(player, bowl.id) < bowl.count) throw Refused{nameOf(player, bowl.id) + "不足"};
  Awards eaten;
  int64_t all = 0;
  for (auto& bowl : served) {
    const auto worth = player.world.tables.row("wupingConfig", bowl.id).num("number");
    int64_t bowls = 0;
    while (bowls < bowl.count && eat(player, card, worth)) ++bowls;
    eaten.push_back({bowl.id, bowls});
    all += bowls;
  }
  pay(player, eaten);
  changed(player, card);
  did(player, deed::fedHero, card.cardid(), all);
  CardProResultMessage result;
  result.set_state(0);
  result.set_carduid(card.carduid());
  return result;
}

// Rising

struct Step {
  Awards price;
  int64_t level = 0;  // that the hero must have
};

std::optional<Step> nextGrade(Player& player, const OneCardItem& card) {
  auto& tables = player.world.tables;
  const auto cost = tables.row("cardGradeUpConsumeConfig", card.colorid());
  const auto needed = tables.row("cardGradeUpConfig", fmt::format("{}_{}", card.cardid(), card.colorid()));
  if (card.colorid() >= kPurple || !cost || !needed) return {};
  Step step{{{coin::gold, cost.num("coin")}}, cost.num("levelLimit")};
  for (const Row piece : needed.rows("needEquips")) step.price.push_back({piece.num()});
  return step;
}

std::optional<Step> nextStage(Player& player, const OneCardItem& card) {
  const auto cost = player.world.tables.row("cardStageUpConfig", card.stage());
  const auto fragments = rowOf(player, card).num("suipianID");
  if (card.colorid() < kPurple || card.stage() >= kHighestStage || !cost || !fragments) return {};
  return Step{{{coin::gold, cost.num("coin")}, {fragments, cost.num("needCardSuipianNum")}}, cost.num("levelLimit")};
}

bool canPay(Player& player, const Awards& price) {
  return std::ranges::all_of(price, [&](auto& one) { return owned(player, one.id) >= one.count; });
}

bool hasTalentToChoose(const OneCardItem& card) {
  return (card.stage() >= kSecondTalent && !card.talentb()) || (card.stage() >= kThirdTalent && !card.talentc());
}

// True if there is soup, and the hero is far below his captain's level.
bool isHungry(Player& player, const OneCardItem& card) {
  constexpr int kFarBehind = 3;
  return card.cardlevel() + kFarBehind <= player.role().level() &&
         std::ranges::any_of(card.cardpos(), [](int place) { return place > 0; }) &&
         std::ranges::any_of(std::array{10300004, 10300005, 10300006},
                             [&](int soup) { return owned(player, soup) > 0; });
}

const HeroDot grows{[](Player& player, const OneCardItem& card) {
  const auto step = card.colorid() < kPurple ? nextGrade(player, card) : nextStage(player, card);
  return HeroDots{.canRise = step && card.cardlevel() >= step->level && canPay(player, step->price),
                  .hasTalentToChoose = hasTalentToChoose(card),
                  .isHungry = isHungry(player, card)};
}};

// Pays for a step. Refuses before anything has changed.
OneCardItem& climb(Player& player, const std::string& uid, std::optional<Step> (*next)(Player&, const OneCardItem&)) {
  auto& card = hero(player, uid);
  const auto step = next(player, card);
  if (!step) throw Refused{"该英雄不可进化"};
  if (card.cardlevel() < step->level) throw Refused{fmt::format("英雄{}级之后，才能进阶", step->level)};
  pay(player, step->price);
  return card;
}

template <class Result> Result risen(Player& player, OneCardItem& card) {
  changed(player, card);
  setRedDots(player, card, {});  // the client has put them out; what he can do next lights them anew
  did(player, deed::raisedHero, card.cardid());
  Result result;
  result.set_state(0);
  result.set_carduid(card.carduid());
  return result;
}

CardGradeUpResultMessage riseInGrade(const CardGradeUpRequestMessage& asked, Player& player) {
  auto& card = climb(player, asked.carduid(), nextGrade);
  refine(player, card, card.colorid() + 1);
  return risen<CardGradeUpResultMessage>(player, card);
}

CardStageUpResultMessage riseInStage(const CardStageUpRequestMessage& asked, Player& player) {
  auto& card = climb(player, asked.carduid(), nextStage);
  card.set_stage(card.stage() + 1);
  if (card.stage() >= kFirstTalent) card.set_talenta(rowOf(player, card).num("talentA"));
  return risen<CardStageUpResultMessage>(player, card);
}

// Talents

CardTalentChooseResultMessage learn(const CardTalentChooseRequestMessage& asked, Player& player) {
  auto& card = hero(player, asked.carduid());
  const bool third = asked.talentcid();
  const int talent = third ? asked.talentcid() : asked.talentbid();
  const Row offered = rowOf(player, card).rows(third ? "talentC" : "talentB");
  if ((third && asked.talentbid()) || !holds(offered, talent)) throw Refused{"没有这个天赋"};
  if (card.stage() < (third ? kThirdTalent : kSecondTalent)) throw Refused{"天赋尚未开启"};
  if (third ? card.talentc() : card.talentb()) throw Refused{"已经选择了天赋"};
  third ? card.set_talentc(talent) : card.set_talentb(talent);
  changed(player, card);
  CardTalentChooseResultMessage result;
  result.set_carduid(card.carduid());
  return result;
}

CardTalentResetResultMessage forget(const CardTalentResetRequestMessage& asked, Player& player) {
  auto& card = hero(player, asked.carduid());
  if (!card.talentb() && !card.talentc()) throw Refused{"还没有选择天赋"};
  pay(player, coin::diamond, kTalentResetPrice);
  card.set_talentb(0);
  card.set_talentc(0);
  changed(player, card);
  CardTalentResetResultMessage result;
  result.set_carduid(card.carduid());
  return result;
}

// New heroes

bool hasFragments(const Row& hero) { return hero.num("suipianID") && hero.num("cardType") == 2; }
Award fragmentsFor(Player& player, const Row& hero) {
  const auto need = player.world.tables.row("cardSuipianFenjie", hero.num("colorID")).num("composeNum");
  return {hero.num("suipianID"), std::max<int64_t>(1, need)};
}

CardSuipianBuildResultMessage compose(const CardSuipianBuildRequestMessage& asked, Player& player) {
  for (const Row hero : player.world.tables["cardInfo"]) {
    if (!hasFragments(hero) || hero.num("suipianID") != asked.cardsuipianid()) continue;
    const int card = hero.num("id");
    if (owned(player, card)) throw Refused{"已经拥有该英雄"};
    pay(player, {fragmentsFor(player, hero)});
    grant(player, card);
    return {};
  }
  throw Refused{"这些碎片不能合成英雄"};
}

const Dot canCompose{guide_pb::card_suipian, [](Player& player) {
                       for (const Row hero : player.world.tables["cardInfo"])
                         if (hasFragments(hero) && owned(player, hero.num("suipianID")) &&
                             canPay(player, {fragmentsFor(player, hero)}) && !owned(player, hero.num("id")))
                           return true;
                       return false;
                     }};

OneCardItem* captainOf(Player& player) {
  for (auto& card : *player.of<CardBagQueryResultMessage>().mutable_cards())
    if (card.cardid() / 100 == kCaptains) return &card;
  return nullptr;
}

CaptainAwakenQueryResultMessage tellCaptain(const CaptainAwakenQueryRequestMessage&, Player& player) {
  CaptainAwakenQueryResultMessage result;
  const auto* card = captainOf(player);
  result.set_carduid(card ? card->carduid() : "");
  return result;
}

// The captain is reborn as another hero. He keeps his level, his grade and all that he wears; only his talents are
// chosen anew.
void rebear(Player& player, OneCardItem& card, int id) {
  const auto fresh = makeCard(player, id);
  card.set_cardid(id);
  card.set_cardname(fresh.cardname());
  card.set_raceid(fresh.raceid());
  card.set_skillid(fresh.skillid());
  card.set_talenta(card.stage() >= kFirstTalent ? rowOf(player, card).num("talentA") : 0);
  card.set_talentb(0);
  card.set_talentc(0);
  changed(player, card);
}

CaptainAwakenBuildResultMessage awaken(const CaptainAwakenBuildRequestMessage& asked, Player& player) {
  auto& tables = player.world.tables;
  const auto terms = tables["captainConfig"];
  const int id = asked.cardid();
  if (id / 100 != kCaptains || !tables.row("cardInfo", id)) throw Refused{"没有这样的船长"};
  if (player.role().level() < terms.num("DIYLevelLimit"))
    throw Refused{fmt::format("船长觉醒{}级开启", terms.num("DIYLevelLimit"))};
  if (player.role().captainawakenid() == id) throw Refused{"英雄已经觉醒，无需重生"};
  auto* card = captainOf(player);
  pay(player, coin::diamond, terms.num(card ? "DIYResetCost" : "DIYCost"));
  player.role().set_captainawakenid(id);
  if (card) rebear(player, *card, id);
  else {
    grant(player, id);
    card = captainOf(player);
  }
  CaptainAwakenBuildResultMessage result;
  result.set_carduid(card->carduid());
  result.set_itemid(id);
  result.set_itemnum(1);
  result.set_itemcolor(card->colorid());
  return result;
}

const Answers registered{feed, riseInGrade, riseInStage, learn, forget, compose, tellCaptain, awaken};

}  // namespace
}  // namespace practice
