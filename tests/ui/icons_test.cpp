/*
 * Builds icons from item ids and from server messages, then checks which pictures and texts they
 * are made of. The fixture writes small tables that the lookups read, and seen() flattens a
 * finished icon into a list of names. The tests compare that list with what must and must not be
 * there, so positions and drawing order are left out. The last two tests look at how icons and
 * stars are put into an existing layout.
 */
#include "icons.h"

#include "equip.pb.h"
#include "fixture.h"
#include "ghfb.pb.h"
#include "zhenrong.pb.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;

// What an icon shows: the names of its pictures and its texts; what is grey begins with "~".
std::vector<std::string> seen(const Node& node) {
  // Walks the whole tree, the node before its children. Visibility is not looked at, so a name
  // that must be missing has to be absent from the tree, not merely hidden.
  std::vector<std::string> all;
  // Sprites without a frame add nothing to the list. Only pictures get the mark for grey; a
  // label's text is listed as it is.
  if (auto* sprite = dynamic_cast<const Sprite*>(&node); sprite && sprite->frame())
    all.push_back((sprite->grey() ? "~" : "") + sprite->frameName());
  if (auto* label = dynamic_cast<const Label*>(&node)) all.push_back(label->text());
  for (auto& child : node.children())
    for (auto& name : seen(*child)) all.push_back(name);
  return all;
}

struct Icons : GameTest {
  Icons() {
    table("cardInfo",
          R"({"10000031": {"cardName": "乌龙", "resourceID": "10000031", "colorID": 5, "raceID": 4, "typeID": 2}})");
    table("cardSuipian", R"({"10500031": {"name": "乌龙碎片"}})");
    table("equipSuipianConfig", R"({"10610011": {"name": "刀碎片"}})");
    table("equipConfig",
          R"({"10110011": {"equipName": "刀", "resourceID": "10110011", "colorID": 3, "type": 1, "taozhuangID": 1},
                             "10110012": {"equipName": "宠物", "resourceID": "10110012", "colorID": 2, "type": 4, "taozhuangID": 0},
                             "10110013": {"equipName": "无图", "resourceID": "none", "colorID": 4, "type": 10, "taozhuangID": 0}})");
    table("repairBox",
          R"({"11100001": {"name": "待修的木箱", "color": 2, "iconInRepair": "star", "iconInOpen": "dot"}})");
  }
};

TEST_F(Icons, ShowEachKindOfThing) {
  struct Case {
    int id;
    ItemLook look;
    std::string name;
    // These are not full lists: a picture named in neither of them goes unnoticed.
    std::vector<std::string> shows, hides;
  };
  // The look may override the table: the hero has colour 5 and gets frame5, but frame3 with
  // quality 3. Diamonds keep frame2 even when quality 5 is asked for. A fragment borrows the
  // picture of the whole thing, so 10500031 shows the head of 10000031, in a frame of its own. Ids
  // that no table knows still give an icon, with an empty name.
  const Case cases[] = {
      {10000031, {}, "乌龙", {"head_10000031.png", "frame5.png", "foursquare5.png"}, {}},
      {10000031, {.quality = 3, .kind = RectType::Fang}, "乌龙", {"frame3.png", "foursquare3.png"}, {}},
      {10000031, {.kind = RectType::Fang}, "乌龙", {"itemfoursquare5.png"}, {}},
      {10110011,
       {.count = 2, .level = 7},
       "刀",
       {"equip_10110011.png", "itemfoursquare3.png", "ctaozhuangjiaobiao.png", "7", "x2"},
       {}},
      {10110011,
       {.quality = 5, .count = 1, .noSuit = true},
       "刀",
       {"frame5.png"},
       {"ctaozhuangjiaobiao.png", "dengjidi.png", "x1"}},
      {10110011, {.exclusive = true}, "刀", {"czhuanshujiaobiao.png"}, {"ctaozhuangjiaobiao.png"}},
      {10110012, {.level = 7}, "宠物", {}, {"7"}},
      {10110013, {}, "无图", {"null.png", "frame4.png"}, {}},
      {10410001, {.quality = 5}, "钻石", {"zuanshi.png", "frame2.png"}, {}},
      {10500031, {}, "乌龙碎片", {"head_10000031.png", "frame4.png", "SP_jiao.png"}, {}},
      {10610011, {}, "刀碎片", {"equip_10110011.png", "frame3.png", "SP_jiao.png"}, {}},
      {11100001, {}, "待修的木箱", {"star.png"}, {}},
      {11100001, {.opened = true}, "已修的木箱", {"dot.png"}, {}},
      {10200001, {}, "", {"null.png", "frame1.png"}, {"10200001"}},
      {-5, {.quality = 4}, "", {"frame1.png"}, {}},
      {10599999, {}, "", {"frame4.png", "SP_jiao.png"}, {}},
      {10699999, {}, "", {"frame1.png", "SP_jiao.png"}, {}},
  };
  for (auto& [id, look, name, shows, hides] : cases) {
    const Icon icon = getLayerByItemID(id, look);
    EXPECT_EQ(icon.name, name) << id;
    for (auto& what : shows) EXPECT_THAT(seen(*icon.node), Contains(what)) << id;
    // A count of 1 is among the things left out, as is the level of an item of type 4.
    for (auto& what : hides) EXPECT_THAT(seen(*icon.node), Not(Contains(what))) << id;
  }
}

