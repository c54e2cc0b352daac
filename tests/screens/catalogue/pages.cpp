// The pages of the catalogue: what the kit can draw, and how it is called.
#include "data_center.h"
#include "fight_keys.h"
#include "game_ui.h"
#include "masks.h"
#include "page.h"
#include "result.h"
#include "rich_label.h"
#include "ui_keys.h"
#include "zhenrong.pb.h"

namespace {

template <const char* name> class Page : public Screen {
 public:
  static constexpr Key key = name;
  using Screen::Screen;
};
// A string literal cannot be a template argument, but a named array with static storage can. Each
// array holds the key under which its page is registered.
constexpr char kPlates[] = "CataloguePlates", kButtons[] = "CatalogueButtons", kIcons[] = "CatalogueIcons",
               kText[] = "CatalogueText", kMessages[] = "CatalogueMessages", kPage[] = "CataloguePage",
               kVictory[] = "CatalogueVictory", kDefeat[] = "CatalogueDefeat";

class Icons : public Page<kIcons> {
 public:
  explicit Icons(Layout& layout) : Page(layout) {
    // Seven things and seven heroes, one for each numbered place. The first thing comes again as
    // the last, so the same picture is seen in quality 1 and in quality 7.
    constexpr int things[] = {10110011, 10110021, 10110041, 10110081, 10110091, 10110121, 10110011};
    constexpr int heroes[] = {10000002, 10000001, 10000003, 10000016, 10000018, 10000051, 10000060};
    showStar(ui, "xing", 5);
    for (int i = 0; i < 7; ++i) {
      put("thing", i, getLayerByItemID(things[i], {.quality = i + 1}));
      // Stage and spar colour run from 0 to 6 and the level from 1 to 73 in steps of 12, so each
      // hero differs from his neighbour in all three.
      put("hero", i, getHeadIconById({.id = heroes[i], .stage = i, .sparColor = i, .level = 12 * i + 1}));
    }
    put("marked", {getLayerByItemID(10110121, {.level = 60}), getLayerByItemID(10110091, {.exclusive = true}),
                   getEquipIconByData({.id = 10110101, .level = 8, .stoneID = 10110041}),
                   getLayerByItemID(10300005, {.count = 12800}), getLayerByItemID(10500051), getLayerByItemID(11100001),
                   getLayerByItemID(10399999)});
    put("state", {getHeadIconById({.id = 10000016}, {.health = HealthView{700, 1000, 3}}),
                  getHeadIconById({.id = 10000018, .level = 40}, {.grey = true}),
                  getHeadIconById({.id = 10000003}, {.type = true}), getHeadIconById(),
                  getHeadIconByIdForGuozhan({.id = 10000005, .level = 9}), getCardTalentIcon(11200001, 4),
                  getHeadIconById({.id = 10000099})});
    // These helpers give bare nodes; the inner braces make an Icon of each, with nothing but its
    // picture set.
    put("round", {{roundHead(10000051, 96)},
                  {roundHead(10000003, 96, 10110121)},
                  {guildEmblem(10110081, 96)},
                  {rankBadge(1)},
                  {rankBadge(2)},
                  {rankBadge(3)},
                  {rankBadge(48)}});
  }

