/*
 * Turns an item's record into a tooltip's lines, title, layout and button, then shows them in a
 * panel. tipOf() chooses the case by the item's kind and lets a Writer fill an ItemTip from the
 * record, the tables and the bag. addShowTip() gives up if no layout was set; otherwise
 * ItemTipPanel lists the lines and ties its button to act(), which calls the matching method of
 * TipScreens. The order of the lines counts: the panel takes the first as the name, and some cases
 * of tipOf() change lines by their position.
 */
#include "item_tip.h"

#include "game_ui.h"
#include "icons.h"
#include "split.h"

namespace legacy {
namespace {

// ItemTip keeps its layout and title as views, so they must point to text that lasts, such as
// these literals.
constexpr std::string_view P = "PopPropertybox", M = "MakeBaoshi_TipPanel", B = "BaoXiangTypeTip", C = "CaiLiaoTypeTip",
                           G = "GuoshiTujianTap", Y = "YuanbaoTypeTap", H = "HaiHunTip";
constexpr Color kGreen{1, 215, 36}, kWhite{255, 255, 255};
constexpr float kTitle = 80;  // how wide its picture is

// Gathers one tip. It only refers to its sources, so it must not outlive the call of tipOf(); the
// finished tip is copied out. tipOf() fills the first four members by position, so their order
// matters.
struct Writer {
  const Json& item;
  const TipAsk& ask;
  const OldTables& tables;
  const BagData& bag;
  ItemTip tip{};

  std::string field(std::string_view name) const { return item[name].text(); }
  void line(std::string outlet, std::string text, std::optional<Color> color = {}) {
    tip.lines.push_back({std::move(outlet), std::move(text), color});
  }
  void half(int n, std::string text, std::optional<Color> color = {}) {
    line(fmt::format("halfInfo{}TTF", n), std::move(text), color);
  }
  void price(std::string_view outlet, double coins) {
    // The cast drops the fraction, so 12.7 is shown as 12.
    line(std::string(outlet), fmt::format("价格： {}晶币", int(coins)));
  }
  void button(std::string caption, TipAction action, int mode) {
    // A rule can offer several buttons, and only the one for the asked mode is kept. If none fits,
    // the caption stays empty and the panel hides its menu.
    if (ask.mode == mode) {
      tip.caption = std::move(caption);
      tip.action = action;
    }
  }
  void head() {  // of the layouts B and C
    line("nameTTF", field("name"));
    line("dengJiTTF", field("desc"));
    price("sellpriceTTF", item["sellPrice"].num());
  }
  Color gemColor() const { return PartnerData::getColorforEquip(item["colorID"].whole()).value_or(kWhite); }

