/*
 * Checks how JSON tables are parsed and read through config(). A table is written to disk first
 * and parsed on first use; rows, fields and lists are then reached by chained lookups that give
 * empty values where something is missing. Problems show in the log and in unknownFields(), so the
 * tests of bad input look there.
 */
#include "fixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Tables : public DataTest {};

TEST_F(Tables, RowsAreFoundByNumberAndText) {
  table("cardInfo", R"({
    "10010002": {"cardName": "\"Jo\" \u6d77", "raceID": 2, "factor": 1.5, "voice": "nanny", "basicImage": 1,
                 "resourceID": 17, "coin": 5000000000, "leader": true, "typeID": "3", "gender": null},
    "10010001": {"cardName": "Ann"}})");
  const Row card = config().cardinfo()[10010002];
  EXPECT_EQ(config().cardinfo()["10010002"].text("cardName"), "\"Jo\" 海");
  EXPECT_EQ(card.num("raceID"), 2);
  EXPECT_EQ(card.real("factor"), 1.5);
  // Reading converts: 1.5 is cut to 1, the number 17 becomes text, the text 3 becomes a number.
  EXPECT_EQ(card.num("factor"), 1);
  EXPECT_EQ(card.text("factor"), "1.5");
  EXPECT_EQ(card.text("resourceID"), "17");
  EXPECT_EQ(card.num("typeID"), 3);
  EXPECT_EQ(card.real("coin"), 5e9);
  // The stored 5000000000 is past int and stops at its maximum instead of wrapping.
  EXPECT_EQ(card.num("coin"), std::numeric_limits<int>::max());
  EXPECT_TRUE(card.flag("basicImage") && card.flag("leader") && !card.flag("voice"));
  EXPECT_EQ(card.text("gender"), "");
  EXPECT_EQ(card.id(), 10010002);
  EXPECT_FALSE(config().cardinfo()[1]);
  EXPECT_EQ(config().cardinfo()[1].rows("items")[0].num("itemID"), 0);
}

TEST_F(Tables, RowsComeInNumericOrderThenTheOthers) {
  std::string json = "{";
  // Each row carries its own key, so a lookup that lands in a wrong row shows.
  const auto add = [&](auto key) { json += fmt::format("\"{}\": {{\"n\": \"{}\"}},", key, key); };
  for (const char* key : {"b", "10", "9", "a", "100", "1_2"}) add(key);
  for (int i = 20; i < 40; ++i) add(i);  // long enough to be hashed
  json.back() = '}';
  table("vipInfoConfig", json);
  std::vector<std::string> keys;
  for (const Row row : config().table("vipInfoConfig")) {
    keys.push_back(row.key());
    EXPECT_EQ(row.text("n"), row.key());
    EXPECT_EQ(config().table("vipInfoConfig")[row.key()].text("n"), row.key());
  }
  ASSERT_EQ(keys.size(), 26);
  EXPECT_THAT(std::vector(keys.begin(), keys.begin() + 3), ElementsAre("9", "10", "20"));
  // Numbers sort by value, so 100 follows 39; the rest keep the order they were written in, b
  // before a.
  EXPECT_THAT(std::vector(keys.end() - 4, keys.end()), ElementsAre("100", "b", "a", "1_2"));

  const Row table = config().table("vipInfoConfig");
  std::vector<Row> copy(table.begin(), table.end());
  std::ranges::sort(copy, std::greater<>(), &Row::id);
  EXPECT_EQ(copy[0].id(), 100);
  EXPECT_EQ(table.begin()->id(), 9);
}

TEST_F(Tables, ListsAndSingleRecords) {
  table("captainConfig", R"({"DIYLevelLimit": 12, "cost": [5, 7.5],
                             "items": [{"id": 1}, {"id": 2, "more": 1}, {"id": 3}]})");
  // This table is one record: its fields stand at the top, with no row key between.
  const Row row = config().captainConfig();
  EXPECT_EQ(row.num("DIYLevelLimit"), 12);
  EXPECT_EQ(row.rows("cost")[1].real(), 7.5);
  EXPECT_FALSE(row.rows("cost")[2]);
  std::vector<int> ids;
  for (const Row item : row.rows("items")) ids.push_back(item.num("id") * 10 + item.num("more"));
  EXPECT_THAT(ids, ElementsAre(10, 21, 30));
}

