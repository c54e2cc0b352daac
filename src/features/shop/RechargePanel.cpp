#include "Store.h"
#include "channel.h"
#include "clock.h"
#include "game_ui.h"
#include "keys.h"
#include "payment.h"
#include "quality.h"
#include "rewards.h"
#include "rows.h"
#include "vip.pb.h"
#include "vip_levels.h"

namespace {

// What is for sale, as any of its rows shows it.
struct Sale {
  Row row;
  ChargeType type = ChargeType::diamonds;
  std::string name, text;
  bool recommended = false;
  bool roomy = false;  // nothing but sales on the page: their rows stand further apart
};
struct MonthSale : Sale {};
struct PackSale : Sale {};
struct WideSale : Sale {};
using Sales = std::vector<std::variant<MonthSale, PackSale, WideSale>>;

struct SaleCell : Piece {
  using Piece::Piece;

 protected:
  void showSale(const Sale& sale) {
    const int diamonds = sale.row.num("needDiamond");
    ui.get<Label>("goodsNameBTF").setText(sale.name);
    ui.get<Label>("descriptionBTF").setText(sale.text);
    ui.get<Sprite>("iconNod").setFrame(fmt::format("charge_{}.png", sale.row.text("bagIcon")));
    ui.get<Node>("RecommendSpr").setVisible(sale.recommended);
    auto& buy = button("buyMBn", [diamonds, type = sale.type] { room<VipClr>().charge(diamonds, type); });
    buy.setCaption(yuanText(priceOf(diamonds)) + "元");
  }
  void showCase(const Sale& sale, const char* frame) {
    ui.get<Label>("amountTTF").setText(fmt::format("{}钻石", sale.row.num("needDiamond")));
    ui.get<Sprite>("caseSpr").setFrame(fmt::format(fmt::runtime(frame), std::clamp(sale.row.num("bagColor"), 1, 7)));
  }
};

struct RechargeMonthCell : SaleCell {
  static constexpr auto layout = "RechargeMonthCell";
  using SaleCell::SaleCell;
  static float heightOf(const Sale& sale) { return sale.roomy ? 184 : 0; }
  void show(const MonthSale& sale) { showSale(sale); }
};
struct RechargeCell : SaleCell {
  static constexpr auto layout = "RechargeCell";
  static constexpr int perRow = 3;
  using SaleCell::SaleCell;
  static float heightOf(const Sale& sale) { return sale.roomy ? 272 : 0; }
  void show(const PackSale& sale) {
    showSale(sale);
    showCase(sale, "charge_case{}.png");
  }
};
struct RechargeWideCell : SaleCell {
  static constexpr auto layout = "RechargeWideCell";
  static constexpr int perRow = 2;
  using SaleCell::SaleCell;
  static float heightOf(const Sale& sale) { return sale.roomy ? 220 : 0; }
  void show(const WideSale& sale) {
    showSale(sale);
    showCase(sale, "charge_wide{}.png");
  }
};

std::optional<MonthSale> monthCard(const VipChargeQueryResult& state) {
  const Row card = config().table("vipMonthCardConfig")[state.monthlycardid()];
  if (!card) return {};
  const int days = state.monthlycardremaindrawday();
  return MonthSale{{card, ChargeType::monthCard, card.text("monthlyCardName"),
                    days ? fmt::format("生效中,剩余{}天", days) : card.text("desc"), true}};
}

// Arranges what is for sale: three in a row, and the largest ones that are left over two in a row.
Sales salesOf(const VipChargeQueryResult& state) {
  std::vector<std::pair<Row, bool>> packs;
  for (auto& pack : state.diamondlibaos())
    if (const Row row = config().table("vipDiamondLibaoConfig")[pack.id()]) packs.emplace_back(row, pack.alreadybuy());
  std::ranges::stable_sort(packs, {}, [](auto& pack) { return pack.first.num("rank"); });
  const size_t over = packs.size() % 3, wide = over == 1 && packs.size() > 3 ? 4 : over;
  Sales sales;
  if (auto card = monthCard(state)) sales.push_back(*card);
  for (size_t i = 0; i < packs.size(); ++i) {
    const auto& [row, bought] = packs[i];
    const std::string extra = bought ? fmt::format("另赠送：{}钻石", row.num("otherExtraGain"))
                                     : fmt::format("另赠送：{}钻石\n(限购一次)", row.num("firstExtraGain"));
    const Sale sale{row, ChargeType::diamonds, row.text("name"), extra, row.num("tuijian") == 1};
    if (i + wide < packs.size()) sales.push_back(PackSale{sale});
    else sales.push_back(WideSale{sale});
  }
  return sales;
}

// Where diamonds are bought, and what they bring: the VIP levels.
class RechargePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_RechargePanel;
  explicit RechargePanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<VipChargeQueryResult>([this](auto& state) { show(state); });
    on<VipChargeDoneResult>([] { client().wonder(VipChargeQueryRequest(), {}); });
    ui.get<Bar>("progressbgSpr").setPercent(0);
    showNotice();
    sparkle({420, 560}, 1);
    sparkle({150, 250}, 1.5f);
    room<Store>().loadProducts();
    client().send(VipChargeQueryRequest());
  }

 private:
  void show(const VipChargeQueryResult& state) {
    const int charged = state.totalcharge();
    const auto [now, next] = vipTiers(charged);
    showLevel("cviplevelBTF", now);
    showLevel("vipNextLvNod", next);
    for (auto* part : {"vipNextLvIconSpr", "vipNextLvNod"}) ui.get<Node>(part).setVisible(bool(next));
    const int goal = next ? next.num("chargeMin") : charged;
    ui.get<Label>("vipExpBTF").setText(fmt::format("{}/{}", charged, goal));
    ui.get<Bar>("progressbgSpr").setPercent(next ? 100.f * float(charged) / float(goal) : 100);
    ui.get<Label>("nextVipLvTTF")
        .setText(next ? fmt::format("充值{}钻石将晋级", goal - charged) : "您的VIP等级已是最高级!");
    showGift(next ? now.num("vip") + 1 : 0);
    auto sales = salesOf(state);
    for (auto& any : sales) std::visit([&](Sale& sale) { sale.roomy = !next; }, any);
    list.show(sales, Reload::keepPlace);
  }

  void showLevel(const char* place, const Row& tier) {
    showIcon(ui.get<Node>(place), {digits("digit_", tier.num("vip"))}, 0.36f);
  }

  // Shows the gift of the next VIP level. At the highest level there is none, and the packs get its room.
  void showGift(int level) {
    giftNod.setVisible(level > 0);
    ui.get<Label>("awardtitleBTF").setText(fmt::format("Vip{}奖励", level));
    showRewards(ui.get<Node>("awardNod"), level ? vipGift(level) : std::vector<AwardView>(),
                {.step = 96, .scale = 0.62f, .names = true});
    if (level) return;
    vipPrivilegeMBn.setPosition(ui.get<Node>("highestNod").position());
    const float top = giftNod.y() + giftNod.height() / 2;
    list.view().setSize({list.view().width(), top - list.view().y()});
  }

  void showNotice() {
    const Row notice = config().table("sysInitPlayer");
    const bool shown = notice.num("isShow") == 1 && channel().notice != Channel::Notice::none;
    ui.get<Label>("selfNoticeTTF")
        .setText(shown ? notice.text(channel().notice == Channel::Notice::store ? "showMsgApple" : "showMsg") : "");
  }

  void sparkle(Point at, float scale) {
    effect("ui_liangdian", ui.get<Node>("mainNod"), at, {.frameTime = 0.1, .scale = scale});
    after(1 + 4 * randomSource().fraction(), [this, at, scale] { sparkle(at, scale); });
  }

  Node& giftNod = outlet("shouchongNod");
  Button& vipPrivilegeMBn = button("vipPrivilegeMBn", [] { gameUI().openOrGet(kCCB_VipPrivilegePanel); });
  Rows<RechargeMonthCell, RechargeCell, RechargeWideCell> list =
      rows<RechargeMonthCell, RechargeCell, RechargeWideCell>("listNod", {.gap = 2});
};

const RegisterScreen<RechargePanel> registered;
const RegisterPiece<RechargeMonthCell> month;
const RegisterPiece<RechargeCell> pack;
const RegisterPiece<RechargeWideCell> wide;

}  // namespace
