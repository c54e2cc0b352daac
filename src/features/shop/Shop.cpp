#include "account.pb.h"
#include "popups.h"
#include "build.h"
#include "channel.h"
#include "clock.h"
#include "data_center.h"
#include "equip2.pb.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "offers.h"
#include "rows.h"
#include "shop.pb.h"
#include "ShopClr.h"

namespace {

constexpr int kSold = 1;
constexpr size_t kSlots = 3;  // on a shelf

struct Good {
  Ware ware;
  bool sold = false;
};
using Shelf = std::vector<Good>;

struct ShopCell : Piece {
  static constexpr auto layout = "ShopCell";
  using Piece::node;
  using Piece::Piece;
  std::function<void(const Row& goods)> choose;
  void show(const Shelf& shelf) {
    for (size_t i = 0; i < kSlots; ++i) {
      node(i, "good{}Nod").setVisible(i < shelf.size());
      if (i < shelf.size()) show(i, shelf[i]);
    }
  }

 private:
  Node& node(size_t i, const char* name) { return ui.get<Node>(fmt::format(fmt::runtime(name), i + 1)); }

  void show(size_t i, const Good& good) {
    const Row& goods = good.ware.goods;
    const auto award = AwardView::of(goods);
    const auto icon = getLayerByItemID(award.id, {.quality = award.color, .count = award.num, .kind = RectType::Fang});
    const auto number = std::to_string(i + 1);
    ui.get<Label>("name" + number + "TTF").setText(showIcon(node(i, "icon{}Nod"), icon));
    auto& price = ui.get<Label>("price" + number + "TTF");
    const int coin = goods.num("needItemID");
    price.setText(good.ware.price());
    price.setColor(styleColor(balance(coin).value_or(0) < good.ware.price() ? "dark-red" : "ink"));
    showMoneyIcon(ui.get<Sprite>("money" + number + "Spr"), coin);
    node(i, "once{}Nod").setVisible(goods.num("buyOnlyOne") == 1 && !good.sold);
    node(i, "sold{}Nod").setVisible(good.sold);
    node(i, "tag{}Nod").setVisible(!good.sold);
    node(i, "icon{}Nod").setOpacity(good.sold ? 90 : 255);
    onTap(node(i, "good{}Nod"), [this, goods] { choose(goods); });
  }
};

// Any of the nine shops. It becomes the one whose stock it hears of first.
class Shop final : public BaseItem {
 public:
  static constexpr auto key = kCCB_Shop;
  explicit Shop(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("fanhuiMBn", [this] { back(); });
    button("flushMBn", [this] { askForNew(); });
    button("rebateMBn", [] { client().send(PrayShopRebateResetRequestMessage()); });
    prayNod.setVisible(false);
    list.each() = [this](ShopCell& shelf, int) { shelf.choose = [this](const Row& goods) { offer(goods); }; };
    on<ShopQueryResultMessage>([this](auto& stock) { show(stock); });
    on<PrayShopRebateResetResultMessage>([this] {
      if (type_ == TYPE_PRAY) fill();
    });
    keep(dataCenter().roleChanged.connect([this](auto&) {
      if (kind_) {
        showBalance();
        list.refresh();
      }
    }));
  }

 private:
  static std::string nextDelivery() {
    const int hour = wallClock().local(wallClock().now()).tm_hour;
    for (int next : {9, 12, 18, 21})
      if (hour < next) return fmt::format("今日{}时", next);
    return "明日9时";
  }

  void show(const ShopQueryResultMessage& stock) {
    if (kind_ && stock.type() != type_) return;
    const bool opens = !kind_;
    stock_ = stock;
    if (opens) become(stock.type());
    if (!kind_) return;
    fill();
    if (opens) room<ShopClr>().entered();
  }

  void become(int type) {
    kind_ = shopKind(type);
    if (!kind_) return;
    type_ = type;
    if (type == TYPE_HEISHI) gameUI().partOpened("Black_Shop_Open_Talk");
    if (type == TYPE_NORMAL) gameUI().partOpened("Shop_Open_Talk");
    ui.get<Label>("titleTTF").setText(kind_->title);
    if (vestrin() && kind_->keeper) keeperSpr.setFrame(fmt::format("shopPeo/shopPeo_{}.png", kind_->keeper));
  }

  static bool vestrin() { return build().GAME_NUM == GAME_NUM_VESTRIN; }