TEST_F(Icons, ShowEquipmentAsItIsWorn) {
  netmessage::equip_pb::EquipItem worn;
  worn.set_equipid(10110011);
  // The worn piece's own colour wins over the 3 in the table, and its stone adds a second
  // equipment picture.
  worn.set_color(5);
  worn.set_level(12);
  worn.set_stoneid(10110012);
  EXPECT_THAT(seen(*getEquipIconByData(EquipView::of(worn)).node),
              AllOf(Contains("frame5.png"), Contains("12"), Contains("equip_10110012.png")));
  // Colour 6 is passed in, yet the frame follows the table's 4.
  EXPECT_THAT(seen(*getEquipIconByData({.id = 10110013, .color = 6}).node),
              Contains("frame4.png"));  // stones keep their own
}

TEST_F(Icons, ShowHeroesOfAnyMessage) {
  // Each field gets a different value where it shows as a number, so a mix-up of stage and level
  // would be noticed.
  OneCardItem own;
  own.set_cardid(10000031);
  own.set_colorid(4);
  own.set_stage(3);
  own.set_sparcolor(2);
  own.set_cardlevel(45);
  EXPECT_THAT(seen(*getHeadIconById(CardView::of(own)).node),
              AllOf(Contains("frame4.png"), Contains("jiaobiao_lv.png"), Contains("3"), Contains("45"),
                    Contains("biao_gu.png")));
  // The same hero seen through the other two functions: one leaves out the level, the other swaps
  // the stage-coloured badge set for a frame of its own.
  EXPECT_THAT(seen(*getHeadIconByIdForTujian(CardView::of(own)).node), Not(Contains("45")));
  EXPECT_THAT(seen(*getHeadIconByIdForGuozhan(CardView::of(own)).node),
              AllOf(Contains("duiwukuang.png"), Not(Contains("biao_gu.png"))));

  netmessage::ghfb_pb::GhFbEnemyItem enemy;
  enemy.set_cardid(10000031);
  enemy.set_cardcolor(2);
  // A negative position must not reach the code that uses slots; it becomes 0.
  enemy.set_cardpos(-3);
  enemy.set_anger(2);
  // With no health left the bar is missing altogether, while the grey look reaches both the frame
  // and the type badge.
  enemy.set_hp(0);
  enemy.set_hplimit(900);
  EXPECT_EQ(CardView::of(enemy).slot, 0);
  const auto dead = getHeadIconById(CardView::of(enemy), {.health = HealthView::of(enemy), .grey = true, .type = true});
  EXPECT_THAT(seen(*dead.node),
              AllOf(Contains("~frame2.png"), Contains("~type/ZZ_min.png"), Not(Contains("blood.png"))));
  enemy.set_hp(9);
  const auto alive = seen(*getHeadIconById(CardView::of(enemy), {.health = HealthView::of(enemy)}).node);
  // Anger is shown as five marks: two lit for the value 2, the other three unlit.
  EXPECT_EQ(std::ranges::count(alive, "anger_h.png"), 2);
  EXPECT_EQ(std::ranges::count(alive, "anger_n.png"), 3);
}

TEST_F(Icons, TakeThePlaceOfTheOneBefore) {
  Node holder({100, 100});
  holder.add<Label>("stays");
  EXPECT_EQ(showIcon(holder, getLayerByItemID(10410001)), "钻石");
  showIcon(holder, getLayerByItemID(10410002));
  // The label and one icon: the second call replaced the first icon and left the holder's other
  // child alone.
  EXPECT_EQ(holder.children().size(), 2u);
  EXPECT_THAT(seen(holder), AllOf(Contains("jinbi.png"), Not(Contains("zuanshi.png")), Contains("stays")));
}

TEST_F(Icons, StarsStandInTheMiddleHoweverOftenTheyAreShown) {
  write("layouts/Starry.xml", R"(<layout size="300,100"><stars name="xjS" x="50%" y="50%"/></layout>)");
  Layout ui("Starry");
  const auto stars = ui.outlets<Sprite>("xjS", 1, 5, "Spr");
  ASSERT_EQ(stars.size(), 5u);
  // The counts go up, down to none and back to 3, so a shift added to the last positions instead
  // of the original ones would show at the end.
  for (const int count : {3, 5, 1, 0, 3}) {
    showStar(ui, "xjS", count, count == 1);
    float middle = 0;
    for (int i = 0; i < 5; ++i) {
      EXPECT_EQ(stars[i]->visible(), i < count);
      EXPECT_EQ(stars[i]->grey(), count == 1);
      // Adds up to the mean x of the visible stars. It has to be 110 for any count but 0, where
      // nothing is added.
      if (i < count) middle += stars[i]->x() / float(count);
    }
    EXPECT_FLOAT_EQ(middle, count ? 110 : 0);
  }
}

}  // namespace
