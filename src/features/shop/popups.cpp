/*
 * Two panels that ask before a shop's goods are bought share one base. Each show() hands the ware
 * to showWare(), which keeps it and draws its price, and then fills in what the goods are. The buy
 * button compares that same price with what the player holds of the ware's own currency. It then
 * either sends the purchase through ShopClr and closes, or tells the player what is lacking.
 */
#include "popups.h"

#include "account.pb.h"
#include "burst.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear/gains.h"
#include "gear/gear_sheet.h"
#include "icons.h"
#include "offers.h"
#include "rows.h"
#include "rules.h"
#include "things.h"
#include "ShopClr.h"
#include "ui_keys.h"
#include "zhenrong.pb.h"

namespace {

// The price, and the purchase itself.
class Purchasing : public BasePanel {
 protected:
  // The price is drawn again whenever the role changes, so its red comes and goes with the
  // player's money while the panel is open.
  explicit Purchasing(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("quedingMBn", [this] { onBuy(); });
    keep(dataCenter().roleChanged.connect([this](auto&) { showPrice(); }));
  }
  // ware_ has to be set first, because showPrice() reads both the price and the currency from it.
  void showWare(const Ware& ware) {
    ware_ = ware;
    showPrice();
    ui.get<Label>("numTTF").setText(ware.goods.num("itemNum"));
  }
  // Called for purchases in diamonds alone, just before the request goes out.
  virtual void bought(int /*diamonds*/) {}

 private:
  int coin() const { return ware_.goods.num("needItemID"); }
  void showPrice() {
    auto& price = ui.get<Label>("priceTTF");
    price.setText(ware_.price());
    // A currency that balance() doesn't know counts as 0 here. Having exactly the price is enough
    // and isn't red.
    price.setColor(balance(coin()).value_or(0) < ware_.price() ? styleColor("red") : textStyle("button-small").color);
    showMoneyIcon(ui.get<Sprite>("moneySpr"), coin());
  }

  // The price is worked out once, so one number is compared, reported and sent. With an unknown
  // currency nothing happens and the panel stays open.
  void onBuy() {
    const int price = ware_.price();
    const auto held = balance(coin());
    if (!held) return;
    if (*held < price) return lack();
    if (coin() == coin::diamond) bought(price);
    room<ShopClr>().shopBuy(ware_.type, ware_.goods.id(), price);
    close();
  }

  void lack() {
    if (coin() == coin::diamond) return createAutoCloseAlert("您的钻石不足，无法购买!");
    if (coin() != coin::gold) return createAutoCloseAlert("您的货币不足，无法购买!");
    // The lambda takes nothing from this panel, so it doesn't matter whether the panel is still
    // there when the player answers.
    confirm("金币不足，是否使用点金手？", [] {
      if (gameUI().get(kCCB_MainPanel)) buyjinbi();
    });
  }

  Ware ware_;
};

class BuyEquipPanelScreen final : public Purchasing, public BuyEquipPanel {
 public:
  using BuyEquipPanel::key;
  explicit BuyEquipPanelScreen(Layout& layout) : Purchasing(layout) {}
  void show(const Ware& ware) override {
    showWare(ware);
    const Row gear = config().equipConfig()[ware.goods.num("itemID")];
    ui.get<Label>("nameTTF").setText(gear.text("equipName"));
    ui.get<Label>("descTTF").setText(gear.text("equipDesc"));
    showEquipIcon(ui.get<Sprite>("iconSpr"), gear.text("resourceID"));
    ui.get<Sprite>("burstSpr").setFrame(burstOf(gear.num("colorID")));
    typeBadge(ui.get<Sprite>("typeSpr"), gear.num("type"));
    showStar(ui, "xing", gear.num("starID"));
    auto lines = linesOf(gear);
    // The main gain goes above the other lines; one of 0 gets no line.
    if (const Gain main = mainGain(gear, 1); main.value != 0)
      lines.insert(lines.begin(), GainLine{main.name + ":", main.text()});
    gains.show(lines);
    showSet(config().equipTaozhuangConfig()[gear.num("taozhuangID")]);
  }

 private:
  // Makes the plate shorter if the piece belongs to no set, and moves the whole back to the middle.
  void showSet(const Row& set) {
    setNod.setVisible(bool(set));
    if (set) showGearSet(ui, set, setLines);
    // cut_ holds what is already taken off, so only the difference is applied. If setNod is 100
    // high, a first piece without a set gives more = 100: the plate loses 100 and goes up 50,
    // buyNod goes up 100, the panel down 50. A second such piece gives 0, and one with a set gives
    // -100, which undoes it all.
    const float cut = set ? 0 : setNod.height();
    const float more = cut - std::exchange(cut_, cut);
    auto& back = ui.get<Node>("backSpr");
    back.setSize({back.width(), back.height() - more});
    back.moveBy(0, more / 2);
    ui.get<Node>("buyNod").moveBy(0, more);
    ui.get<Node>("panelNod").moveBy(0, -more / 2);
  }

  float cut_ = 0;
  Node& setNod = outlet("setNod");
  const float setLines = ui.get<Node>("set2Nod").y();
  Rows<GainRow, GainNote> gains = rows<GainRow, GainNote>("gainsNod");
};

std::string wordsFor(int id) {
  // Fragments of gear are described by what they make; the rest by their own text, or by a stock
  // phrase if that is empty.
  const Thing thing = thingOf(id);
  if (kindOf(id) == thing::gearFragment) return "可用于合成" + thing.name();
  const auto text = thing.text();
  return text.empty() ? "好东西，老板说的。" : text;
}

// How many the player has.
int64_t held(int id) {
  // A hero counts as 1 or 0, and a heap of fragments that isn't found as 0. Kinds without a case
  // of their own fall through to ownedItems().
  auto& me = dataCenter();
  const auto number = [](const auto& heap) { return heap ? int64_t(heap->number()) : 0; };
  switch (kindOf(id)) {
    case thing::hero: return me.cardBagData().find(id) ? 1 : 0;
    case thing::money: return balance(id).value_or(0);
    case thing::heroFragment: return number(me.cardDebrisData().find(id));
    case thing::gearFragment: return number(me.suipianData().find(id));
  }
  return ownedItems(id);
}

class BuyGoodsPanelScreen final : public Purchasing, public BuyGoodsPanel {
 public:
  using BuyGoodsPanel::key;
  explicit BuyGoodsPanelScreen(Layout& layout) : Purchasing(layout) {}
  void show(const Ware& ware) override {
    showWare(ware);
    const auto award = AwardView::of(ware.goods);
    const auto icon = getLayerByItemID(award.id, {.quality = award.color, .count = award.num, .kind = RectType::Fang});
    const auto name = showIcon(ui.get<Node>("iconNod"), icon, 1.3f);
    ui.get<Label>("nameTTF").setText(name);
    ui.get<Label>("descTTF").setText(wordsFor(award.id));
    ui.get<Label>("heldTTF").setText(held(award.id));
    // Awards with colour 0 get the burst of colour 3.
    ui.get<Sprite>("burstSpr").setFrame(burstOf(award.color ? award.color : 3));
  }

 private:
  void bought(int diamonds) override { reportPurchase("商店购买物品", diamonds); }
};

const RegisterScreen<BuyEquipPanelScreen> gear;
const RegisterScreen<BuyGoodsPanelScreen> goods;

}  // namespace
