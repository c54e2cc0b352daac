// The colour markup and the models of features that are gone.
#include "../features/fixture.h"
#include "colour_markup.h"
#include "label.h"
#include "models.h"

using namespace legacy;

namespace {

Json json(const std::string& text) { return Json::parse(text).value(); }

TEST(ColourMarkup, GivesEachRunTheColourOfTheInnermostTag) {
  const struct {
    const char *text, *runs;
  } cases[] = {
      {"", ""},
      {"plain > text", "plain > text:ffffff"},
      {"a<color:0xFF0000>b</color>c", "a:ffffff b:ff0000 c:ffffff"},
      {"<color:0x112233>a<color:0x00FF00>b</color>c</color>", "a:112233 b:00ff00 c:112233"},
      {"same<color:0xFF0000>same</color>", "same:ffffff same:ff0000"},
      {"lost<color:0xFF0000>kept", "kept:ff0000"},  // the tag before it never closes
      {"a</color></color>b", "a:ffffff"},           // nor does a tag stand around what follows
      {"<color:0xFF0000></color>", ""},
      {"红<color:0xFF0000>色</color>", "红:ffffff 色:ff0000"},
  };
  for (auto& c : cases) {
    std::string runs;
    for (auto& run : getMsgData(c.text))
      runs += fmt::format("{}{}:{:02x}{:02x}{:02x}", runs.empty() ? "" : " ", run.data, run.color.r, run.color.g,
                          run.color.b);
    EXPECT_EQ(runs, c.runs) << c.text;
  }
}

TEST(ColourMarkup, ATagMayLink) {
  const auto runs = getMsgData("<color:0xFF0000 type=3 panel=\"MailPanel\" data=\"7\">letter</color> here");
  ASSERT_EQ(runs.size(), 2u);
  EXPECT_EQ(runs[0].link, (LinkData{3, "MailPanel", "7"}));
  EXPECT_FALSE(runs[1].link);
  for (auto* text : {"0x0A141E", "#0A141E", "0A141E", "0A141Exyz"})
    EXPECT_EQ(ConvertHexToRGB(text), (Color{10, 20, 30})) << text;
}

struct Markup : RoomTest {};
TEST_F(Markup, RunsStandSideBySide) {
  const auto [row, width] = getColorStringNode("ab<color:0xFF0000>cd</color>", {});
  ASSERT_EQ(row->children().size(), 2u);
  EXPECT_FLOAT_EQ(row->children()[1]->x(), row->children()[0]->width());
  EXPECT_FLOAT_EQ(width, row->children()[0]->width() + row->children()[1]->width());
}

struct Tables : OldTables {
  std::map<std::string, Json> all{
      {"beike 1", json(R"({"resourceID":7,"soulType":11,"soulRange":1,"soulLevel":1})")},
      {"beike 2", json(R"({"resourceID":8,"soulType":12,"soulRange":2,"soulLevel":1})")},
      {"beikeCompose 11", json(R"({"buildSoulID":2,"composeNum":9,"decomposeNum":3})")},
      {"beikeCompose 12", json(R"({"buildSoulID":1,"composeNum":4,"decomposeNum":5})")},
      {"beikePro 1_1", json(R"({"soulInitExp":50})")},
      {"beikePro 2_1", json(R"({"soulInitExp":80})")},
      {"baoshi 5", json(R"({"baoshiID":5,"nextID":0,"baoshiLevel":2,"baoshiName":"红宝石"})")},
      {"partner 3", json(R"({"relationNeed":10,"type":0,"HP":99,"iq":4})")}};
  Json row(std::string_view table, const std::string& id) const override {
    const auto at = all.find(fmt::format("{} {}", table, id));
    return at == all.end() ? Json() : at->second;
  }
  std::vector<Json> rows(std::string_view table) const override {
    std::vector<Json> list;
    for (auto& [key, row] : all)
      if (key.starts_with(std::string(table) + " ")) list.push_back(row);
    return list;
  }
} const tables;

TEST(Shells, FillAndLeaveTheSlotsOfAChain) {
  BeikeData shells(tables);
  shells.addBeikeChuan(json(R"({"roleID":"r","soulState":[2,2],"soulItem":[]})"));
  shells.addBeikeChuanByInfo(json(R"({"soulID":1,"index":1,"exp":5})"), "r");
  shells.addBeikeChuanByInfo(json(R"({"soulID":2,"index":1,"exp":6})"), "r");
  EXPECT_EQ(shells.getBeikeChuanByRoleId("r")->soulState, (std::vector{2, 3}));
  EXPECT_EQ(shells.getBeikeChuanByIndex(1, "r")["fileName"].text(), "icon/beike/beikeIcon_8.png");
  shells.removeBeikeChuanByIndex(1, "r");
  EXPECT_EQ(shells.getBeikeChuanByRoleId("r")->soulState, (std::vector{2, 2}));
  EXPECT_TRUE(shells.getBeikeChuanByIndex(1, "r").isNull());
}

TEST(Shells, AreBrokenUpAndMade) {
  BeikeData shells(tables);
  EXPECT_TRUE(shells.getDeComposeBeike().empty());
  shells.setBeikeCangKu(
      {json(R"({"soulID":1,"index":1})"), json(R"({"soulID":2,"index":2})"), json(R"({"soulID":9,"index":3})")});
  const auto broken = shells.getDeComposeBeike(), made = shells.getComposeBeike();
  ASSERT_EQ(broken.size(), 2u);
  EXPECT_EQ(broken[0]["index"].num(), 2);  // gives more
  ASSERT_EQ(made.size(), 2u);
  EXPECT_EQ(made[0]["composeNum"].num(), 4);
  EXPECT_EQ(made[0]["soulInitExp"].num(), 50);
  const struct {
    const char *a, *b;
    bool first;
  } lesser[] = {
      {R"({"attrType1":1,"soulRange":9})", R"({"soulRange":1})", true},
      {R"({"soulRange":1,"soulLevel":5})", R"({"soulRange":2,"soulLevel":1})", true},
      {R"({"soulRange":1,"soulLevel":1,"soulInitExp":9})", R"({"soulRange":1,"soulLevel":1,"soulInitExp":3})", false},
      {R"({"soulRange":1})", R"({"soulRange":1})", false}};
  for (auto& c : lesser) {
    const Json a = json(c.a), b = json(c.b);
    EXPECT_EQ(&BeikeData::panDuanDenJi(a, b), c.first ? &a : &b) << c.a << c.b;
  }
}

TEST(Partners, HaveGemsAndColours) {
  const PartnerData partners{tables};
  EXPECT_EQ(PartnerData::getBaoshiId_by_Type(3), "31100025");
  EXPECT_EQ(PartnerData::getBaoshiId_by_Type(12), "");
  EXPECT_EQ(PartnerData::getColorforEquip(2), (Color{1, 215, 36}));
  EXPECT_FALSE(PartnerData::getColorforEquip(8));
  EXPECT_EQ(partners.getBaoshi_Des_ById(5, PartnerData::Which::itself), (NamedColor{"2级红宝石", {255, 0, 0}}));
  EXPECT_EQ(partners.getBaoshi_Des_ById(5, PartnerData::Which::next), (NamedColor{"无极", {255, 255, 0}}));
  EXPECT_EQ(PartnerData::getTypeStr(11), "战魂碎片");
  EXPECT_EQ(PartnerData::getSkillbkgByJie(6), "#icon_edge_dark_golden.png");
  EXPECT_EQ(PartnerData::getSkillbkgByJie(7), "#icon_edge_red.png");
}

TEST(Partners, AreListedWithTheirGear) {
  PartnerListData list(tables);
  list.setPartListInfo({json(R"({"partnerID":3,"roleID":"a","status":4,"score":50})"),
                        json(R"({"partnerID":3,"roleID":"b","status":5,"score":2})")});
  EXPECT_EQ(list.getPartnerInfo("a")["score"].num(), 10);  // no more than it takes
  EXPECT_EQ(list.getPartnerYiZhaoMu(false).size(), 1u);
  EXPECT_EQ(list.zhaoMuPartnerCount(), 2u);
  list.updatePartInfo(json(R"({"roleId":"a","status":1})"), PartnerListData::Update::dismissed);
  EXPECT_EQ(list.zhaoMuPartnerCount(), 1u);
  list.updateInfoAfterDown(json(R"({"roleId":"b","status":1})"));
  EXPECT_EQ(list.getPartnerInfo("b")["HP"].num(), 99);
  list.addEqu(json(R"({"equip_position":1,"item_id":5})"), "u");
  list.addEqu(json(R"({"equip_position":2,"item_id":6})"), "u");
  list.addEqu(json(R"({"equip_position":1,"item_id":7})"), "u");
  EXPECT_EQ(list.getEquipByUid("u")[0]["item_id"].num(), 6);
  EXPECT_TRUE(list.getEquipInfo("u", 5).isNull());
  list.removeEqu(2, "u");
  EXPECT_EQ(list.getEquipByUid("u").size(), 1u);
}

TEST(OldBag, KeepsItemsByTheirIndex) {
  BagData bag;
  bag.init({json(R"({"index":1,"tid":5,"quantity":2})"), json(R"({"index":2,"tid":5,"quantity":3})")});
  EXPECT_EQ(bag.quantity(5), 3);
  bag.updateItem(json(R"({"index":2,"tid":5,"quantity":8})"));
  EXPECT_EQ(bag.quantity(5), 8);
  EXPECT_EQ(bag.removeItemByindex(2), 2);
  EXPECT_EQ(bag.removeItemByindex(2), std::nullopt);
  EXPECT_EQ(bag.count(), 1u);
  GgCenter queue;
  EXPECT_FALSE(queue.shift());
  queue.push("a");
  queue.push("b");
  EXPECT_EQ(queue.shift()->text(), "a");
  EXPECT_EQ(queue.data().size(), 1u);
}

}  // namespace
