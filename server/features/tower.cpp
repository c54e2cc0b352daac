// The mine of the magic dragon. Three floors are a stretch: it pays a chest for every three stars, ends with a blessing
// on sale, and has an elite boss at its end. Who loses climbs again from the top, without the blessings.
#include "account.pb.h"
#include "answers.h"
#include "days.h"
#include "fight.h"
#include "goods.h"
#include "lists.h"
#include "strength.h"
#include "tries.h"
#include "tower.pb.h"
#include "world.h"

namespace practice {
namespace {

// Runs one player's climb: layers are fought one at a time or swept, each win pays coins and
// stars, and stars buy blessings that count in later tower fights. The climb's state is the kept
// query message itself, plus two plain numbers for the stars of the current stretch and the layers
// won perfectly. Both climb and sweep pay and move on through winLayer, then call meetMerchant,
// which needs the new layer. A reset goes back to layer 1 through begin, but the records stay.
// Elite bosses hang on the same progress: winLayer opens them and fightBoss has them beaten in
// order.
constexpr int kStretch = 3, kMerchantEvery = 4, kBossFights = 3, kRanked = 50, kMostStars = 3;

using namespace netmessage::tower_pb;
using Tower = TowerQueryResultMessage;
// The message that answers the query is also the stored state, so a change through this reference
// is what the next query tells.
Tower& towerOf(Player& player) { return player.of<Tower>(); }
// Past the last layer the row is empty and tests as false; climb uses that to find out whether
// there is a next layer.
Row layerRow(Player& player, int layer) { return player.world.tables.row("towerLayerConfig", layer); }

// What all blessings together are worth in a fight.
void bless(Player& player, Strength& s) {
  // These are added as they are, point by point, whatever the fighter had before.
  const std::map<std::string, int Strength::*> chances{{"BAOJILV", &Strength::critical},
                                                       {"KANGBAOPROP", &Strength::steady},
                                                       {"MINGZHONGPROP", &Strength::hit},
                                                       {"SHANBIPROP", &Strength::dodge},
                                                       {"XIXUEPROP", &Strength::drain}};
  // These are percentages of what the fighter already has: 1000 hp with a blessing of 15 become
  // 1000 + 1000 * 15 / 100 = 1150.
  const std::map<std::string, int Strength::*> amounts{
      {"HP", &Strength::hp}, {"GONGJILI", &Strength::attack}, {"FANGYU", &Strength::defence}};
  // Each key stands in the list once, since take adds to the entry that is there. So percentages
  // add up and don't compound: 10 and 20 give 30 percent, not 32. The product is made in 64 bits,
  // as a large hp times the percentage could overflow an int.
  for (auto& one : player.of<AttributeQueryResultMessage>().attrarray()) {
    if (auto at = chances.find(one.attributekey()); at != chances.end()) s.*at->second += one.attributevalue();
    if (auto at = amounts.find(one.attributekey()); at != amounts.end())
      s.*at->second += int(int64_t(s.*at->second) * one.attributevalue() / 100);
  }
}

// Blessings

Row blessing(Player& player, int stars, int id) {
  for (const Row row : player.world.tables.row("towerAttributeConfig", stars).rows("items"))
    if (row.num("id") == id) return row;
  // An empty row tests as false; addAttribute relies on that to refuse an id that the table
  // doesn't have for this price.
  return {};
}

// Draws one of the blessings that cost this many stars, all equally likely to be asked for by
// index. 0 means that the table has none at this price.
int anyBlessing(Player& player, int stars) {
  const auto all = player.world.tables.row("towerAttributeConfig", stars).rows("items");
  return all.empty() ? 0 : all[size_t(player.roll(int(all.size())))].num("id");
}

// Offers three blessings that raise different things, so that there is a choice.
void offerBlessings(Player& player) {
  auto& tower = towerOf(player);
  // The cheapest blessing costs three stars, so with fewer there is nothing to choose and the
  // client isn't made to ask.
  tower.set_isneedaddattribute(tower.currentstar() >= 3);
  tower.clear_attributeidarray();
  std::set<std::string> raised;
  // The order is part of the contract: addAttribute finds the offer for 3, 6 or 9 stars at index
  // 0, 1 or 2.
  for (int stars : {3, 6, 9}) {
    int id = anyBlessing(player, stars);
    // Draws again while the attribute is already among the offers. After 20 more draws the last
    // one is taken even if it repeats, so a table with little variety can't hang the loop.
    for (int tries = 20; tries && !raised.insert(blessing(player, stars, id).text("attributeName")).second; --tries)
      id = anyBlessing(player, stars);
    tower.add_attributeidarray(id);
  }
}

// Pays the stars and adds the blessing to the sum of its kind. It doesn't check the price: the
// caller has to make sure that currentstar covers it. What comes back is only the new gain, not
// the sum, because the sweep reports it stretch by stretch.
AttributeStruct take(Player& player, int stars, int id) {
  const auto row = blessing(player, stars, id);
  AttributeStruct gained;
  gained.set_attributekey(row.text("attributeName"));
  gained.set_attributevalue(row.num("attributeVale"));
  auto& all = *player.of<AttributeQueryResultMessage>().mutable_attrarray();
  auto* sum = find(&all, &AttributeStruct::attributekey, gained.attributekey());
  if (!sum) (sum = all.Add())->set_attributekey(gained.attributekey());
  sum->set_attributevalue(sum->attributevalue() + gained.attributevalue());
  auto& tower = towerOf(player);
  tower.set_currentstar(tower.currentstar() - stars);
  // Closes the offer, so that one stretch gives one blessing however many stars are left.
  tower.set_isneedaddattribute(false);
  return gained;
}

AddAttributeResultMessage addAttribute(const AddAttributeRequestMessage& asked, Player& player) {
  auto& tower = towerOf(player);
  // The price tells the place in the offer: 6 stars give 6 / 3 - 1 = 1, the second one. 0 stars
  // give -1, which the range check below turns away.
  const int stars = asked.needstar(), offer = stars / 3 - 1;
  // The range has to be tested before the array is read, as the number of stars comes from the
  // client.
  const bool offered = stars % 3 == 0 && offer >= 0 && offer < tower.attributeidarray_size() &&
                       tower.attributeidarray(offer) == asked.attributeid();
  if (!tower.isneedaddattribute() || !offered || !blessing(player, stars, asked.attributeid()))
    throw Refused{"现在不能添加属性"};
  if (tower.currentstar() < stars) throw Refused{"星数不足"};
  take(player, stars, asked.attributeid());
  return {};
}

// Climbing

// A chest opens with the third, the sixth and the ninth star of a stretch.
Awards chests(Player& player, int layer, int stars) {
  // A reference to the stored number, so both assignments below are kept for the next layer.
  auto& all = player.number("tower stars in stretch");
  if (layer % kStretch == 1) all = 0;
  const int64_t before = std::exchange(all, all + stars);
  // The highest chest reached so far. With 2 stars before and 2 now, the sum is 4 and the chest is
  // 3; as 2 < 3 it opens. With 3 stars more, the sum is 7 and chest 6 opens, as 4 < 6. A layer
  // gives at most three stars, so no chest is jumped over.
  const int chest = int(all / 3 * 3);
  if (before >= chest) return {};
  // Layers 1 to 3 belong to row 1, layers 4 to 6 to row 2: (4 + 2) / 3 = 2.
  auto stretch = player.world.tables.row("towerBigLayerAwardConfig", (layer + kStretch - 1) / kStretch);
  return grant(player, awardsOf(stretch.rows("childs")[chest].rows("awards")));
}

void meetMerchant(Player& player) {
  auto& tower = towerOf(player);
  // The layer is already the next one after a win, so the merchant comes when layer 3, 7 or 11 has
  // been won, and after any defeat.
  tower.set_isshowsecretshop(tower.islosed() || tower.currentlayer() % kMerchantEvery == 0);
  tower.set_isbuy(false);
  const auto offers = player.world.tables["towerFailShopConfig"];
  // An offer is drawn even when the merchant stays hidden; buyOffer looks at the flag first. 0
  // stands for an empty table.
  tower.set_shopitemid(offers.empty() ? 0 : int(std::next(offers.begin(), player.roll(int(offers.size())))->num("id")));
}

struct Climbed {
  int gold = 0, coins = 0;
  Awards chest;
};
// Pays for the current layer and moves on to the next. It trusts the caller that the layer was won
// and that the table has a row for these stars. Both a fight and a sweep go through here, so their
// rewards and records can't drift apart.
Climbed winLayer(Player& player, int stars) {
  auto& tower = towerOf(player);
  const int layer = tower.currentlayer();
  const auto way = layerRow(player, layer).rows("childMap")[stars];
  Climbed won{way.num("goldCoin"), way.num("towerCoin"), {}};
  grant(player, {{coin::gold, won.gold}, {coin::tower, won.coins}});
  won.chest = chests(player, layer, stars);
  // Three counts: currentstar is what can still be spent, statisticsstar the total of this climb,
  // and historystar the best total ever, by which the player is ranked.
  tower.set_currentstar(tower.currentstar() + stars);
  tower.set_statisticsstar(tower.statisticsstar() + stars);
  tower.set_historystar(std::max(tower.historystar(), tower.statisticsstar()));
  tower.set_currentlayer(layer + 1);
  auto& perfect = player.number("tower perfect layers");  // a sweep goes so far
  // Grows only without a gap: with 4 perfect layers, three stars on layer 5 make it 5, while three
  // stars on layer 7 change nothing. Sweeping layers that are counted already leaves it alone.
  if (stars == kMostStars && perfect == layer - 1) perfect = layer;
  auto& elite = player.of<BossQueryResultMessage>();
  // One boss opens with each finished stretch: layer 7 gives 7 / 3 = 2. The maximum below keeps
  // bosses open when a new climb starts from layer 1.
  const int opened = std::min(layer / kStretch, int(player.world.tables["towerBossConfig"].size()));
  elite.set_maxcanchallengeid(std::max(elite.maxcanchallengeid(), opened));
  did(player, deed::climbedTower, layer);
  return won;
}

TowerFightResultMessage climb(const TowerFightRequestMessage& asked, Player& player) {
  auto& tower = towerOf(player);
  if (tower.islosed()) throw Refused{"挑战失败，请重置后再次挑战"};
  // An unknown layer or number of stars gives an empty row, which is refused on the next line.
  const auto way = layerRow(player, asked.layer()).rows("childMap")[asked.star()];
  if (asked.layer() != tower.currentlayer() || !way) throw Refused{"请挑战当前层"};
  const auto guards = escorted(way.num("showMonsterID"), way.num("monster_level"), 4);
  // The blessings are handed in as a rule of this one fight; the player's own strength isn't
  // changed.
  const FightRules rules{.raise = [&player](Strength& s) { bless(player, s); }};
  auto result = outcomeOf<TowerFightResultMessage>(makeFight(player, kCardPos_Tower, guards, rules), player);
  if (result.success()) {
    const auto won = winLayer(player, asked.star());
    result.set_gold(won.gold);
    result.set_towercoin(won.coins);
    show(won.chest, result.mutable_awards());
    // An offer comes after layers 3, 6, 9 and so on, but not after the very last layer, where no
    // fight is left for it. Winning any other layer withdraws an offer that wasn't used; its stars
    // stay.
    if (asked.layer() % kStretch == 0 && layerRow(player, asked.layer() + 1)) offerBlessings(player);
    else tower.set_isneedaddattribute(false);
  } else {
    tower.set_islosed(true);
  }
  meetMerchant(player);
  return result;
}

// Passes all layers up to the last one that was won with three stars, and buys the best blessing of each stretch.
TowerSweepResultMessage sweep(const TowerSweepRequestMessage&, Player& player) {
  auto& tower = towerOf(player);
  const int last = int(player.number("tower perfect layers"));
  if (tower.islosed()) throw Refused{"挑战失败，请重置后再次挑战"};
  if (tower.isneedaddattribute()) throw Refused{"请选择要添加的属性"};
  if (tower.currentlayer() > last) throw Refused{"三星通关过的层才能扫荡"};
  TowerSweepResultMessage result;
  while (tower.currentlayer() <= last) {
    // Goes to the end of the stretch or to the last perfect layer, whichever comes first: from
    // layer 5 with 20 perfect layers, (5 + 2) / 3 * 3 = 6. The outer loop ends because winLayer
    // moves the current layer on.
    const int first = tower.currentlayer(), end = std::min(last, (first + kStretch - 1) / kStretch * kStretch);
    int gold = 0, coins = 0;
    Awards found;
    for (int layer = first; layer <= end; ++layer) {
      const auto won = winLayer(player, kMostStars);
      gold += won.gold;
      coins += won.coins;
      for (auto& award : won.chest) {
        // The same item from several chests is shown as one entry with the counts added.
        auto same = std::ranges::find(found, award.id, &Award::id);
        same == found.end() ? found.push_back(award) : void(same->count += award.count);
      }
    }
    show(found, result.add_items()->mutable_items());
    result.add_startlayer(first);
    result.add_endlayer(end);
    result.add_awardcoin(gold);
    result.add_awardtowercoin(coins);
    // Added even if no blessing follows, so that the lists of the result keep one entry per
    // stretch at the same index.
    auto& gained = *result.add_attrs();
    // The dearest price the stars can cover, at most 9: 7 stars pay for 6, and 13 pay for 9 and
    // leave 4.
    const int stars = std::min(9, tower.currentstar() / 3 * 3);
    // A sweep that stops within a stretch buys nothing and keeps its stars for the stretch's end.
    if (end % kStretch == 0 && stars) gained = take(player, stars, anyBlessing(player, stars));
  }
  meetMerchant(player);
  return result;
}

// Starts a climb from nothing. The best total, the perfect layers and the opened bosses are left
// out on purpose of what is cleared: without the perfect layers there would be nothing to sweep
// after a reset.
void begin(Player& player) {
  auto& tower = towerOf(player);
  tower.set_currentlayer(1);
  tower.set_currentstar(0);
  tower.set_statisticsstar(0);
  tower.set_isneedaddattribute(false);
  tower.set_islosed(false);
  tower.set_isshowsecretshop(false);
  player.number("tower stars in stretch") = 0;
  player.of<AttributeQueryResultMessage>().Clear();
}

// A climb that stands at layer 1 can be reset only if it was lost there; otherwise a reset would
// be used up for nothing.
void needBegun(const TowerQueryResultMessage& tower) {
  if (tower.currentlayer() == 1 && !tower.islosed()) throw Refused{"还没有开始挑战，不用重置"};
}

const Tries resets{"tower resets", 1};

// Copies the counters into the kept message, which doesn't follow them by itself. It has to run
// after each use or purchase, or the client is told old counts.
TowerQueryResultMessage& countResets(Player& player) {
  auto& tower = towerOf(player);
  tower.set_surplusfreeresetcount(resets.left(player));
  tower.set_alreaybuycount(int(resets.bought(player)));
  return tower;
}

TowerResetResultMessage reset(const TowerResetRequestMessage&, Player& player) {
  auto& tower = towerOf(player);
  if (!resets.left(player)) throw Refused{"免费重置次数用尽"};
  needBegun(tower);
  // Comes after both checks, so that a refused reset costs no try.
  resets.use(player);
  countResets(player);
  begin(player);
  return {};
}

// Sells what can be bought a few times a day; VIPs can buy it more often.
void buyOnce(Player& player, const char* table, const char* limit, int bought) {
  const auto vip = player.world.tables.row("buyTiliCoinLimit", player.role().vip());
  if (bought >= vip.num(limit)) throw Refused{"今日已经没有购买次数,明天再来吧!"};
  pay(player, coin::diamond, player.world.tables.row(table, 1).num("needDiamond"));
}

void buyReset(const BuyResetCountRequestMessage&, Player& player) {
  needBegun(towerOf(player));
  buyOnce(player, "buyTower", "buyTowerResetLimit", int(resets.bought(player)));
  resets.buy(player);
  const auto& tower = countResets(player);
  auto& result = player.of<BuyResetCountResultMessage>();
  result.set_surplusfreeresetcount(tower.surplusfreeresetcount());
  result.set_alreaybuycount(tower.alreaybuycount());
}

BuyResultMessage buyOffer(const BuyRequestMessage&, Player& player) {
  auto& tower = towerOf(player);
  if (!tower.isshowsecretshop() || tower.isbuy()) throw Refused{"商人已经没有货了"};
  for (const Row offer : player.world.tables["towerFailShopConfig"]) {
    // If the offer has left the table, the loop ends without a match, and the refusal below comes
    // before anything is paid.
    if (offer.num("id") != tower.shopitemid()) continue;
    pay(player, coin::diamond, offer.num("currentCost"));
    grant(player, offer.num("itemID"), offer.num("itemNum"), offer.num("itemColor"));
    tower.set_isbuy(true);
    return {};
  }
  throw Refused{"商人已经没有货了"};
}

// Elite bosses

const Tries bossFights{"elite fights", kBossFights};

BossQueryResultMessage& countBossFights(Player& player) {
  auto& elite = player.of<BossQueryResultMessage>();
  elite.set_surpluscount(bossFights.left(player));
  elite.set_alreaybuybosscount(int(bossFights.bought(player)));
  return elite;
}

BossFightResultMessage fightBoss(const BossFightRequestMessage& asked, Player& player) {
  auto& elite = player.of<BossQueryResultMessage>();
  const int id = asked.bossid();
  const auto boss = player.world.tables.row("towerBossConfig", id);
  // A boss must be both opened by the climb and next in turn: with 4 open and 2 beaten, boss 3 can
  // be fought but 4 can't. Beaten ones can be fought again.
  if (!boss || id > elite.maxcanchallengeid() || id > elite.maxkilledbossid() + 1) throw Refused{"首领还没有开启"};
  if (elite.surpluscount() <= 0) throw Refused{"今天的精英挑战次数已用完"};
  // The guards grow by 15 levels per boss: 29 for the first, 44 for the second. No rules are
  // passed, so the blessings of the climb don't count here.
  const auto fight = makeFight(player, kCardPos_TowerBoss, escorted(boss.num("showMonsterID"), 14 + 15 * id, 2));
  // The try is spent before the outcome is looked at, so a defeat costs one as well.
  bossFights.use(player);
  countBossFights(player);
  auto result = outcomeOf<BossFightResultMessage>(fight, player);
  if (!result.success()) return result;
  // Has to be settled before the next line raises the record, or the first victory would get the
  // normal awards.
  const bool first = id > elite.maxkilledbossid();
  elite.set_maxkilledbossid(std::max(elite.maxkilledbossid(), id));
  auto awards =
      player.world.tables.row(first ? "towerBossFirstAwardConfig" : "towerBossNormalAwardConfig", id).rows("awards");
  show(grant(player, awardsOf(awards)), result.mutable_awards());
  did(player, deed::beatTowerBoss, id);
  return result;
}

void buyBossFights(const BuyBossResetCountRequestMessage&, Player& player) {
  auto& elite = player.of<BossQueryResultMessage>();
  if (elite.surpluscount() > 0) throw Refused{"挑战次数为0时才能重置"};
  buyOnce(player, "buyTowerBoss", "buyTowerBossResetLimit", elite.alreaybuybosscount());
  // One purchase brings a full set of three fights. elite refers to the kept message, so after the
  // recount below it holds the new numbers.
  bossFights.buy(player, kBossFights);
  countBossFights(player);
  auto& result = player.of<BuyBossResetCountResultMessage>();
  result.set_surpluscount(elite.surpluscount());
  result.set_alreaybuybosscount(elite.alreaybuybosscount());
}

// The ranking: the best fifty, and the player wherever he is.
TowerRankQueryResultMessage ranking(const TowerRankQueryRequestMessage&, Player& player) {
  constexpr int kSystem = 114;  // the mine
  const int opens = player.world.tables.row("sysOpen", kSystem).num("minLevel");
  const int most = kMostStars * int(player.world.tables["towerLayerConfig"].size());
  std::vector<TowerRankStruct> all;
  auto add = [&all](const std::string& name, int level, int head, int stars) {
    auto& one = all.emplace_back();
    one.set_playername(name);
    one.set_playerlevel(level);
    one.set_headid(head);
    one.set_maxstar(stars);
  };
  auto& role = player.role();
  const int own = towerOf(player).historystar();
  // Added before the others: the sort is stable, so he stands ahead of those with equal stars.
  // Without any star he isn't listed.
  if (own) add(role.playername(), role.level(), role.headcardid(), own);
  for (auto& one : captainsOf(player))
    if (one.level >= opens)
      add(one.name, one.level, one.headCardID, std::min(most - 1, most * (one.level - opens + 4) / 40));
  std::ranges::stable_sort(all, std::greater(), &TowerRankStruct::maxstar);
  TowerRankQueryResultMessage result;
  for (int i = 0; i < int(all.size()); ++i) {
    all[size_t(i)].set_rank(i + 1);
    // The list runs on past the fiftieth, because the player's own row is kept at whatever rank it
    // has.
    if (i < kRanked || all[size_t(i)].playername() == role.playername()) *result.add_rankitems() = all[size_t(i)];
  }
  return result;
}

const OnDate today([](Player& player) {
  auto& tower = countResets(player);
  // A new record says layer 0, which no row answers to; the climb starts at 1. Apart from this a
  // new day renews only the counts, and a climb goes on where it stood.
  if (!tower.currentlayer()) tower.set_currentlayer(1);
  player.push(tower);
  player.push(countBossFights(player));  // for pages that are open
});

// "tower 12": so many layers were won with three stars, and the climb begins anew.
const Command won("tower", [](Player& player, std::istream& words) {
  int count = 0;
  words >> count;
  begin(player);
  for (int layer = 1; layer <= count && layerRow(player, layer); ++layer) winLayer(player, kMostStars);
  begin(player);
});

const Answers registered{asKept<TowerQueryRequestMessage>,
                         asKept<AttributeQueryRequestMessage>,
                         asKept<BossQueryRequestMessage>,
                         climb,
                         reset,
                         buyReset,
                         addAttribute,
                         buyOffer,
                         sweep,
                         fightBoss,
                         buyBossFights,
                         ranking};

}  // namespace
}  // namespace practice
