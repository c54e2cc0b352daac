#include "ArenaClr.h"
#include "offers.h"
#include "PvpPreFightPanel.h"
#include "arena.pb.h"
#include "config.h"
#include "countdown.h"
#include "data_center.h"
#include "help_panels.h"
#include "icons.h"
#include "keys.h"
#include "lineup/LineupPanel.h"
#include "lineup/LineupRow.h"
#include "lineup/keys.h"
#include "page.h"
#include "shop/ShopClr.h"
#include "zhenrong.pb.h"
#include "ways.h"

namespace {

constexpr int kRivals = 3, kVipThatBuys = 2;

// The arena: the player's place, three opponents, and who defends it meanwhile.
class PvpItem final : public BaseItem, public ArenaPage {
 public:
  using ArenaPage::key;
  explicit PvpItem(Layout& layout) : BaseItem(layout) {
    setHeadType(kType_Small);
    button("closeMBn", [] { gameUI().removeAllUIAndOpen(); });
    button("rankMBn", [] { gameUI().openOrGet(kCCB_RankingListPanel); });
    button("zhanbaoMBn", [] { gameUI().openOrGet(kCCB_ZhanbaoPanel); });
    button("guizeMBn", [] { showRules("arena"); });
    button("shopMBn", [] { room<ShopClr>().shopQuery(TYPE_PVP); });
    button("fszrMBn", setDefence);
    button("changeMBn", [] { client().send(ArenaQueryRequestMessage()); });
    button("clearMBn", [this] { clearRest(); });
    button("buyMBn", [this] { buyFight(); });
    for (int i = 1; i <= kRivals; ++i) button(fmt::format("fight{}MBn", i), [this, i] { challenge(i - 1); });
    for (auto* untold : {"countTTF", "zhanli1TTF", "zhanli2TTF", "zhanli3TTF"}) ui.get<Label>(untold).setText("");
    ui.get<Label>("needDiamondTTF").setText(restPrice());
    keep(dataCenter().cardBagChanged.connect([this](auto&) { showDefence(); }));
    on<ZhenrongAdjustResultMessage>([this] { showDefence(); });
    on<ArenaQueryResultMessage>([this](std::shared_ptr<ArenaQueryResultMessage> now) { show(std::move(now)); });
    showDefence();
    client().send(ArenaQueryRequestMessage());
  }

  bool offers(const std::string& playerUID) const override {
    return now_ &&
           std::ranges::any_of(now_->playersimpleinfo(), [&](auto& rival) { return rival.playeruid() == playerUID; });
  }
  int rank() const override { return now_ ? now_->playersimpleinfoofself().rank() : 0; }
  void fight(const std::string& playerUID) override {
    if (mayFight()) room<ArenaClr>().challenge(playerUID);
  }

 private:
  static void setDefence() { gameUI().openOrGet<LineupPanel>().show({.type = kCardPos_Pvp_FS}); }
  static int restPrice() { return config().table("arenaChallengeCD").num("needDiamond"); }

  void show(std::shared_ptr<ArenaQueryResultMessage> now) {
    now_ = std::move(now);
    const int rank = now_->playersimpleinfoofself().rank();
    showIcon(outlet("rankNod"), {rank > 0 ? digits("digit_", rank, 174) : nullptr}, 0.62f);
    showArenaBadge(outlet("junxianSpr"), rank);
    const int rivals = now_->playersimpleinfo_size();
    for (int i = 0; i < kRivals; ++i) showRival(i + 1, i < rivals ? &now_->playersimpleinfo(i) : nullptr);
    ui.get<Node>("nobodyNod").setVisible(!rivals);
    waitFor(now_->cdtime() / 1000);
  }

