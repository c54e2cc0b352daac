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
    // Runs are written as text:rrggbb with blanks between, so one string checks the split, the
    // order and the colours. Text outside the tags is ffffff, and a closing tag brings back the
    // colour around it.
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
  // The three attributes travel with the run they enclose; the plain run after the tag has no
  // link.
  EXPECT_EQ(runs[0].link, (LinkData{3, "MailPanel", "7"}));
  EXPECT_FALSE(runs[1].link);
  // The prefix may be 0x, # or missing, and what follows the sixth digit is ignored: 0A, 14 and 1E
  // are 10, 20 and 30.
  for (auto* text : {"0x0A141E", "#0A141E", "0A141E", "0A141Exyz"})
    EXPECT_EQ(ConvertHexToRGB(text), (Color{10, 20, 30})) << text;
  // The answer is the colour of the tag, although the text begins with an uncoloured run.
  EXPECT_EQ(getTextColor(fmt::format("a<color:{} type=1>b</color>", TXT_COLOR::anjin_color)), fontColor("gold"));
  EXPECT_EQ(fontColor("orange"), Color());
}

struct Markup : RoomTest {};
TEST_F(Markup, RunsStandSideBySide) {
  const auto [row, width] = getColorStringNode("ab<color:0xFF0000>cd</color>", {});
  ASSERT_EQ(row->children().size(), 2u);
  // The second label starts where the first ends and the returned width is their sum, so a gap
  // between runs would fail here.
  EXPECT_FLOAT_EQ(row->children()[1]->x(), row->children()[0]->width());
  EXPECT_FLOAT_EQ(width, row->children()[0]->width() + row->children()[1]->width());
}

struct Tables : OldTables {
  // The shell tables refer to each other: soulType picks the row of beikeComposeRes, its
  // buildSoulID leads back to beikeRes, and soulRange with soulLevel forms the key of beikeProRes,
  // so 2 and 1 give 201. Change a row and the numbers in the Shells tests change too.
  const Json all = json(R"j({
    "beikeRes": {"1": {"resourceID": 7, "soulType": 11, "soulRange": 1, "soulLevel": 1},
                 "2": {"resourceID": 8, "soulType": 12, "soulRange": 2, "soulLevel": 1}},
    "beikeComposeRes": {"11": {"buildSoulID": 2, "composeNum": 9, "decomposeNum": 3},
                        "12": {"buildSoulID": 1, "composeNum": 4, "decomposeNum": 5}},
    "beikeProRes": {"101": {"soulInitExp": 50}, "201": {"soulInitExp": 80}},
    "baoshi": {"5": {"baoshiID": 5, "nextID": 0, "baoshiLevel": 2, "baoshiName": "红宝石"}},
    "partner": {"3": {"relationNeed": 10, "type": 0, "HP": 99, "iq": 4}},
    "honourGrade": {"0": {"honour": 0, "title": "水手"}, "1": {"honour": 100, "title": "舵手"},
                    "2": {"honour": 500, "title": "大副"}},
    "battle": {"7": {"chapter_id": 2, "map_type": 1, "index": 3, "map_id": 77}},
    "shop": {"11111001": {"name": "元宝"}, "5": {"name": "苹果"}},
    "vipHuodongInfo": {"a": {"giftID": 4, "n": 1}, "b": {"giftID": 4, "n": 2}, "c": {"giftID": 5, "n": 3}},
    "pingbiZi": {"坏蛋": 1, "go+d": 1},
    "mainTaskInfo": {"1": {"action": "MoveToFB(3,12,88)", "pNPCId": 9}, "2": {"action": "MoveToNPC(3,9)"}},
    "jyTaskInfo": {"1": {"action": "MoveToHardFB(4,15)", "DNPCId": 9}},
    "zhiyinTaskConfig": {"1": {"action": "AddFriend()"}},
    "npc": {"9": {"npc_id": 9, "name": "渔夫"}}
  })j");
  // Overriding the lookup lets the rules of OldTables run on the rows above, without files.
  const Json& table(std::string_view name) const override { return all[name]; }
} const tables;

