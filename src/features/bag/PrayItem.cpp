#include "channel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "equip2.pb.h"
#include "gear/EquipInfoPanel.h"
#include "gear/gear_slots.h"
#include "gear/material.h"
#include "gear/ThingCell.h"
#include "help_panels.h"
#include "keys.h"
#include "page.h"
#include "popups.h"
#include "shop/ShopClr.h"
#include "tabs.h"
#include "wares.h"
#include "ways.h"

namespace {

constexpr int kOrange = 5;

// What may be given for pray coins: a heap of fragments, or one piece.
struct Offer {
  std::string key;  // as the request names it
  int id = 0, count = 1, price = 0;
  std::string name;
  std::shared_ptr<EquipItem> piece;
};

int rate(const char* name) { return config().prayConfig().num(name); }

std::vector<Offer> gearOffers() {
  std::vector<Offer> offers;
  auto pieces = materials([](const EquipItem& piece) {
    const int type = rowOf(piece).num("type");
    return ((type >= kWeapon && type <= kBoots) || type == kFashion) && rowOf(piece).num("colorID") == kOrange;
  });
  std::ranges::stable_sort(pieces, std::greater(),
                           [](auto& piece) { return std::pair(piece->level(), piece->equipid()); });
  for (auto& piece : pieces)
    offers.push_back({.key = piece->equipuid(),
                      .id = piece->equipid(),
                      .price = rate(rowOf(*piece).num("type") == kFashion ? "shizhuangRate" : "orangeEquipRate"),
                      .name = rowOf(*piece).text("equipName"),
                      .piece = piece});
  return offers;
}

std::vector<Offer> fragmentOffers() {
  std::vector<Offer> offers;
  for (auto& heap : fragments()) {
    const int id = heap->equipsuipianid();
    const Row gear = config().equipConfig()[gearOfFragment(id)];
    if (gear.num("colorID") < kOrange) continue;
    const int each = rate(gear.num("type") == kFashion ? "shizhuangSpRate" : "orangeEquipSpRate");
    offers.push_back({.key = std::to_string(id),
                      .id = id,
                      .count = heap->number(),
                      .price = each * heap->number(),
                      .name = config().equipSuipianConfig()[id].text("name")});
  }
  return offers;
}

std::vector<Offer> heroOffers(const PrayQueryResultMessage& prayer) {
  std::vector<Offer> offers;
  for (auto& heap : prayer.cardsplist())
    offers.push_back({.key = std::to_string(heap.itemid()),
                      .id = heap.itemid(),
                      .count = heap.itemnum(),
                      .price = heap.itemnum() * rate("heroSpRate"),
                      .name = config().cardSuipian()[heap.itemid()].text("name")});
  return offers;
}

struct OfferCell : ThingCell {
  using ThingCell::ThingCell;
  void show(const Offer& offer) {
    showThing(offer.piece
                  ? getEquipIconByData(EquipView::of(*offer.piece))  // with its level
                  : getLayerByItemID(offer.id, {.quality = kOrange, .count = offer.count, .kind = RectType::Fang}),
              kOrange);
    nameTTF.setText(offer.name);
  }
};

// The wishing well: heroes' fragments and the best gear for pray coins, sometimes twice as many.
class PrayItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_PrayItem;
  explicit PrayItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("fanhuiMBn", [this] { batch_ ? batchMode(false) : void(gameUI().removeAllUIAndOpen()); });
    button("resetMBn", [this] { resetRate(); });
    button("helpMBn", [] { showRules("pray"); });
    button("shopMBn", [] { room<ShopClr>().shopQuery(TYPE_PRAY); });
    button("batchMBn", [this] { batchMode(true); });
    button("sellMBn", [this] { exchangeMarked(); });
    list.each() = [this](OfferCell& cell, int i) { work(cell, offers_[size_t(i)]); };
    on<PrayQueryResultMessage>([this](auto& prayer) {
      prayer_ = prayer;
      told_ = true;
      showRate();
      fill(Reload::keepPlace);
    });
    on<PrayExchangeResultMessage>([](auto& got) {
      showPrayAward(got);
      if (got.type() == kType_CARDSP) client().send(PrayQueryRequestMessage());
    });
    keep(dataCenter().equipBagChanged.connect([this] {
      if (tab() == kType_PrayZB) fill(Reload::keepPlace);
    }));
    keep(dataCenter().suipianBagChanged.connect([this] {
      if (tab() == kType_ZBSP) fill(Reload::keepPlace);
    }));
    batchNod.setVisible(false);
    showRate();
    tabs.select(0);
    client().send(PrayQueryRequestMessage());
  }

 private:
  int tab() const { return tabs.selected() + 1; }

  void resetRate() {
    ask(PrayBaojilvResetRequestMessage(), [this](const PrayBaojilvResetResultMessage& now) {
      prayer_.set_todaypraybaojilv(now.todaypraybaojilv());
      prayer_.set_remindprayrefreshcount(now.remindprayrefreshcount());
      showRate();
    });
  }
  void showRate() {
    baojiTTF.setText(fmt::format("{}%", prayer_.todaypraybaojilv()));
    resetMBn.setCaption(fmt::format("重置 {}/{}", prayer_.remindprayrefreshcount(), rate("getCoinFreeRefreshCount")));
  }

  void fill(Reload how) {
    offers_ = tab() == kType_CARDSP ? heroOffers(prayer_) : tab() == kType_PrayZB ? gearOffers() : fragmentOffers();
    std::erase_if(marked_, [this](auto& key) { return !std::ranges::count(offers_, key, &Offer::key); });
    noneTTF.setVisible(offers_.empty() && (told_ || tab() != kType_CARDSP));
    list.show(offers_, how);
    totalTTF.setText(total());
  }

  void batchMode(bool on) {
    batch_ = on;
    marked_.clear();
    batchNod.setVisible(on);
    batchMBn.setVisible(!on);
    fill(Reload::top);
  }

  void work(OfferCell& cell, const Offer& offer) {
    cell.offer(
        offer.price, marked_.contains(offer.key),
        [this, key = offer.key] {
          if (batch_) mark(key);
        },
        "qidaobi.png");
    cell.priceNod.setPosition(172, 58);
    if (batch_) return;
    cell.act("兑换", [this, offer] { confirmPrayer(offer.price, tab(), {offer.key}); });
    if (!offer.piece) return;
    cell.onIcon(
        [piece = offer.piece] { gameUI().openOrGet<EquipInfoPanel>().show({.piece = piece, .readOnly = true}); });
  }

  int64_t total() const {
    int64_t sum = 0;
    for (auto& offer : offers_) sum += marked_.contains(offer.key) ? offer.price : 0;
    return sum;
  }
  void mark(const std::string& key) {
    if (!marked_.erase(key)) marked_.insert(key);
    totalTTF.setText(total());
    list.refresh();
  }
  void exchangeMarked() {
    if (marked_.empty()) return createAutoCloseAlert("请选择要兑换消耗的物品!");
    confirmPrayer(total(), tab(), {marked_.begin(), marked_.end()});
  }

  bool batch_ = false, told_ = false;
  PrayQueryResultMessage prayer_;
  std::vector<Offer> offers_;
  std::set<std::string> marked_;
  Label& baojiTTF = outlet("baojiTTF");
  Label& totalTTF = outlet("totalTTF");
  Label& noneTTF = outlet("noneTTF");
  Node& batchNod = outlet("batchNod");
  Button& batchMBn = outlet("batchMBn");
  Button& resetMBn = outlet("resetMBn");
  Rows<OfferCell> list = rows<OfferCell>("listNod", {.gap = 4});
  Tabs tabs{*this, {"tab1MBn", "tab2MBn", "tab3MBn"}, [this](int) {
              marked_.clear();
              fill(Reload::top);
            }};
};

const RegisterScreen<PrayItem> page;

bool isHere() { return build().GAME_NUM == GAME_NUM_VESTRIN; }
const RegisterWay way{kCCB_PrayItem, opens, [](auto key) { return isHere() ? systemLevel(key) : kNoLevel; }};

}  // namespace
