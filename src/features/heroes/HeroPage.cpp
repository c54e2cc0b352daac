#include "HeroPage.h"

#include "build.h"
#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "fragments.h"
#include "gear/gear_slots.h"
#include "icons.h"
#include "list.h"
#include "rich_label.h"
#include "rules.h"
#include "gear/SuipianDialogPanel.h"
#include "scale.h"
#include "ways.h"
#include "zhenrong.pb.h"

namespace {

// The background behind a hero, by his race: one number for each edition.
constexpr std::array<std::array<int, 2>, 7> kBackgrounds{{{1, 1}, {1, 3}, {2, 3}, {3, 1}, {2, 2}, {3, 2}, {1, 1}}};

std::string background(int race) {
  const size_t edition = build().GAME_NUM == GAME_NUM_VESTRIN;
  return fmt::format("bg/XQ_beijing_{}.jpg", kBackgrounds[size_t(race < 1 || race > 6 ? 0 : race)][edition]);
}

constexpr const char* kRaceNames[] = {"", "renzu", "maozu", "jixiezu", "guzu", "longzu", "shouhuzu"};

std::string skill(const std::string& name, const std::string& what, const char* colour) {
  return fmt::format("[color={}]【{}】[/color][color=46230d] {}[/color]", colour, plainText(name), plainText(what));
}
std::string greatSkill(const Row& hero) {
  return skill(hero.text("zhudongSkillName"), hero.text("zhudongSkillDesc"), "8e0922");
}
std::string passive(const Row& hero) {
  return skill(hero.text("beidongSkillName"), hero.text("beidongSkillDesc"), "780b74");
}

std::string talent(int id, int stage, int opensAt) {
  if (const Row row = config().talentInfo()[id]) return skill(row.text("talentName"), row.text("talentDes"), "780b74");
  const bool open = stage >= opensAt && opensAt > 2;  // the first talent comes by itself
  return fmt::format("[color={}]英雄紫色+{}时开启{}[/color]", open ? "46230d" : "8a7650", opensAt,
                     open ? "(未选择)" : "");
}

// What gear made for this hero gives him on top.
std::vector<std::string> exclusives(int cardId) {
  std::vector<std::string> lines;
  for (const Row row : config().equipJibanConfig()) {
    const Row heroes = row.rows("jibanCardID");
    if (std::none_of(heroes.begin(), heroes.end(), [&](const Row& hero) { return hero.num() == cardId; })) continue;
    const auto raised = getInfoName(row.num("jibanAddPropID"));
    lines.push_back(fmt::format("[color=2f7d16]装备【{}】时 :{} +{}{}[/color]", plainText(row.text("equipName")),
                                raised.label, row.num("addPropValue"), raised.percent ? "%" : ""));
  }
  return lines;
}

// Writes the texts below each other, the first at the node's origin. An empty text becomes a line between two groups.
// Returns their height.
float stack(Node& all, const std::vector<std::string>& texts) {
  constexpr float gap = 8, width = 568, rowWidth = 628;  // of which the texts fill 564
  all.removeAllChildren();
  float height = 0;
  for (const auto& text : texts) {
    Node& row = text.empty() ? static_cast<Node&>(all.add<Sprite>("line.png"))
                             : all.add<RichLabel>(text, rowWidth, textStyle("row-small"));
    row.setAnchor(anchor::topLeft);
    row.setPosition(text.empty() ? (width - row.width()) / 2 : 0, -height);
    height += row.height() + gap;
  }
  return height;
}

void fill(ScrollView& view, const std::vector<std::string>& texts) {
  constexpr float edge = 4, button = 40;  // which stands beside the last lines
  view.content().removeAllChildren();
  Node& all = view.content().add<Node>();
  const float height = std::max(edge + stack(all, texts) + button, view.height());
  view.setContentSize({view.width(), height});
  all.setPosition(2, height - edge);
  view.setOffset(0);
}

const RegisterPiece<HeroPage> registered;

}  // namespace

void showRaceName(Sprite& sprite, int raceID) {
  const bool known = raceID > 0 && raceID < int(std::size(kRaceNames));
  sprite.setVisible(known);
  if (known) sprite.setFrame(fmt::format("race/race_name_{}.png", kRaceNames[raceID]));
}