  void showRival(int place, const PlayerSimpleInfo* rival) {
    const auto name = [place](const char* what) { return fmt::format(fmt::runtime(what), place); };
    ui.get<Node>(name("rival{}Nod")).setVisible(rival);
    if (!rival) return;
    showHead(outlet(name("head{}Nod")), rival->headcardid(), 130);
    ui.get<Label>(name("name{}TTF")).setText(rival->playername());
    ui.get<Label>(name("lv{}TTF")).setText(rival->level());
    ui.get<Label>(name("rank{}TTF")).setText(fmt::format("第{}名", rival->rank()));
    ui.get<Label>(name("zhanli{}TTF")).setText(rival->zhanli());
    showArenaBadge(outlet(name("junxian{}Spr")), rival->rank());
  }

  void showDefence() {
    ui.get<Label>("zdlTTF").setText(lineupOf(kCardPos_Pvp_FS).power);
    defence_.show(viewsOf(kCardPos_Pvp_FS));
  }

  // The next challenge

  void waitFor(int64_t seconds) {
    rest_ = seconds;
    if (seconds > 0) left_.start(seconds, {.over = [this] { showFights(); }});
    else left_.stop();
    showFights();
  }

  void showFights() {
    if (!now_) return;
    ui.get<Label>("countTTF").setText(fmt::format("{}/{}", now_->challengeremain(), now_->challengetotal()));
    const bool none = !now_->challengeremain(), resting = !none && rest_ > 0;
    ui.get<Node>("buyNod").setVisible(none);
    ui.get<Node>("cdNod").setVisible(resting);
    ui.get<Node>("nocdNod").setVisible(!none && !resting);
  }

  // Whether the player can fight now. If not, he is told what is missing.
  bool mayFight() {
    if (!lineupOf(kCardPos_Pvp_FS).count) return say("请先设置竞技场防守阵容，再来挑战！"), false;
    if (!now_->challengeremain()) return say("挑战次数不足!"), false;
    if (rest_ > 0) return clearRest(), false;
    return true;
  }

  void challenge(int i) {
    if (!now_ || i >= now_->playersimpleinfo_size() || gameUI().get(kCCB_LineupPanel) || !mayFight()) return;
    const auto& rival = now_->playersimpleinfo(i);
    const auto fight = [uid = rival.playeruid()] { room<ArenaClr>().challenge(uid); };
    gameUI().openOrGet<PvpPreFightPanel>().show(
        {.captain = Opponent::of(rival), .fight = fight, .closeOnFight = true, .lineup = kCardPos_Pvp_GJ});
  }

  void clearRest() {
    buy(fmt::format("是否支付{}钻石清除冷却时间？", restPrice()), restPrice(),
        [this] { ask(ArenaClearCDRequestMessage(), [this] { waitFor(0); }); });
  }

  void buyFight() {
    if (!now_) return;
    if (dataCenter().vip() < kVipThatBuys) return say("Vip2级开启购买次数!");
    const auto next = [this] { return config().table("arenaBuy")[now_->alreadybuy() + 1]; };
    if (!next()) return;
    const int cost = next().num("cost");
    buy([next] { return fmt::format("是否支付{}钻石购买次数？", next().num("cost")); }, cost,
        [this, cost] {
          ask(ArenaBuyChallengeRequestMessage(), [this](const ArenaBuyChallengeResultMessage& now) { bought(now); });
          reportPurchase("重置竞技场", cost);
        });
  }

  void bought(const ArenaBuyChallengeResultMessage& fights) {
    now_->set_alreadybuy(fights.alreadybuy());
    now_->set_challengeremain(fights.challengeremain());
    now_->set_challengetotal(fights.challengetotal());
    showFights();
    client().send(ArenaQueryRequestMessage());
  }

  std::shared_ptr<ArenaQueryResultMessage> now_;  // nullptr before the first answer
  TimeLeft rest_;
  Countdown left_{ui.get<Label>("cdTTF")};
  LineupRow defence_{*this, "rowNod", "leftMBn", "rightMBn"};
};

const RegisterScreen<PvpItem> registered;
const RegisterWay way{kCCB_PvpItem, asks<ArenaQueryRequestMessage>, systemLevel};

}  // namespace