  void equipment();
  void gem();
  void giftBox();
  void gemMaterial();
  void partner();
  void shell();
  void recipe();
  void resource(std::string_view title, TipAction action, std::string_view name = "name");
  void soul();
  void soulNumbers();
};

// Each rule replaces what the one before it wrote.
void Writer::equipment() {
  const Color color = PartnerData::getColorforEquip(item["quality_id"].whole()).value_or(kWhite);
  line("nameTTF", field("name"));
  line("dengJiTTF", fmt::format("强化等级：{}装{}级", field("quality_name"), ask.level), color);
  line("sellpriceTTF", "价格：" + field("sell_price") + "晶币");
  // These two stay as they are if no rule below finds a value above 0.
  std::string lines[] = {"物理攻击：+" + field("physical_attack"), "技能攻击：+" + field("skill_attack")};
  const struct {
    std::string_view value, more, name;
    int at;
  } rules[] = {{"physical_attack", "addpa", "物理攻击", 0},
               {"skill_attack", "addsa", "技能攻击", 1},
               {"physical_defense", "addpd", "物理防御", 0},
               {"skill_defense", "addsd", "技能防御", 1},
               {"add_hp", "addhp", "血量", 0}};
  // With physical_attack 10, physical_defense 5 and addpd 2, the first line gets the attack, then
  // the defence of 7 in its place. The order of the rules thus decides what is seen.
  for (auto& rule : rules)
    if (const double value = item[rule.value].num(); value > 0) {
      lines[rule.at] = fmt::format("{}：+{}", rule.name, value + item[rule.more].num());
      // Health stands alone: it takes the first line and empties the second, which the panel then
      // leaves out. This works because its rule comes last.
      if (rule.value == "add_hp") lines[1].clear();
    }
  line("property1TTF", lines[0]);
  line("property2TTF", lines[1]);
  if (item["career_limit_id"].num()) line("careerTTF", "角色职业：" + field("career_limit_name"));
}

void Writer::gem() {
  line("baoshinameTTF", field("baoshiLevel") + "级" + field("baoshiName"), gemColor());
  line("gongjiTTF", field("promotoName") + ": +" + field("promoteValue"));
  line("baoshi_lvBMF", "LV." + field("baoshiLevel"));
  line("jiageTTF", "价格: " + field("salePrice") + "晶币");
  line("yongtuTTF", "用途: 可镶嵌于装备");
  const auto ways = split(field("gainName"), '|');
  static constexpr const char* outlets[] = {"tujingTTF", "tujing1TTF", "tujing2TTF"};
  // Further ways are dropped, and with fewer than three the remaining outlets get no line.
  for (size_t i = 0; i < std::min<size_t>(3, ways.size()); ++i) line(outlets[i], ways[i]);
}

void Writer::giftBox() {
  line("nameTTF", field("giftName"));
  line("dengJiTTF", "开启需要等级  " + field("minRoleLevel") + "级");
  const auto& inside = item["liBaoItemConfig"].items();
  for (size_t i = 0; i < std::min<size_t>(8, inside.size()); ++i) {
    const Json& one = inside[i];
    // The same division as in kindOf(), but on itemID: 31100005 gives 311, a gem, which has its
    // level put before its name.
    const bool isGem = one["itemID"].whole() / 100000 == 311;
    half(int(i) + 1, (isGem ? one["level"].text() + "级" : "") + one["itemName"].text() + "  " + one["itemNum"].text());
  }
  price("sellpriceTTF", item["sellPrice"].num());
  button("打开", TipAction::use, 1);
}

void Writer::gemMaterial() {
  const auto usage = field("usage");
  const size_t colon = usage.find("：");
  line("nameTTF", field("buildFromName"), gemColor());
  line("dengJiTTF", field("desc"));
  // The full-width colon takes three bytes in UTF-8, so its length is measured instead of adding
  // 1. Without a colon the line is empty.
  half(1, colon == usage.npos ? "" : usage.substr(colon + std::strlen("：")), gemColor());
  const int have = bag.quantity(item["baoshiFromID"].whole());
  // Three pieces are needed: 2 shows "2/3" in white, 3 shows "3/3" in green.
  line("countTTF", fmt::format("{}/3", have), have >= 3 ? kGreen : kWhite);
  price("sellpriceTTF", item["sellPrice"].num());
  button("制作", TipAction::make, 1);
}

void Writer::partner() {
  head();
  line("halfInfoTitleTTF", "伙伴卡资料：");
  const Json row = tables.row("partner", field("gainID"));
  half(1, "等级： 0级");
  half(2, "智力： " + row["iq"].text());
  half(3, "成长： " + row["hpLevel"].text());
  half(4, "技能： " + row["skillName"].text(), kGreen);
  half(5, "武力： " + row["attack"].text());
  half(6, "敏捷： " + row["quick"].text());
  half(7, "生命： " + row["hp"].text());
  button("打开", TipAction::use, 1);
}

void Writer::shell() {
  head();
  line("halfInfoTitleTTF", "贝壳卡资料：");
  const Json row = tables.row("beikeRes", field("gainID"));
  const int range = row["soulRange"].whole(), level = row["soulLevel"].whole();
  const Json now = tables.getBeikeProResByid(range, level), next = tables.getBeikeProResByid(range, level + 1);
  half(1, "等级：Lv." + row["soulLevel"].text());
  // At the highest level there is no row for the next one, so the present value stands on both
  // sides of the slash.
  half(2, "贝壳经验： " + now.text() + "/" + (next.isNull() ? now : next).text());
  int at = 3;
  if (const int type = row["attrType1"].whole())
    half(at++, row["attrName1"].text() + (type == 1 ? "" : "：" + row["attrValue1"].text()));
  if (row["attrType2"].num()) half(at, row["attrName2"].text() + "：" + row["attrValue2"].text());
  button("使用", TipAction::use, 1);
}

void Writer::recipe() {
  const Json build = tables.row("build", field("tid"));
  line("guishiNameTTF", build["name"].text());
  line("guoshiInfoTTF", build["desc"].text());
  price("jiageTTF", build["sellPrice"].num());
  const auto& needs = build["needItemConfigs"].items();
  for (size_t i = 0; i < std::min<size_t>(3, needs.size()); ++i) {
    line(fmt::format("cailiaoN{}TTF", i + 1), needs[i]["needItemName"].text());
    // What the bag holds comes first, then what is needed: 2 held of 5 gives "2/5".
    line(fmt::format("cailiaoV{}TTF", i + 1),
         fmt::format("{}/{}", bag.quantity(needs[i]["needItemID"].whole()), needs[i]["needItemNum"].text()));
  }
  line("havenumTTF", fmt::format("现拥有{}个", bag.quantity(build["id"].whole())));
  tip.caption = "制作";
}

// The common filling; what can be used has its button in every mode but 0.
void Writer::resource(std::string_view title, TipAction action, std::string_view name) {
  tip.layout = Y;
  tip.title = title;
  // Name, description, price: tipOf() relies on this order. It adds to lines[1] for kind 111 and
  // takes the last line away to write another price for 321 and 340.
  line("guishiNameTTF", field(name));
  // Records differ in their fields: without desc the usage is shown, and below, without sellPrice,
  // the salePrice counts.
  line("guoshiInfoTTF", item["desc"].isNull() ? field("usage") : field("desc"));
  price("jiageTTF", (item["sellPrice"].isNull() ? item["salePrice"] : item["sellPrice"]).num());
  if (action != TipAction::none && ask.mode) {
    tip.caption = "使用";
    tip.action = action;
  }
}

// Mode 1 offers to use it, mode 2 to take it off; mode 0 leaves the tip without a button.
void Writer::soul() {
  button("使用", TipAction::useSoul, 1);
  button("卸下", TipAction::takeOffSoul, 2);
}

void Writer::soulNumbers() {
  const auto wisdom = item["intelligence"].num() ? "智力 +" + field("intelligence") : "";
  const bool breaks = item["sunder_armor_attack"].num() != 0;
  line("itemNameTTF", field("name"));
  line("itemLevelTTF", "+" + field("level"));
  line("itemLevel2TTF", "+" + field("level"));
  line("itemLevel3TTF", "淬炼等级 +" + field("level"));
  line("physicalAttackTTF", "物理攻击 +" + field("physical_attack"));
  line("skillAttackTTF", "技能攻击 +" + field("skill_attack"));
  line("lifeValueTTF", "血量 +" + field("hp"));
  // Armour breaking goes first and moves wisdom to the second line. Without it wisdom moves up,
  // and the second line is empty.
  line("attribute1TTF", breaks ? "破甲 +" + field("sunder_armor_attack") : wisdom);
  line("attribute2TTF", breaks ? wisdom : "");
  line("zhiyeTTF", "角色职业： " + (item["careerID"].num() ? field("careerID") : "通用"));
  price("jiageTTF", item["salePrice"].num());
}

}  // namespace

// Gives the first line with this outlet. A missing line and an empty one both give "".
std::string ItemTip::text(std::string_view outlet) const {
  const auto at = std::ranges::find(lines, outlet, &TipLine::outlet);
  return at == lines.end() ? "" : at->text;
}

ItemTip tipOf(const Json& item, const TipAsk& ask, const OldTables& tables, const BagData& bag) {
  Writer w{item, ask, tables, bag};
  const auto in = [&w](std::string_view layout, std::string_view title = "") {
    w.tip.layout = layout;
    w.tip.title = title;
  };
  // The kind is the id without its last five digits: 31000012 gives 310. A kind that no case
  // covers leaves the layout empty, which tells addShowTip() to show nothing.
  switch (const int kind = kindOf(item)) {
    case 310:
      in(P);
      w.equipment();
      break;
    case 311:
      in(M);
      w.gem();
      break;
    case 312:
      in(B, "baoxiang.png");
      w.giftBox();
      break;
    case 313:
      in(C, "baozang.png");
      w.head();
      w.line("halfInfoTitleTTF", "获得途径：");
      w.half(1, w.field("gainName"));
      w.button("打开", TipAction::use, 1);
      break;
    case 314: {
      in(C, "cailiao.png");
      w.head();
      w.line("halfInfoTitleTTF", "可用于合成果实：");
      const auto usage = w.field("usage");
      constexpr std::string_view mark = "合成果实：";
      // Takes what follows the mark and splits it at commas, so "合成果实：A,B" fills halfInfo1TTF with
      // A and halfInfo2TTF with B. Without the mark there are no such lines.
      const auto fruits = usage.find(mark) == usage.npos ? std::vector<std::string>{}
                                                         : split(usage.substr(usage.find(mark) + mark.size()), ',');
      for (size_t i = 0; i < std::min<size_t>(3, fruits.size()); ++i) w.half(int(i) + 1, fruits[i]);
      // Mode 0 is the default of TipAsk, so this button shows when no mode is asked for.
      w.button("寻路", TipAction::path, 0);
      break;
    }
    case 315:
      in(G);
      w.recipe();
      break;
    case 318:
      in(C);
      w.gemMaterial();
      break;
    case 329:
      in(C, "huobanka.png");
      w.partner();
      break;
    case 331:
      in(C, "beikeCard.png");
      w.shell();
      break;
    case 338:
      in(H, "haihun.png");
      w.soulNumbers();
      w.soul();
      break;
    case 316: w.resource("fushi.png", TipAction::none); break;
    case 319: w.resource("xunzhang.png", TipAction::use, "xunzhangName"); break;
    case 321:
      w.resource("xuanshangling.png", TipAction::useBounty, "fighterCardName");
      // Drops the price line that resource() wrote last, as this kind keeps its price in
      // soldPrice.
      w.tip.lines.pop_back();
      w.price("jiageTTF", item["soldPrice"].num());
      break;
    case 322: w.resource("jinbi.png", TipAction::use); break;
    case 323: w.resource("", TipAction::use); break;
    case 324: w.resource("tili.png", TipAction::use); break;
    case 325: w.resource("shengwang.png", TipAction::use); break;
    case 326: w.resource("yueli.png", TipAction::use); break;
    case 327:
    case 328: w.resource("beikesuipian.png", TipAction::use); break;
    case 330:
    case 341: w.resource("", TipAction::none); break;
    case 340:
      w.resource("", TipAction::none);
      w.tip.lines.pop_back();
      w.price("jiageTTF", item["sell_price"].num());
      break;
    case 111:
      w.resource("", TipAction::use);
      // lines[1] is the description that resource() has just written.
      w.tip.lines[1].text += "  " + ask.extra;
      break;
    default:
      // 338 has a case of its own above, so this covers 332 to 337 and 339.
      if (kind >= 332 && kind <= 339) {
        w.resource("", TipAction::none);
        w.soul();
      }
  }
  return w.tip;
}

// One panel for all kinds: the lines stand below each other.
ItemTipPanel::ItemTipPanel(Layout& layout) : Piece(layout) {
  ui.get<Node>("belowNod")
      .onTouch({.began =
                    [this](Point) {
                      close();
                      return true;
                    },
                .priority = -150});
  ui.get<Menu>("giveUpMeu").setPriority(-160);
  // Stays hidden until show() gets a tip with a caption.
  ui.get<Menu>("giveUpMeu").setVisible(false);
}

void ItemTipPanel::show(const Json& item, const ItemTip& tip, const std::string& extra, TipScreens& screens) {
  showIcon(outlet("iconNod"), getLayerByItemID(item["tid"].whole()));
  Sprite& title = outlet("titleSpr");
  title.setVisible(title.setFrame(tip.title));
  // Brings the picture to a width of 80: one 160 wide is scaled by 0.5. The lower bound of 1
  // prevents a division by 0.
  title.setScale(kTitle / std::max(1.f, title.width()));
  Node& list = outlet("linesNod");
  // Starts at the list's top edge and goes down by each label's height: from 300, a label 24 high
  // puts the next at 276.
  float y = list.height();
  for (auto& line : tip.lines) {
    // The first line goes to the fixed name label, whatever its outlet is called, so each rule has
    // to write the name first. The other lines are stacked, and their outlets play no part here.
    const bool isName = &line == &tip.lines[0];
    Label& label = isName ? ui.get<Label>("nameTTF") : list.add<Label>("", textStyle("small"));
    label.setText(line.text);
    if (line.color) label.setColor(*line.color);
    if (isName || line.text.empty()) continue;
    label.setAlign(Align::left);
    // Has to come before the height is read below, since wrapped text can take several rows.
    label.setWrap(list.width());
    label.setAnchor(anchor::topLeft);
    label.setPosition(0, y);
    y -= label.height();
  }
  ui.get<Node>("giveUpMeu").setVisible(!tip.caption.empty());
  // Item, extra and action are copied, as the touch comes after show() has returned. The screens
  // are only referred to and must outlive the button.
  Button& use = button("useMBn", [this, item, extra, action = tip.action, &screens] {
    if (act(action, item, extra, screens)) close();
  });
  use.setCaption(tip.caption);
}

// The result decides whether the panel closes. Calls that answer with a bool pass their answer on,
// so the tooltip stays if the screen didn't take the item; those without an answer close it.
bool ItemTipPanel::act(TipAction action, const Json& item, const std::string& extra, TipScreens& screens) {
  const int id = item["tid"].whole();
  switch (action) {
    case TipAction::none: return false;
    case TipAction::use: return screens.use(item);
    case TipAction::make: screens.make(item["baoshiToID"].whole()); return true;
    case TipAction::path: {
      // "12|3" leads to chapter 12, stage 3. With fewer than two parts no path is sought, but the
      // tooltip still closes.
      const auto way = split(item["dropPath"].text(), '|');
      const int fights = Json(extra).whole();
      if (way.size() > 1)
        screens.findPath(Json(way[0]).whole(), Json(way[1]).whole(), fights > 0 ? std::optional(fights) : std::nullopt);
      return true;
    }
    case TipAction::useSoul: return screens.useSoul(id);
    case TipAction::takeOffSoul: screens.takeOffSoul(id); return true;
    case TipAction::useBounty: return screens.useBounty(item["fighterCardID"].whole());
  }
  return false;
}

void ItemTipPanel::close() { node().removeFromParent(); }

std::shared_ptr<ItemTipPanel> addShowTip(const Json& item, const TipAsk& ask, const OldTables& tables,
                                         const BagData& bag, TipScreens& screens) {
  const ItemTip tip = tipOf(item, ask, tables, bag);
  // Checked before a panel is made, so for such a kind nothing is added to the screen and the
  // caller gets nullptr.
  if (tip.layout.empty()) return nullptr;
  auto panel = makePiece<ItemTipPanel>();
  panel->show(item, tip, ask.extra, screens);
  gameUI().addChild(panel->node().shared(), ItemTipPanel::kDepth, ItemTipPanel::kTag);
  return panel;
}

}  // namespace legacy