const HeroRules& rulesOf(HeroView view) {
  using enum HeroRules::Gear;
  static constexpr HeroRules rules[] = {// rise, talents, fragments, numbers, neighbours, gear
                                        {true, true, true, true, true, change},    // own
                                        {false, false, true, true, false, none},   // justGot
                                        {false, true, false, false, false, none},  // notOwned
                                        {false, false, false, true, false, look},  // others
                                        {true, true, true, true, false, change}};  // catalogue
  return rules[size_t(view)];
}

HeroPage::HeroPage(Layout& layout) : Piece(layout) {
  followFinger();
  button("moreMBn", [this] { unfold(true); });
  button("lessMBn", [this] { unfold(false); });
  button("getSpMBn", [this] { gameUI().openOrGet<SuipianDialogPanel>().show(fragment_); });
  button("moreequipMBn", [this] {
    if (more_) more_();
  });
  for (int at = 1; at <= kGearPlaces; ++at)
    onTap(outlet(fmt::format("item{}Nod", at)), [this, at] {
      if (tapped_) tapped_(second_ ? at + kGearPlaces : at);
    });
}

// The block below the portrait follows a finger that draws it up: there is more to read at its lower end.
void HeroPage::followFinger() {
  static constexpr float kAbove = 456, kHighest = 280, kLowest = -100, kStays = 265;
  struct Finger {
    Point start;
    float from = 0;
    bool draws = false;
  };
  Node& block = outlet("bottomInfoNod");
  const auto finger = std::make_shared<Finger>();
  const auto began = [this, finger, &block](Point p) {
    *finger = {p, block.y()};
    return node().toLocal(p).y <= kAbove && !ui.get<Node>("moreNod").visible();
  };
  const auto moved = [this, finger](Point p) {
    const Point gone = UIPoint2HD(p - finger->start);
    if (!finger->draws && std::abs(gone.y) > kTapReach && std::abs(gone.y) > std::abs(gone.x)) {
      finger->draws = true;
      touches().claimOnly(node());
    }
    const float to = finger->from + gone.y;
    if (finger->draws && to > kLowest && to < kHighest) lift(to);
  };
  const auto ended = [this, &block](Point) { lift(std::clamp(block.y(), 0.f, kStays)); };
  node().onTouch({.began = began,
                  .moved = moved,
                  .ended = ended,
                  .follows = [began](Point p, Node&) { return began(p); },
                  .swallow = false});
}

void HeroPage::lift(float by) {
  ui.get<Node>("bottomInfoNod").setY(by);
  for (auto* below : {"belowSpr", "belowNod"}) ui.get<Node>(below).setVisible(by > 0);
}

void HeroPage::unfold(bool all) {
  lift(0);
  ui.get<Node>("moreNod").setVisible(all);
  ui.get<Node>("lessNod").setVisible(!all);
}

void HeroPage::show(const Look& look) {
  const OneCardItem& card = *look.card;
  const Row hero = config().cardinfo()[card.cardid()];
  const HeroRules& rules = rulesOf(look.view);
  tapped_ = look.tapped;
  more_ = look.more;
  // A hero whom the player doesn't have yet has no numbers and no gear, so his description is open from the start.
  if (std::exchange(view_, look.view) != look.view) unfold(look.view == HeroView::notOwned);

  ui.get<Sprite>("bgSpr").setFrame(frames().file(background(card.raceid())));
  Sprite& peoSpr = outlet("peoSpr");
  if (const auto picture = hero.text("resourceID"); portrait_ != picture) {
    portrait_ = picture;
    sheet("card/card/" + picture + ".plist");
    peoSpr.setFrame(frames().has("card_" + picture + ".png") ? "card_" + picture + ".png" : "head_jixie_juedoujia.png");
    peoSpr.setScale(ui.get<Node>("peoNod").height() / std::max(peoSpr.height(), 1.f));
  }

  Label& nameBTF = outlet("nameBTF");
  nameBTF.setText(card.cardname());
  nameBTF.setColor(getColorByColorID(card.colorid()));
  Label& stageBTF = outlet("stageBTF");
  stageBTF.setVisible(card.stage() > 0);
  stageBTF.setText(fmt::format("+{}", card.stage()));
  stageBTF.setColor(nameBTF.style().color);
  stageBTF.setX(nameBTF.x() + nameBTF.width() + 10);
  for (int i = 1; i <= 5; ++i) ui.get<Sprite>(fmt::format("xjS{}Spr", i)).setVisible(i <= hero.num("star"));
  showRaceIcon(outlet("peoRaceSpr"), card.raceid());
  showRaceName(outlet("raceSpr"), card.raceid());
  showTypeIcon(outlet("typeSpr"), hero.num("typeID"));

  ui.get<Node>("rightInfoNod").setVisible(rules.numbers);
  ui.get<Node>("valuesNod").setVisible(rules.numbers);
  ui.get<Node>("spNod").setVisible(rules.fragments);
  showNumbers(card);
  showFragments(card);
  write(card);
  showGear(look);
}

