// What a guild works at for the war: soldiers are drilled, two batches at a time, and two technologies learnt. Both
// take time, which diamonds halve.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "dots.h"
#include "goods.h"
#include "lists.h"
#include "war.h"
#include "world.h"

namespace practice::war {
namespace {

constexpr int kBenches = 2, kMinute = 60;

void halve(Player& player, const Deadline& work, int which) {
  const int left = work.left(player, which) / 2;
  left ? work.start(player, left, which) : work.end(player, which);
}

// Soldiers

own::ProduceCardStruct& batch(Player& player, int bench) {
  auto& home = barracks(player);
  return bench == 1 ? *home.mutable_produceone() : *home.mutable_producetwo();
}

void drilled(Player& player, int bench) {
  const own::ProduceCardStruct done = batch(player, bench);
  batch(player, bench).Clear();
  for (int i = 0; i < done.num(); ++i) addSoldier(player, done.cardid(), done.stage());
  barracksChanged(player);
}
const Deadline drill{"drill", drilled};

ProduceResultMessage produce(const ProduceRequestMessage& asked, Player& player) {
  needCountry(player);
  auto& tables = player.world.tables;
  const Row kind = tables.row("soldierTypeConfig", asked.id());
  if (!kind || kind.num("techLevel") != rankOf(player, kind.num("techId"))) throw Refused{"还不会训练这种士兵"};
  if (asked.num() < 1 || asked.num() > kind.num("maxLimit")) throw Refused{"一次训练不了这么多士兵"};
  int bench = 1;
  while (bench <= kBenches && batch(player, bench).cardid()) ++bench;
  if (bench > kBenches) throw Refused{"训练场已经满了"};
  const int held = barracks(player).soliders_size() + batch(player, 1).num() + batch(player, 2).num();
  if (held + asked.num() > tables.row("buyTiliCoinLimit", player.role().vip()).num("maxHeroNum"))
    throw Refused{"屯兵数已达到上限!"};
  pay(player, {{coin::gold, kind.num("coinCost") * asked.num()}, {coin::food, kind.num("foodCost") * asked.num()}});
  auto& now = batch(player, bench);
  now.set_cardid(kind.num("cardId"));
  now.set_stage(kind.num("stage"));
  now.set_num(asked.num());
  drill.start(player, kind.num("timeCost") * kMinute * asked.num(), bench);
  barracksChanged(player);
  return {};
}

ProduceTimeReduceResultMessage hurryDrill(const ProduceTimeReduceRequestMessage& asked, Player& player) {
  if (asked.index() < 1 || asked.index() > kBenches || !batch(player, asked.index()).cardid())
    throw Refused{"当前没有生产任务!"};
  const auto& now = batch(player, asked.index());
  const Row kind = player.world.tables.row("soldierTypeConfig", fmt::format("{}_{}", now.cardid(), now.stage()));
  pay(player, coin::diamond, kind.num("speedCost"));
  halve(player, drill, asked.index());
  barracksChanged(player);
  return {};
}

// Technology

TechQueryResultMessage& techs(Player& player) { return player.of<TechQueryResultMessage>(); }
own::TechInfo& desk(Player& player, int n) {
  return n == 1 ? *techs(player).mutable_techone() : *techs(player).mutable_techtwo();
}
Row nextRank(Player& player, int tech) {
  return player.world.tables.row("technologyConfig", tech).rows("childs")[rankOf(player, tech) + 1];
}

void learnt(Player& player, int tech) {
  for (int n = 1; n <= kBenches; ++n)
    if (desk(player, n).id() == tech) desk(player, n).Clear();
  auto* known = find(techs(player).mutable_techs(), &own::TechInfo::id, tech);
  if (!known) {
    known = techs(player).add_techs();
    known->set_id(tech);
  }
  known->set_level(known->level() + 1);
  barracksChanged(player);
}
const Deadline study{"study", learnt};

TechQueryResultMessage tellTechs(const TechQueryRequestMessage&, Player& player) {
  for (int n = 1; n <= kBenches; ++n) desk(player, n).set_resttime(study.left(player, desk(player, n).id()));
  return techs(player);
}

TechLevelUpResultMessage learn(const TechLevelUpRequestMessage& asked, Player& player) {
  needCountry(player);
  const Row next = nextRank(player, asked.techid());
  if (!next) throw Refused{"该科技已达到顶级!"};
  for (int n = 1; n <= kBenches; ++n)
    if (desk(player, n).id() == asked.techid()) throw Refused{"该科技正在升级!"};
  const int free = !desk(player, 1).id() ? 1 : !desk(player, 2).id() ? 2 : 0;
  if (!free) throw Refused{"科技升级槽已满，请稍后再试!"};
  pay(player, coin::gold, next.num("coinCost"));
  desk(player, free).set_id(asked.techid());
  desk(player, free).set_level(next.num("level"));
  study.start(player, next.num("timeCost") * kMinute, asked.techid());
  return {};
}

TechTimeReduceResultMessage hurryStudy(const TechTimeReduceRequestMessage& asked, Player& player) {
  if (!study.left(player, asked.techid())) throw Refused{"当前没有可加速的科技!"};
  pay(player, coin::diamond, nextRank(player, asked.techid()).num("speedCost"));
  halve(player, study, asked.techid());
  return {};
}

// A free place lights a dot only if the player can use it.
bool canDrill(Player& player) {
  return std::ranges::any_of(player.world.tables["soldierTypeConfig"], [&](const Row kind) {
    return kind.num("techLevel") == rankOf(player, kind.num("techId")) &&
           owned(player, coin::gold) >= kind.num("coinCost") && owned(player, coin::food) >= kind.num("foodCost");
  });
}
bool canLearn(Player& player) {
  return std::ranges::any_of(player.world.tables["technologyConfig"], [&](const Row technology) {
    const int id = technology.id();
    const Row next = nextRank(player, id);
    return next && desk(player, 1).id() != id && desk(player, 2).id() != id &&
           owned(player, coin::gold) >= next.num("coinCost");
  });
}
const Dot freeBench{guide_pb::country_produce_havefree, [](Player& player) {
                      return countryOf(player) && (!batch(player, 1).cardid() || !batch(player, 2).cardid()) &&
                             canDrill(player);
                    }};
const Dot freeDesk{guide_pb::country_tech_havefree, [](Player& player) {
                     return countryOf(player) && (!desk(player, 1).id() || !desk(player, 2).id()) && canLearn(player);
                   }};

const Answers registered{produce, hurryDrill, tellTechs, learn, hurryStudy};

}  // namespace

int rankOf(Player& player, int technology) {
  auto* known = find(techs(player).mutable_techs(), &own::TechInfo::id, technology);
  return known ? known->level() : 0;
}

Training trainingOf(Player& player) {
  Training all;
  for (const Row row : player.world.tables["technologyConfig"]) {
    const Row rank = row.rows("childs")[rankOf(player, row.id())];
    const auto adds = rank.text("addPropID");
    const int percent = rank.num("addPropValue");
    if (adds == "hpLimit_prop") all.hp += percent;
    if (adds == "gongjili_prop") all.attack += percent;
    if (adds == "fangyu_prop") all.defence += percent;
  }
  return all;
}

void showWorks(Player& player, ProduceQueryResultMessage& told) {
  told.mutable_produceone()->set_resttime(drill.left(player, 1));
  told.mutable_producetwo()->set_resttime(drill.left(player, 2));
  *told.mutable_techs() = techs(player).techs();
}

void beginAnew(Player& player) {
  auto& home = barracks(player);
  home.clear_soliders();
  home.clear_zhenrongs();
  for (int n = 1; n <= kBenches; ++n) {
    drill.stop(player, n);
    batch(player, n).Clear();
    study.stop(player, desk(player, n).id());
    desk(player, n).Clear();
  }
  techs(player).clear_techs();
  barracksChanged(player);
}

}  // namespace practice::war
