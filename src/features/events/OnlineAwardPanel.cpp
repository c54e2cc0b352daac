// Four presents for time in the game, one after the other.
#include "config.h"
#include "countdown.h"
#include "game_ui.h"
#include "huodong.pb.h"
#include "icons.h"
#include "item_detail.h"
#include "keys.h"
#include "draws/presents.h"
#include "row_state.h"
#include "rows.h"
#include "ways.h"

namespace {

enum { kLocked = 0, kReady = 1, kTaken = 3 };  // any other state: its time is running

struct Tier {
  int index, state;
  Row row;
};
bool runs(const Tier& tier) { return tier.state != kLocked && tier.state != kReady && tier.state != kTaken; }

struct OnlineAwardCell : Piece {
  static constexpr auto layout = "OnlineAwardCell";
  using Piece::Piece;
  void show(const Tier& tier) {
    const bool running = runs(tier);
    const int minutes = tier.row.num("minute");
    Node& row = outlet("rowNod");
    showRowState(row, tier.state == kReady   ? RowState::take
                      : tier.state == kTaken ? RowState::done
                      : running              ? RowState::go
                                             : RowState::later);
    ui.get<Node>("goMBn").setVisible(false);  // there is nothing to do but wait
    ui.get<Node>("runSpr").setVisible(running);
    const auto award = AwardView::of(tier.row);
    const Icon icon = getLayerByItemID(award);
    ui.get<Label>("nameTTF").setText(showIcon(outlet("iconNod"), icon));
    addClickEventForIcon(*icon.node, {.id = award.id});
    ui.get<Label>("contentTTF")
        .setText(running                 ? "开始在线计时"
                 : tier.state == kLocked ? "点击领取上一层奖励,开启计时!"
                                         : fmt::format("恭喜您在线时长已超过{}分钟!", minutes));
    ui.get<Label>("lockedTTF").setText(fmt::format("{}:00", minutes));
    wire(outlet("drawMBn"), [this, index = tier.index] {
      OnlineAwardDrawRequestMessage present;
      present.set_index(index);
      ask(present, [] {
        createAutoCloseAlert("领取成功!");
        client().send(OnlineAwardQueryRequestMessage());
      });
    });
  }
};

class OnlineAwardPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_OnlineAwardPanel;
  explicit OnlineAwardPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<OnlineAwardQueryResultMessage>([this](auto& online) { show(online); });
  }

 private:
  void show(const OnlineAwardQueryResultMessage& online) {
    std::map<int, int> states;
    for (auto& one : online.list()) states[one.index()] = one.state();
    std::vector<Tier> tiers;
    for (const Row row : config().table("onlineAwardConfig")) tiers.push_back({row.id(), states[row.id()], row});
    std::ranges::sort(tiers, {}, &Tier::index);
    list.show(tiers, Reload::keepPlace);
    tell(tiers, online.totaltime());
  }

  void tell(const std::vector<Tier>& tiers, int64_t seconds) {
    const auto running = std::find_if(tiers.rbegin(), tiers.rend(), runs);
    if (running != tiers.rend()) {
      noteTTF.setText("沙子漏完就开饭");
      return left.start(running->row.num("minute") * 60 - seconds,
                        {.ask = [] { client().send(OnlineAwardQueryRequestMessage()); }});
    }
    left.stop();
    const bool ready = std::ranges::find(tiers, kReady, &Tier::state) != tiers.end();
    timeTTF.setText(ready ? "开饭了" : "明天见");
    noteTTF.setText(ready ? "沙子漏完了，汤还热" : "今天的都端走了");
  }

  Label& timeTTF = outlet("timeTTF");
  Label& noteTTF = outlet("noteTTF");
  Countdown left{timeTTF};
  Rows<OnlineAwardCell> list = rows<OnlineAwardCell>("listNod");
};

const RegisterScreen<OnlineAwardPanel> panel;
const RegisterPiece<OnlineAwardCell> cell;

// The main screen asks for them, too, and opens nothing.
const RegisterWay way{
    kCCB_OnlineAwardPanel,
    [](Key key) { client().ask(OnlineAwardQueryRequestMessage(), Client::Turn::room, [key](auto&) { opens(key); }); }};

}  // namespace