void HeroPage::showNumbers(const OneCardItem& card) {
  const auto& fight = card.fightdatainfo();
  const auto percent = [](int value) { return fmt::format("{}%", value); };
  text("zdlBTF", std::to_string(card.zhandouli()));
  text("djTTF", std::to_string(card.cardlevel()));
  text("smTTF", std::to_string(fight.hplimit()));
  text("gjTTF", std::to_string(fight.gongjili()));
  text("fyTTF", std::to_string(fight.fangyu()));
  text("sdTTF", std::to_string(fight.speed()));
  text("bjTTF", percent(fight.baojiprop()));
  text("kbTTF", percent(fight.kangbaoprop()));
  text("mzTTF", percent(fight.mingzhongprop()));
  text("sbTTF", percent(fight.shanbiprop()));
}

void HeroPage::showFragments(const OneCardItem& card) {
  const auto [id, count, need] = fragmentsOf(card);
  fragment_ = id;
  text("spTTF", need ? fmt::format("{}/{}", count, need) : std::to_string(count));
  ui.get<Bar>("spBar").setPercent(need ? std::min(100.f, float(count) * 100 / float(need)) : 0);
}

void HeroPage::write(const OneCardItem& card) {
  const Row hero = config().cardinfo()[card.cardid()];
  const auto brief = [&](const char* name, const char* desc, const std::string& skill) {
    Label& nameTTF = outlet(name);
    Label& descTTF = outlet(desc);
    nameTTF.setText("【" + hero.text(skill + "Name") + "】");
    descTTF.setX(nameTTF.x() + nameTTF.width() + 4);
    descTTF.setFit(490 - descTTF.x());
    descTTF.setText(hero.text(skill + "Desc"));
  };
  brief("zhuTTF", "zhuDescTTF", "zhudongSkill");
  brief("beiTTF", "beiDescTTF", "beidongSkill");
  std::vector<std::string> more{talent(card.talenta(), card.stage(), 2), talent(card.talentb(), card.stage(), 4),
                                talent(card.talentc(), card.stage(), 6), ""};
  for (auto& line : exclusives(card.cardid())) more.push_back(line);
  more.push_back(fmt::format("[color=7a5a34]{}[/color]", plainText(hero.text("cardDesc"))));
  stack(outlet("belowNod"), more);
  more.insert(more.begin(), {greatSkill(hero), passive(hero), ""});
  fill(outlet("moreScr"), more);
}

void HeroPage::showGear(const Look& look) {
  const auto gear = look.othersGear ? *look.othersGear : gearOf(look.card->carduid());
  const auto wornIn = [&](int slot) {
    const auto piece = std::ranges::find_if(gear, [slot](auto& one) { return one->pos() == slot; });
    return piece == gear.end() ? nullptr : *piece;
  };
  second_ = look.second;
  Button& moreequipMBn = outlet("moreequipMBn");
  moreequipMBn.setScale(second_ ? -1.f : 1.f, 1);
  moreequipMBn.about = second_ ? "back" : "on";
  for (int at = 1; at <= kGearPlaces; ++at) {
    GearPlace place = look.place(second_ ? at + kGearPlaces : at);
    if (second_ && look.view == HeroView::others) place = {.slot = place.slot};  // the locks are the player's, not his
    showGearPlace(ui, at, place, *look.card, wornIn(place.slot));
  }

  // The crystal lights up who wears it.
  const auto crystal = wornIn(kCrystalSlot);
  const int quality = crystal ? rowOf(*crystal).num("colorID") : 0;
  if (quality == auraOf_) return;
  auraOf_ = quality;
  if (aura_) aura_->stop();
  aura_ = nullptr;
  static const std::map<int, const char*> auras{{2, "ui_yingxiongjulebu_lv"},
                                                {3, "ui_yingxiongjulebu_lan"},
                                                {4, "ui_yingxiongjulebu_zi"},
                                                {5, "ui_yingxiongjulebu"}};
  Node& peoNod = outlet("peoNod");
  if (const auto aura = auras.find(quality); aura != auras.end())
    aura_ = effect(aura->second, peoNod, {peoNod.width() / 2, 285}, {.loop = true, .scale = 1.25});
}