TEST(OldTables, HaveRulesOfTheirOwn) {
  // The highest grade whose honour is reached counts: 99 is still the first, 100 opens the second,
  // 9000 stays at the last, and below 0 there is none.
  const std::pair<int, const char*> titles[] = {{-1, ""}, {99, "水手"}, {100, "舵手"}, {9000, "大副"}};
  for (auto& [honour, title] : titles) EXPECT_EQ(tables.getJunxian(honour), title) << honour;
  EXPECT_EQ(tables.getFubenMapIdByCapterTask(2, 1, 3), 77);
  // Chapter, type and index must all match; without such a row the map is 0.
  EXPECT_EQ(tables.getFubenMapIdByCapterTask(2, 1, 4), 0);
  // With 3 as second argument the row 11111001 is taken instead of the id, unless the flag asks
  // for the item itself. With 4 the id decides.
  EXPECT_EQ(tables.getItemInfoById(5, 3)["name"].text(), "元宝");
  EXPECT_EQ(tables.getItemInfoById(5, 3, true)["name"].text(), "苹果");
  EXPECT_EQ(tables.getItemInfoById(5, 4)["name"].text(), "苹果");
  // Rows a and b both have giftID 4, and the later one is expected.
  EXPECT_EQ(tables.getVipGift("vipHuodongInfo", 4)["n"].num(), 2);
  // The keys of pingbiZi work as patterns: go+d catches goood but not gd. Each match becomes three
  // stars whatever its length, so the doubled word gives six.
  EXPECT_EQ(tables.pingBiZi("你这坏蛋坏蛋, goood gd"), "你这******, *** gd");
}

TEST(OldTables, TellWhereAQuestLeads) {
  const struct {
    // The type picks the table and the action is taken apart: MoveToFB(3,12,88) gives chapter 3,
    // number 12 and NPC 88. The name comes from the NPC that the row gives beside the action, here
    // row 9. Type 5 leads nowhere and yields no fields.
    const char *task, *fields;
  } cases[] = {
      {R"({"type":1,"taskId":1,"state":1})", "taskType 2 chapterId 3 numId 12 fbNpcId 88 name 渔夫"},
      {R"({"type":1,"taskId":2,"state":1})", "taskType 1 chapterId 3 toNpcId 9"},
      {R"({"type":3,"taskId":1,"state":3})", "taskType 2 chapterId 4 numId 15 name 渔夫"},
      {R"({"type":6,"taskId":1,"state":1})", "taskType 3 showPanelName FriendItem"},
      {R"({"type":5,"taskId":1,"state":1})", ""},
  };
  for (auto& c : cases) {
    const Json told = tables.getTaskDetailInfoByTaskInfo(json(c.task));
    std::string fields;
    // The fixed list sets the order of the output, and a listed field that should be absent fails
    // a case just as a missing one does.
    for (auto* name : {"taskType", "chapterId", "toNpcId", "numId", "fbNpcId", "showPanelName", "name"})
      if (!told[name].isNull()) fields += fmt::format("{}{} {}", fields.empty() ? "" : " ", name, told[name].text());
    EXPECT_EQ(fields, c.fields) << c.task;
  }
}

struct Files : RoomTest {};
TEST_F(Files, OldTablesAreReadByTheirNames) {
  // The base class looks for beikeProRes under the name soulpro; a table that is not there reads
  // as null instead of failing.
  table("soulpro", R"({"101":{"soulInitExp":7}})");
  const OldTables files;
  EXPECT_EQ(files.getBeikeProResByid(1, 1).num(), 7);
  EXPECT_TRUE(files.table("storyDialog").isNull());
}