 private:
  // Indexes count from 0 and the nodes in the layout from 1: shelf "thing" with index 0 is
  // thing1Nod.
  void put(const std::string& shelf, int i, const Icon& icon) {
    showIcon(ui.get<Node>(fmt::format("{}{}Nod", shelf, i + 1)), icon);
  }
  // The layout needs a numbered node for every icon in the list.
  void put(const std::string& shelf, const std::vector<Icon>& icons) {
    for (size_t i = 0; i < icons.size(); ++i) put(shelf, int(i), icons[i]);
  }
};

class Text : public Page<kText> {
 public:
  explicit Text(Layout& layout) : Page(layout) {
    auto& node = ui.get<Node>("richNod");
    constexpr auto rich =
        "[color=fff3d6]恭喜[/color][color=7fd0ff]北海渔夫[/color][color=fff3d6]在宝箱中获得[/color]"
        "[color=ff9d2c]深海女王涅珠[/color][color=fff3d6]，全港口的猫都来围观了！[/color]";
    node.add<RichLabel>(rich, node.width(), textStyle("small")).setPosition(0, node.height());
    for (int quality = 1; quality <= 5; ++quality) {
      auto& label = node.add<Label>(getColorName(quality) + "色英雄", textStyle("small"));
      label.setColor(getColorByColorID(quality));
      // Centres the five names in five equal columns: quality 1 stands at a tenth of the width,
      // quality 5 at nine tenths.
      label.setPosition(node.width() * (float(quality) - 0.5f) / 5, 14);
    }
  }
};

class Messages : public Page<kMessages> {
 public:
  using Page::Page;
  // The messages are moved apart, up by 190 and down by 200, so that one page shows them together.
  // Each has to exist before it can be moved, so the order of the calls matters.
  void didFinishLaunching() override {
    alert = createSimpleAlert("确定要花费50钻石，请全船喝一轮鱼汤吗？", {{"取消"}, {"确定"}});
    alert->node()->moveBy(0, 190);
    SmallLoading2::show();
    gameUI().get(kCCB_SmallLoading2)->node().moveBy(0, -200);
    after(2.5, [] {
      createAutoCloseAlert("合成成功");
      // The alert is found as the container's last child, so nothing else may be added between its
      // creation and this line.
      gameUI().container().children().back()->moveBy(0, -50);
    });
  }
  // The alert does not belong to the page's own node, so it is closed along with the page here.
  // This counts on didFinishLaunching having filled the optional.
  void closed() override { alert->close(); }

 private:
  std::optional<Alert> alert;
};

// A page with its bars, tabs, rows and rewards.
class Heroes : public BaseItem {
 public:
  static constexpr Key key = kPage;
  explicit Heroes(Layout& layout) : BaseItem(layout) {
    const auto& heroes = dataCenter().cardBagData();
    // Takes the first three heroes at most; with a shorter bag the remaining places keep what the
    // layout gives them.
    for (size_t i = 0; i < std::min<size_t>(heroes.size(), 3); ++i) {
      const auto number = std::to_string(i + 1);
      const auto name = showIcon(ui.get<Node>("icon" + number + "Nod"), getHeadIconById(CardView::of(*heroes[i])));
      ui.get<Label>("name" + number + "TTF").setText(name);
      // The rows show 5, 4 and 3 stars, and the second reward below counts 1, 2 and 3.
      showStar(ui, "xing" + number, 5 - int(i));
      showRewardLine(ui.get<Node>("award" + number + "Nod"), {{10410001, 20}, {10300005, int(i) + 1}});
    }
    showRewards(ui.get<ScrollView>("awardScr"), {{10410001, 50}, {10410002, 5000}, {10300005, 3}, {10110081}},
                {.scale = 0.8f, .names = true});
  }
};

// Victory and defeat are two keys on one layout, which is why layout is named apart from key.
template <const char* name, bool won> class Result : public ResultScreen {
 public:
  static constexpr Key key = name;
  static constexpr auto layout = kCCB_ResultPanel;
  // No fight comes before this page, so it fills itself with an empty one. Called from the
  // constructor, setData is the one of this class.
  explicit Result(Layout& layout) : ResultScreen(layout, {.popsIn = true}) { setData({}); }
  void setData(const FightEnd& end) override {
    show(end, {.won = won, .stars = 3, .awards = {{10410001, 20}, {10300004, 2}, {10110041}, {10500051}}});
  }
};

// The plates and the buttons need no class of their own: the bare Page adds no drawing, so all
// they show comes from their layouts.
const RegisterScreen<Page<kPlates>> plates;
const RegisterScreen<Page<kButtons>> buttons;
const RegisterScreen<Icons> icons;
const RegisterScreen<Text> text;
const RegisterScreen<Messages> messages;
const RegisterScreen<Heroes> heroes;
const RegisterScreen<Result<kVictory, true>> victory;
const RegisterScreen<Result<kDefeat, false>> defeat;

}  // namespace
