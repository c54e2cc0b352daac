// Gold boxes and fashion boxes: what they cost, and the gear that they may hold.
#include "config.h"
#include "event_popups.h"
#include "gear/EquipInfoPanel.h"
#include "huodong.pb.h"
#include "icons.h"
#include "rows.h"
#include "thing_ids.h"

namespace {

class Buy final : public BasePanel, public GoldBoxBuyPanel {
 public:
  using GoldBoxBuyPanel::key;
  explicit Buy(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("buyOneMBn", [this] { ask(1, 1, one_); });
    button("buyTenMBn", [this] { ask(2, 10, ten_); });
  }
  void show(int boxType) override {
    type_ = boxType;
    const bool fashion = boxType == kFashionBoxType;
    const Row prices = config().choukaLimitConfig();
    one_ = prices.num(fashion ? "oneFashionBoxPrice" : "oneBoxPrice");
    ten_ = prices.num(fashion ? "tenFashionBoxPrice" : "tenBoxPrice");
    ui.get<Label>("price1TTF").setText(one_);
    ui.get<Label>("price2TTF").setText(ten_);
    for (auto* title : {"title1TTF", "title2TTF"}) ui.get<Label>(title).setText(fashion ? "时装宝箱" : "黄金宝箱");
    for (auto* chest : {"oneSpr", "ten1Spr", "ten2Spr", "ten3Spr"})
      ui.get<Sprite>(chest).setFrame(fashion ? "chest_violet.png" : "chest_gold.png");
  }

 private:
  void ask(int kind, int count, int price) {
    buy(fmt::format("购买{}个宝箱消耗{}钻石, 是否继续？", count, price), price, [kind, type = type_] {
      GoldBoxBuyRequestMessage request;
      request.set_type(kind);
      request.set_goodstype(type);
      client().send(request);
    });
  }
  int type_ = kGoldBoxType, one_ = 0, ten_ = 0;
};

struct GoldBoxCell : Piece {
  static constexpr auto layout = "GoldBoxCell";
  using Piece::Piece;
  void show(const AwardView& award) {
    const Row gear = config().equipConfig()[award.id];
    ui.get<Label>("nameTTF").setText(showIcon(outlet("iconNod"), getLayerByItemID(award)));
    showStar(ui, "xing", gear.num("starID"));
    onTap(outlet("iconNod"),
          [id = award.id] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = barePiece(id), .readOnly = true}); });
  }
};

constexpr int kARow = 4;

class Contents final : public BasePanel, public GoldBoxShowPanel {
 public:
  using GoldBoxShowPanel::key;
  explicit Contents(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(int boxType) override {
    const bool fashion = boxType == kFashionBoxType;
    ui.get<Sprite>("boxSpr").setFrame(fashion ? "chest_violet_open.png" : "chest_gold_open.png");
    std::vector<AwardView> gear;
    for (const Row draw : config().choukaConfig()[fashion ? 14 : 13].rows("items")) {
      for (const Row prize : config().fbDropLibao()[draw.rows("item").num("itemID")].rows("items")) {
        const auto award = AwardView::of(prize.rows("item"));
        if (kindOf(award.id) == thing::gear) gear.push_back({.id = award.id, .num = award.num});
      }
      break;  // the first names the package
    }
    list.show(gear);
    if (gear.size() > kARow) return;
    Node& listNod = outlet("listNod");  // a single row lies in the middle
    listNod.setPosition(listNod.x() + float(kARow - gear.size()) * 67, listNod.y() - 95);
  }

 private:
  Rows<GoldBoxCell> list = rows<GoldBoxCell>("listNod", {.perRow = kARow});
};

const RegisterScreen<Buy> buying;
const RegisterScreen<Contents> contents;
const RegisterPiece<GoldBoxCell> cell;

}  // namespace