TEST(Shells, FillAndLeaveTheSlotsOfAChain) {
  BeikeData shells(tables);
  // Slots count from 0; a state of 2 is an open slot, 3 a filled one.
  shells.addBeikeChuan(json(R"({"roleID":"r","soulState":[2,2],"soulItem":[]})"));
  shells.addBeikeChuanByInfo(json(R"({"soulID":1,"index":1,"exp":5})"), "r");
  // The same index again replaces the first shell: the icon is then that of soul 2, with
  // resourceID 8, and one removal empties the slot.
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
  // No row of beikeRes describes soul 9, so only two of these three can be broken up.
  shells.setBeikeCangKu(
      {json(R"({"soulID":1,"index":1})"), json(R"({"soulID":2,"index":2})"), json(R"({"soulID":9,"index":3})")});
  const auto broken = shells.getDeComposeBeike(), made = shells.getComposeBeike();
  ASSERT_EQ(broken.size(), 2u);
  EXPECT_EQ(broken[0]["index"].num(), 2);  // gives more
  ASSERT_EQ(made.size(), 2u);
  // The recipe that needs 4 comes before the one that needs 9. It builds soul 1, whose range and
  // level lead to row 101 and its 50.
  EXPECT_EQ(made[0]["composeNum"].num(), 4);
  EXPECT_EQ(made[0]["soulInitExp"].num(), 50);
  const struct {
    const char *a, *b;
    // Whether a is the lesser. A shell with attrType1 yields to one without, whatever the range;
    // then the lower range, level and initial exp decide in turn, and a tie gives b.
    bool first;
  } lesser[] = {
      {R"({"attrType1":1,"soulRange":9})", R"({"soulRange":1})", true},
      {R"({"soulRange":1,"soulLevel":5})", R"({"soulRange":2,"soulLevel":1})", true},
      {R"({"soulRange":1,"soulLevel":1,"soulInitExp":9})", R"({"soulRange":1,"soulLevel":1,"soulInitExp":3})", false},
      {R"({"soulRange":1})", R"({"soulRange":1})", false}};
  for (auto& c : lesser) {
    const Json a = json(c.a), b = json(c.b);
    // The function returns a reference to one of its arguments, so addresses tell which was chosen
    // even when both read the same. Both must therefore be named objects.
    EXPECT_EQ(&BeikeData::panDuanDenJi(a, b), c.first ? &a : &b) << c.a << c.b;
  }
}

TEST(Partners, HaveGemsAndColours) {
  const PartnerData partners{tables};
  EXPECT_EQ(PartnerData::getBaoshiId_by_Type(3), "31100025");
  // A type without a gem gives an empty text, and a quality without a colour an empty optional.
  EXPECT_EQ(PartnerData::getBaoshiId_by_Type(12), "");
  EXPECT_EQ(PartnerData::getColorforEquip(2), (Color{1, 215, 36}));
  EXPECT_FALSE(PartnerData::getColorforEquip(8));
  // Level 2 and the name make the text of gem 5. Its nextID is 0, so there is no next gem and
  // fixed words stand in.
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
  // Updates name the partner by roleId while the list is filled by roleID, so both spellings
  // matter.
  list.updatePartInfo(json(R"({"roleId":"a","status":1})"), PartnerListData::Update::dismissed);
  EXPECT_EQ(list.zhaoMuPartnerCount(), 1u);
  list.updateInfoAfterDown(json(R"({"roleId":"b","status":1})"));
  // The row for b carried no HP; the 99 comes from the partner table and has to survive the
  // update.
  EXPECT_EQ(list.getPartnerInfo("b")["HP"].num(), 99);
  list.addEqu(json(R"({"equip_position":1,"item_id":5})"), "u");
  list.addEqu(json(R"({"equip_position":2,"item_id":6})"), "u");
  list.addEqu(json(R"({"equip_position":1,"item_id":7})"), "u");
  // Item 7 took position 1 from item 5 and went to the end, so item 6 is now first.
  EXPECT_EQ(list.getEquipByUid("u")[0]["item_id"].num(), 6);
  EXPECT_TRUE(list.getEquipInfo("u", 5).isNull());
  // The 2 is a position, not an item: it takes off item 6 and leaves item 7.
  list.removeEqu(2, "u");
  EXPECT_EQ(list.getEquipByUid("u").size(), 1u);
}

TEST(OldBag, KeepsItemsByTheirIndex) {
  BagData bag;
  bag.init({json(R"({"index":1,"tid":5,"quantity":2})"), json(R"({"index":2,"tid":5,"quantity":3})")});
  // Two stacks hold item 5, with 2 and 3; the answer is that of one stack and not the sum of 5.
  EXPECT_EQ(bag.quantity(5), 3);
  bag.updateItem(json(R"({"index":2,"tid":5,"quantity":8})"));
  EXPECT_EQ(bag.quantity(5), 8);
  EXPECT_EQ(bag.removeItemByindex(2), 2);
  EXPECT_EQ(bag.removeItemByindex(2), std::nullopt);
  EXPECT_EQ(bag.count(), 1u);
  GgCenter queue;
  // An empty queue answers with nothing; otherwise the oldest entry leaves first.
  EXPECT_FALSE(queue.shift());
  queue.push("a");
  queue.push("b");
  EXPECT_EQ(queue.shift()->text(), "a");
  EXPECT_EQ(queue.data().size(), 1u);
}

}  // namespace
