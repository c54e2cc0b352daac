/*
 * Pins down how JSON text is written and read back: field order, number formats, conversions
 * between text and numbers, and what lookups give where nothing is.
 */
#include "json.h"

#include <gmock/gmock.h>

#include "split.h"

TEST(Json, KeepsOrderAndPlainNumbers) {
  Json order;
  order.set("time", 1700000000123.0).set("money", 6).set("billno", "6").set("rate", 0.5).set("ok", true);
  // Setting money again replaces 6 by 30 but keeps its second place.
  order.set("list", Json::array().add("a").add(Json())).set("money", 30);
  const std::string text = R"({"time":1700000000123,"money":30,"billno":"6","rate":0.5,"ok":true,"list":["a",null]})";
  EXPECT_EQ(order.dump(), text);
  EXPECT_EQ(Json::parse(text)->dump(), text);
}

TEST(Json, ReadsWhatServicesMixUpAndNothingWhereNothingIs) {
  // The value of big is 2^64-1, past a signed 64-bit integer, and must not make the whole parse
  // fail.
  const auto json = Json::parse(R"({"a": "12", "b": 12, "c": {"d": [1, {"e": "x"}]}, "big": 18446744073709551615})");
  ASSERT_TRUE(json);
  EXPECT_EQ((*json)["a"].num(), 12);
  EXPECT_EQ((*json)["b"].text(), "12");
  EXPECT_EQ((*json)["c"]["d"][1]["e"].text(), "x");
  EXPECT_TRUE((*json)["c"]["no"][7]["such"].isNull());
  EXPECT_EQ((*json)["c"]["d"][9].text() + (*json)["no"].text(), "");
  EXPECT_EQ((*json)["a"]["b"].num() + (*json)["c"].num(), 0);
  for (auto bad : {"", "{", "{\"a\":1}x", "\xff"}) EXPECT_FALSE(Json::parse(bad)) << bad;
}

TEST(Split, KeepsEmptyPieces) {
  EXPECT_THAT(split("a,,b,", ','), testing::ElementsAre("a", "", "b", ""));
  EXPECT_THAT(split("", ','), testing::ElementsAre(""));
}
