#include "EquipInfoPanel.h"

#include "build.h"
#include "burst.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gains.h"
#include "gates.h"
#include "gear_sheet.h"
#include "gear_slots.h"
#include "growth.h"
#include "PeopleInfoPanel.h"
#include "item.pb.h"
#include "item_detail.h"
#include "rewards.h"
#include "rows.h"
#include "rules.h"
#include "SelectequipPanel.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kUnbinder = 10300007, kLinked = 4, kGemSystem = 32;
constexpr float kWithoutSet = 258, kWithoutLines = 90;  // how much shorter the panel is then
constexpr float kBelowNotices = 28;                     // the shorter ones' ribbon, which would stand under them

enum Act { takeOff, change, unbind, toStrengthen, ok, toAdvance, recast };
constexpr const char* kButtons[] = {"takeOffMBn", "changeMBn",  "unbindMBn", "strengthenMBn",
                                    "okMBn",      "advanceMBn", "recastMBn"};
using Acts = std::vector<Act>;

// What can be done with a piece, by its type and whether it is free, worn, bound, or bound and worn.
const std::map<int, std::array<Acts, 4>>& acts() {
  static const std::array<Acts, 4> forging{
      {{toStrengthen}, {takeOff, change, toStrengthen}, {unbind, toStrengthen}, {takeOff, change, toStrengthen}}};
  static const std::array<Acts, 4> plain{{{}, {takeOff, change}, {unbind}, {takeOff, change}}};
  static const std::array<Acts, 4> wings{
      {{toAdvance, toStrengthen}, {toAdvance, toStrengthen}, {toAdvance, toStrengthen}, {toAdvance, toStrengthen}}};
  static const std::map<int, std::array<Acts, 4>> all{
      {kWeapon, forging},
      {kArmour, forging},
      {kAccessory, plain},
      {kBoots, plain},
      {kWings, wings},
      {kCrystal, {{{recast}, {takeOff, change, recast}, {unbind, recast}, {takeOff, change, recast}}}},
      {kFashion, {{{toStrengthen}, {takeOff, toStrengthen}, {toStrengthen}, {takeOff, toStrengthen}}}},
      {kEmblem, {{{}, {takeOff}, {unbind}, {takeOff, unbind}}}},
      {kPet,
       {{{toAdvance, toStrengthen},
         {toAdvance, toStrengthen, takeOff},
         {toAdvance, toStrengthen, unbind},
         {toAdvance, toStrengthen, takeOff}}}},
      {kGem, {{{ok}, {ok}, {ok}, {ok}}}},
  };
  return all;
}

Acts actsFor(const EquipItem& piece, const Row& gear) {
  const auto found = acts().find(gear.num("type"));
  if (found == acts().end()) return {};
  Acts mine = found->second[size_t(wearOf(piece)) - 1];
  if (found->first == kPet && gear.num("colorID") < kBinding) std::erase(mine, unbind);
  return mine;
}

std::string gemKind(int type, int quality = 0) {
  static constexpr const char* kinds[] = {"", "武器宝石", "防具宝石", "饰品宝石", "战靴宝石"};
  static constexpr const char* qualities[] = {"", "", "(绿)", "(蓝)", "(紫)", "(橙)"};
  return std::string(kinds[std::clamp(type, 0, 4)]) + (quality < 6 ? qualities[std::max(quality, 0)] : "");
}

// The first attribute that the gem raises, as a text.
std::string gemGain(const Row& gem) {
  const Gain main = mainGain(gem, 1);
  const auto others = otherGains(gem);
  if (main.value == 0 && others.empty()) return "";
  const Gain& first = main.value != 0 ? main : others[0];
  return first.name + first.text();
}