  int percent() const {
    const int rebate = type_ == TYPE_PRAY ? room<ShopClr>().prayRebate().percent : 0;
    return rebate > 0 ? rebate : percentOf(stock_.args());
  }

  void fill() {
    const Row table = config().table(kind_->goods);
    std::vector<Shelf> shelves;
    size_t count = 0;
    for (auto& item : stock_.shopitems()) {
      const Row goods = table[item.id()];
      if (!goods) continue;  // newer than these tables
      if (count++ % kSlots == 0) shelves.emplace_back();
      shelves.back().push_back({{type_, goods, percent()}, item.state() == kSold});
    }
    list.show(shelves, Reload::keepPlace);
    showNext();
    showBalance();
    showRebate();
  }

  // The black market has gone before new goods come, unless the merchant has settled.
  void showNext() {
    const int64_t stays = room<ShopClr>().heishiTime();
    leaves_.stop();
    if (type_ != TYPE_HEISHI || stays < 0) return ui.get<Label>("nextTTF").setText("下次进货 " + nextDelivery());
    leaves_.start(stays, {.text = [](int64_t left) {
                    return left > 0 ? "商人还停留 " + minutesText(left) : "黑市商人已经走了";
                  }});
  }

  void offer(const Row& goods) {
    kindOf(goods.num("itemID")) == thing::gear ? offer<BuyEquipPanel>(goods) : offer<BuyGoodsPanel>(goods);
  }
  template <class Dialog> void offer(const Row& goods) {
    if (!isOnSale(goods.id())) return;
    gameUI().follow<Dialog>(*this, [this, goods](Dialog& dialog) {
      if (!isOnSale(goods.id())) return false;
      dialog.show({type_, goods, percent()});
      return true;
    });
  }
  bool isOnSale(int id) const {
    return std::ranges::any_of(stock_.shopitems(),
                               [id](auto& item) { return item.id() == id && item.state() != kSold; });
  }

  void showBalance() {
    ui.get<Label>("balanceTTF").setText(balance(kind_->shown).value_or(0));
    showMoneyIcon(ui.get<Sprite>("coinSpr"), kind_->shown);
  }

  void showRebate() {
    const int now = percent();
    const bool resets = type_ == TYPE_PRAY && vestrin();
    prayNod.setVisible(resets);
    ui.get<Node>("nextNod").setVisible(!resets);
    ui.get<Node>("saleNod").setVisible(!resets && now != kFullPrice);
    ui.get<Label>("saleTTF").setText("全场" + std::to_string(now / 10) +
                                     (now % 10 ? "." + std::to_string(now % 10) : "") + "折!!!");
    if (!resets) return;
    ui.get<Label>("rebateTTF").setText(fmt::format("{}%", now));
    ui.get<Label>("resetsTTF")
        .setText(fmt::format("{}/{}", room<ShopClr>().prayRebate().resets,
                             config().prayConfig().num("prayShopFreeRefreshCount")));
  }

  void askForNew() {
    if (!kind_) return;
    const auto question = [this] {
      return fmt::format("显示一批新货物需要消耗{}{}\n是否继续？（今日已刷新{}次）", costOfNew(), kind_->word,
                         stock_.alreadybuy());
    };
    confirm(question, [this] {
      const int cost = costOfNew();
      if (balance(kind_->coin).value_or(0) < cost) return createAutoCloseAlert(kind_->word + std::string("不足!"));
      room<ShopClr>().shopFresh(type_);
      if (const char* item = type_ == TYPE_NORMAL ? "商店刷新" : type_ == TYPE_HEISHI ? "黑市刷新" : nullptr)
        reportPurchase(item, cost);
    });
  }
  int costOfNew() const {
    const Row costs = config().table("shopNormalFlush");
    return costs[std::min(stock_.alreadybuy() + 1, int(costs.size()))].num(kind_->cost);
  }

  void back() {
    if (type_ == TYPE_NORMAL || type_ == TYPE_HEISHI) gameUI().removeAllUIAndOpen();
    else close();
  }

  ShopQueryResultMessage stock_;
  int type_ = 0;
  const ShopKind* kind_ = nullptr;
  Sprite& keeperSpr = outlet("keeperSpr");
  Node& prayNod = outlet("prayNod");
  Countdown leaves_{ui.get<Label>("nextTTF")};
  Rows<ShopCell> list = rows<ShopCell>("listNod");
};

const RegisterScreen<Shop> registered;
const RegisterPiece<ShopCell> shelf;

}  // namespace