TEST_F(Tables, AFieldThatNoRowHasIsNamedOnce) {
  table("cardInfo", R"({"1": {"cardName": "Ann"}, "2": {"cardName": "Jo", "voice": "a"}})");
  for (int i = 0; i < 3; ++i) config().cardinfo()[1].text("cardNam");
  // Row 2 has a voice, so its absence from row 1 is not reported. Nor is reading from row 7, which
  // does not exist, or asking with has().
  config().cardinfo()[1].text("voice");
  config().cardinfo()[7].text("nothing");
  EXPECT_FALSE(config().cardinfo()[1].has("gongjili"));
  EXPECT_THAT(config().unknownFields(), ElementsAre("config/cardInfo.json: cardNam"));
  EXPECT_THAT(logging::recent(), ElementsAre(HasSubstr("cardNam")));
}

TEST_F(Tables, BrokenAndMissingFilesAreNamedOnceAndEmpty) {
  // In turn: nothing, an open brace, text after the end, a number with a leading zero, bytes that
  // are not UTF-8, a lone number, a missing colon.
  for (const char* json : {"", "{", R"({"1": {"a": 1}} x)", R"({"1": 01})", "[\"\xff\"]", "5", R"({"1": {"a" 1}})"}) {
    logging::clearRecent();
    // A new Config has not read sysOpen yet, so each round parses its own text.
    restart();
    table("sysOpen", json);
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(config().sysOpen().empty()) << json;
    EXPECT_THAT(logging::recent(), ElementsAre(HasSubstr("config/sysOpen.json is broken"))) << json;
  }
  logging::clearRecent();
  EXPECT_EQ(config().table("buyCoin")[1].num("needDiamond") + config().table("buyCoin")[2].num("needDiamond"), 0);
  EXPECT_THAT(logging::recent(), ElementsAre(HasSubstr("config/buyCoin.json is missing")));
}

TEST_F(Tables, ADownloadedTableReplacesThePackedOne) {
  table("buyCoin", R"({"1": {"needDiamond": 10}})");
  write("writable/upd/config/buyCoin.json", R"({"1": {"needDiamond": 20}})");
  EXPECT_EQ(config().table("buyCoin")[1].num("needDiamond"), 20);
}

TEST_F(Tables, FashionForms) {
  table("equipShizhuangConfig", R"({"1": {"cardId": 5, "relatedCardId": 51},
                                    "2": {"cardId": 5, "relatedCardId": 52}})");
  // The first lookup goes from a card to its forms, the reverse one from a form to its row; asked
  // the wrong way, both come back empty.
  EXPECT_THAT(config().equipShizhuangCheckConfig(5), ElementsAre(51, 52));
  EXPECT_THAT(config().equipShizhuangCheckConfig(51), IsEmpty());
  EXPECT_EQ(config().equipShizhuangReverseConfig(52).num("cardId"), 5);
  EXPECT_FALSE(config().equipShizhuangReverseConfig(5));
}

// What takes the most for its size: single digits, and rows of one number.
TEST_F(Tables, ATableTakesAtMostFiveTimesItsFile) {
  std::string digits = "{\"1\":[1", rows = "{\"0\":0", shortRows = "{\"0\":{\"a\":1}";
  for (int i = 1; i < 5000; ++i) {
    digits += ",1";
    rows += fmt::format(",\"{}\":{}", i, i % 10);
    shortRows += fmt::format(",\"{}\":{{\"a\":1}}", i);
  }
  for (const auto& json : {digits + "]}", rows + "}", shortRows + "}"}) {
    std::string error;
    const auto file = TableFile::parse("table", json, error);
    ASSERT_TRUE(file) << error;
    // In the list of digits each number takes two bytes of text, so it may take about ten in
    // memory.
    EXPECT_LE(file->bytes(), json.size() * 5);
  }
}

}  // namespace