class EquipInfoPanelScreen final : public BasePanel, public EquipInfoPanel {
 public:
  using EquipInfoPanel::key;
  explicit EquipInfoPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("addStoneMBn", [this] { addStone(); });
    onTap(stoneSpr, [this] { removeStone(); });
    wireActs();
    on<StoneToEquipResultMessage>([this](auto& set) { showStone(set.stoneid(), set.stoneuid()); });
    on<StoneRemoveResultMessage>([this] { showStone(0, ""); });
    on<EquipSparResetResultMessage>([this](auto& recast) {
      recast.sparuid().empty() ? close() : follow(recast.sparuid());  // without a name the burst finds it
    });
    keep(dataCenter().equipBagChanged.connect([this] { follow(uid_); }));
  }

  void show(const EquipLook& look) override {
    look_ = look;
    uid_ = piece()->equipuid();
    gear_ = rowOf(*piece());
    const int type = gear_.num("type");
    const int quality = type == kWings && piece()->color() ? piece()->color() : gear_.num("colorID");
    nameTTF.setText(gear_.text("equipName"));
    burstSpr.setFrame(burstOf(quality));
    showEquipIcon(iconSpr, gear_.text("resourceID"));
    descTTF.setText(gear_.text("equipDesc"));
    levelTTF.setText(levelText(type));
    bangSpr.setVisible(binds(gear_));
    typeBadge(typeSpr, type);
    showBound();
    showGains();
    showSocket();
    showSet();
    showActs();
  }
  const std::shared_ptr<EquipItem>& piece() const override { return look_.piece; }
  void showAction() override {
    const double frame = build().platform == "android" ? 0.3 : 0.12;
    effect("shilianchou_baodian", node(), {node().width() / 2, node().height() / 2}, {.frameTime = frame, .scale = 4});
  }

 private:
  std::string levelText(int type) const {
    const int level = piece()->level();
    switch (type) {
      case kFashion: return std::to_string(level);
      case kAccessory:
      case kBoots:
      case kCrystal:
      case kEmblem: return fmt::format("{}/1", level);
    }
    return fmt::format("{}/{}", level, topLevel(type));
  }

  void showBound() {
    const auto hero =
        piece()->bindcarduid().empty() ? nullptr : dataCenter().cardBagData().find(piece()->bindcarduid());
    bangNod.setVisible(hero != nullptr);
    if (!hero) return;
    const std::string name =
        hero->cardname().empty() ? config().cardinfo()[hero->cardid()].text("cardName") : hero->cardname();
    bangNod.setText("(" + name + ")");
  }

  void showGains() {
    const bool any = gear_.num("mainPropID") != 0;
    const Gain main =
        any ? mainGain(gear_, piece()->level(), gear_.num("type") == kWings ? piece()->color() : 0) : Gain();
    mainTTF.setText(main.value != 0 ? main.name + ":" : "");
    mainValueTTF.setText(main.value != 0 ? main.text() : "");
    mainValueTTF.setX(mainTTF.x() + mainTTF.width() + 10);
    const auto lines = any ? linesOf(gear_, piece()->color()) : GearLines();
    gains.show(lines);
    brief_ = lines.empty() && !takesGems();
    showStar(ui, "xing", any ? gear_.num("starID") : 0);
  }

  // Shows the crystal that this one has turned into. If its record isn't here yet it is shown when that comes.
  void follow(const std::string& uid) {
    if (auto piece = uid.empty() ? nullptr : dataCenter().beibaoData().find(uid))
      show({piece, look_.hero, look_.slot, look_.readOnly});
    uid_ = uid;
  }

  // The socket

  bool takesGems() const { return gear_.num("type") >= kWeapon && gear_.num("type") <= kBoots; }

  void showStone(int id, const std::string& uid) {
    piece()->set_stoneid(id);
    piece()->set_stoneuid(uid);
    showSocket();
  }

  void showSocket() {
    stoneNod.setVisible(takesGems());
    const Row gem = config().equipConfig()[piece()->stoneid()];
    const int quality = gem.num("colorID"), type = gear_.num("type");
    stoneSpr.setVisible(bool(gem));
    addStoneMBn.setVisible(!gem && !look_.readOnly);
    linkTTF.setVisible(bool(gem));
    stoneTTF.setText(gem ? gemKind(type, quality) : "未镶嵌宝石");
    stoneAddTTF.setText(gem ? gemGain(gem) : gemKind(type) + ":");
    if (!gem) return;
    showEquipIcon(stoneSpr, gem.text("resourceID"), 78.f / 150);
    const Row link = config().table("stoneLinkConfig")[quality];
    const Gain gain = gainOf(link.num("addPropID"), link.real("addPropValue"));
    linkTTF.setText("宝石连锁" + gemKind(0, quality) + ":" + gain.name + gain.text());
    linkTTF.setColor(isLinked(quality) ? Color{255, 255, 255} : Color{169, 169, 166});
  }

  // Whether four pieces of this hero have gems of this quality, which makes the gems stronger.
  bool isLinked(int quality) const {
    if (!look_.othersGear && piece()->onwhichcard().empty()) return false;
    const auto worn = look_.othersGear ? *look_.othersGear : gearOf(piece()->onwhichcard());
    return std::ranges::count_if(worn, [quality](auto& one) {
             return one->stoneid() && config().equipConfig()[one->stoneid()].num("colorID") == quality;
           }) >= kLinked;
  }

  void addStone() {
    if (look_.readOnly || piece()->stoneid() || !levelOpens(minLevelOf(kGemSystem))) return;
    takesGems() ? chooseGem(piece()) : createAutoCloseAlert("该装备不能镶嵌宝石!");
  }

  void removeStone() {
    if (look_.readOnly) return;
    const int cost = config().stoneComposeConfig()[piece()->stoneid()].num("changeCost");
    buy(fmt::format("是否支付{}钻石卸下钻石？", cost), cost,
        [this] { client().send(aboutGear<StoneRemoveRequestMessage>(piece()->equipuid())); });
  }

  // The set it belongs to

  void showSet() {
    const Row set = config().equipTaozhuangConfig()[gear_.num("taozhuangID")];
    setNod.setVisible(bool(set));
    fitPlate(set ? 0 : kWithoutSet + (brief_ ? kWithoutLines : 0));
    if (!set) return;
    showGearSet(ui, set, setLines);
  }

  // Makes the plate shorter by `cut` if there is less to tell, and moves the whole back towards the middle.
  void fitPlate(float cut) {
    if (cut == cut_) return;
    const auto down = [](float by) { return by > 0 ? by / 2 + kBelowNotices : 0; };
    panelNod.moveBy(0, down(cut_) - down(cut));
    const float more = cut - std::exchange(cut_, cut);
    backSpr.setSize({backSpr.width(), backSpr.height() - more});
    backSpr.moveBy(0, more / 2);
    actsNod.moveBy(0, more);
  }

  // The buttons

  void showActs() {
    const Acts mine = look_.readOnly ? Acts{ok} : actsFor(*piece(), gear_);
    for (auto* name : kButtons) ui.get<Button>(name).setVisible(false);
    float width = -15;
    for (Act act : mine) width += ui.get<Button>(kButtons[act]).width() + 15;
    float x = (actsNod.width() - width) / 2;
    for (Act act : mine) {
      auto& shown = ui.get<Button>(kButtons[act]);
      shown.setVisible(true);
      shown.setX(x + shown.width() / 2);
      x += shown.width() + 15;
    }
  }

  void wireActs() {
    button("okMBn", [this] { close(); });
    button("strengthenMBn", [this] {
      strengthen(piece());
      close();
    });
    button("advanceMBn", [this] {
      if (advance(piece())) close();
    });
    button("changeMBn", [this] {
      if (!look_.hero) return;
      gameUI().openOrGet<SelectequipPanel>().show({.hero = look_.hero,
                                                   .type = slotType(look_.hero->cardid(), look_.slot),
                                                   .slot = look_.slot,
                                                   .replaces = piece()});
      close();
    });
    button("takeOffMBn", [this] {
      scheduler().after(0.05, [piece = piece(), fashion = gear_.num("type") == kFashion] {
        if (auto* page = fashion ? gameUI().get<PeopleInfoPanel>() : nullptr) page->followFashion(piece->equipid());
        putOff(*piece);
      });
      close();
    });
    button("unbindMBn", [this] {
      if (ownedItems(kUnbinder) > 0) return confirm("解绑当前装备需要消耗1张解绑卡，是否继续？", [this] { unbind(); });
      confirm("解绑卡数量不足,是否花费50钻石，购买1个解绑卡？",
              [this] { ask(ItemBuyJiebanglingRequestMessage(), [this] { unbind(); }); });
    });
    button("recastMBn", [this] { ::recast(*this, *piece()); });
  }

  void unbind() {
    ask(aboutGear<EquipDismissBindRequestMessage>(piece()->equipuid()), [this] {
      createAutoCloseAlert("成功解绑！");
      close();
    });
  }

  EquipLook look_;
  Row gear_;
  bool brief_ = false;  // the main attribute says it all
  float cut_ = 0;
  std::string uid_;  // of the piece, or of what the crystal has become

  Node& panelNod = outlet("panelNod");
  Node& backSpr = outlet("backSpr");
  Node& actsNod = outlet("actsNod");
  Label& nameTTF = outlet("nameTTF");
  Label& descTTF = outlet("descTTF");
  Label& levelTTF = outlet("levelTTF");
  Label& bangNod = outlet("bangNod");
  Sprite& bangSpr = outlet("bangSpr");
  Sprite& burstSpr = outlet("burstSpr");
  Sprite& iconSpr = outlet("iconSpr");
  Sprite& typeSpr = outlet("typeSpr");
  Label& mainTTF = outlet("mainTTF");
  Label& mainValueTTF = outlet("mainValueTTF");
  Node& stoneNod = outlet("stoneNod");
  Sprite& stoneSpr = outlet("stoneSpr");
  Button& addStoneMBn = outlet("addStoneMBn");
  Label& stoneTTF = outlet("stoneTTF");
  Label& stoneAddTTF = outlet("stoneAddTTF");
  Label& linkTTF = outlet("linkTTF");
  Node& setNod = outlet("setNod");
  const float setLines = ui.get<Node>("set2Nod").y();
  Rows<GainRow, GainNote> gains = rows<GainRow, GainNote>("gainsNod");
};

const RegisterScreen<EquipInfoPanelScreen> registered;
const RegisterItemDetail<EquipInfoPanel> pieces(thing::gear, [](EquipInfoPanel& panel, const ItemTap& tap) {
  panel.show({.piece = barePiece(tap.id, 1, tap.quality), .readOnly = true});
});

}  // namespace

std::shared_ptr<EquipItem> barePiece(int equipId, int level, int color) {
  auto piece = std::make_shared<EquipItem>();
  piece->set_equipid(equipId);
  piece->set_level(level);
  piece->set_pos(1);
  piece->set_color(color ? color : config().equipConfig()[equipId].num("colorID"));
  return piece;
}
