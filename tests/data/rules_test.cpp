/*
 * Checks sort orders and small lookups: cards, equipment, items, grace values, attribute names and
 * screen music. Tests write the few table rows a rule needs through DataTest, then compare ids or
 * texts. Some orders sort the given list in place, while those for equipment and items return
 * entries for just the records that have a table row.
 */
#include "rules.h"

#include "equip.pb.h"
#include "item.pb.h"
#include "fixture.h"
#include "zhenrong.pb.h"

using testing::ElementsAre;

namespace {

class Rules : public DataTest {};

// The card id is 7 throughout, the row that CardFormulas puts into cardInfo.
std::shared_ptr<OneCardItem> card(const std::string& uid, int level, int color, int stage, int power) {
  auto card = std::make_shared<OneCardItem>();
  card->set_carduid(uid);
  card->set_cardid(7);
  card->set_cardlevel(level);
  card->set_colorid(color);
  card->set_stage(stage);
  card->set_zhandouli(power);
  return card;
}

std::string uids(const Records<OneCardItem>& cards) {
  std::string all;
  for (const auto& card : cards) all += card->carduid() + " ";
  return all;
}

TEST_F(Rules, CardOrders) {
  // From a to e each card raises one value over the one before: level, colour, stage, power. Each
  // pair of neighbours is thus decided by a single value.
  Records<OneCardItem> cards = {card("a", 1, 1, 1, 1), card("b", 2, 1, 1, 1), card("c", 2, 3, 1, 1),
                                card("d", 2, 3, 2, 1), card("e", 2, 3, 2, 9)};
  rangeLineupData(cards);
  EXPECT_EQ(uids(cards), "e d c b a ");
  // The difference of these levels does not fit an int, so an order that subtracts would overflow.
  cards = {card("low", INT_MIN, 1, 1, 1), card("high", INT_MAX, 1, 1, 1)};
  rangeLineupData(cards);
  EXPECT_EQ(uids(cards), "high low ");
}

TEST_F(Rules, BagOrdersLeaveOutWhatHasNoRow) {
  table("equipConfig", R"({"1": {"colorID": 3, "type": 2}, "2": {"colorID": 3, "type": 1},
                           "3": {"colorID": 3, "type": 1}, "4": {"colorID": 4, "type": 9}})");
  table("wupingConfig", R"({"1": {"colorID": 2}, "2": {"colorID": 2}, "3": {"colorID": 5}})");
  Records<EquipItem> equips;
  // Higher level wins, then higher colour, then lower type, then higher id: the 1 at level 6
  // leads, 4 beats the rest by colour, and 3 and 2 go before the other 1 by type. Id 99 has the
  // highest level but no row.
  for (const auto& [id, level] : {std::pair(1, 5), {2, 5}, {3, 5}, {99, 9}, {4, 5}, {1, 6}}) {
    equips.push_back(std::make_shared<EquipItem>());
    equips.back()->set_equipid(id);
    equips.back()->set_level(level);
  }
  std::vector<std::pair<int, int>> sorted;
  for (const auto& entry : rangeEquipData(equips)) sorted.push_back({entry.item->equipid(), entry.item->level()});
  EXPECT_THAT(sorted, ElementsAre(std::pair(1, 6), std::pair(4, 5), std::pair(3, 5), std::pair(2, 5), std::pair(1, 5)));
  // The input list keeps its order and its unknown entry.
  EXPECT_EQ(equips[3]->equipid(), 99);

  Records<ItemInfo> items;
  for (const int id : {1, 3, 99, 2}) {
    items.push_back(std::make_shared<ItemInfo>());
    items.back()->set_itemid(id);
  }
  std::vector<int> ids;
  for (const auto& entry : rangeDaojuData(items)) ids.push_back(entry.item->itemid());
  EXPECT_THAT(ids, ElementsAre(3, 2, 1));

  Records<EquipSuipian> suipians;
  for (const auto& [id, number] : {std::pair(1, 5), {2, 5}, {3, 8}}) {
    suipians.push_back(std::make_shared<EquipSuipian>());
    suipians.back()->set_equipsuipianid(id);
    suipians.back()->set_number(number);
  }
  rangeSuipianData(suipians);
  ids.clear();
  for (const auto& suipian : suipians) ids.push_back(suipian->equipsuipianid());
  EXPECT_THAT(ids, ElementsAre(3, 2, 1));
}

TEST_F(Rules, CardFormulas) {
  table("cardInfo", R"({"7": {"growType": 3}})");
  table("cardGraceInfo", R"({"43": {"graceValue": 50}, "53": {"graceValue": 70}})");
  table("cardStageUpConfig", R"({"2": {"graceAddValue": 5}})");
  // Rows are keyed by colour and growType: colour 4 and type 3 give 43, so 50 plus 5 for stage 2.
  // The next colour reads 53 and adds no stage value: 70.
  EXPECT_EQ(getGraceValue(*card("", 1, 4, 2, 0), Grace::current), 55);
  EXPECT_EQ(getGraceValue(*card("", 1, 4, 2, 0), Grace::nextColor), 70);
  OneCardItem unknown;
  EXPECT_EQ(getGraceValue(unknown, Grace::current), 0);
}

TEST_F(Rules, AttributeNames) {
  EXPECT_EQ(getInfoName(10).label, "防御");
  EXPECT_EQ(getInfoName(10).field, "fangyu_prop");
  EXPECT_TRUE(getInfoName(10).percent);
  EXPECT_EQ(getInfoName(20).field, "gongjili_prop");
  EXPECT_EQ(getTalentInfoName(16).field, "mingzhongProp");
  // Gaps inside the range and ids past either end give an empty label.
  for (const int id : {-1, 0, 4, 21}) EXPECT_EQ(getInfoName(id).label, "") << id;
  for (const int id : {0, 15, 17}) EXPECT_EQ(getTalentInfoName(id).label, "") << id;
}

TEST_F(Rules, ScreenMusic) {
  // Row numbers join the two tables: screen PvpItem is in row 1, whose bgMusic is arena_bgm. A
  // list of screens is split at spaces, a path counts by its last part, MainPanel in row 0 gives
  // stage_select_bgm, and row 20 has no music.
  table("sysOpen", R"({"1": {"bgMusic": "arena_bgm"}, "4": {"bgMusic": "guild_bgm"}, "20": {"minLevel": 6}})");
  table("clientSystemConfig", R"({"1": {"screen": "PvpItem"}, "20": {"screen": "Shop"}, "0": {"screen": "MainPanel"},
                                  "4": {"screen": "HaveGonghuiItem NoHaveGonghuiItem"}})");
  for (const auto& [key, music] : std::map<std::string, std::string>{{"PvpItem", "arena_bgm"},
                                                                     {"mainItem/PvpItem", "arena_bgm"},
                                                                     {"MainPanel", "stage_select_bgm"},
                                                                     {"NoHaveGonghuiItem", "guild_bgm"},
                                                                     {"Shop", ""},
                                                                     {"MailPanel", ""},
                                                                     {"BuyGoodsPanel", ""}})
    EXPECT_EQ(getSysSoundName(key), music) << key;
}

}  // namespace
