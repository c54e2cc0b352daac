#include "AddMercenariesDialog.h"
#include "GuildClr.h"
#include "data_center.h"
#include "gonghui.pb.h"
#include "help_panels.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "tabs.h"
#include "zhenrong.pb.h"

namespace {

using namespace netmessage::gonghui_pb;
using Posts = GHQueryGuyongjunResultMessage;

constexpr int kPosts = 2;

std::string lentFor(int64_t milliseconds) {
  const int64_t minutes = milliseconds / 60000;
  return minutes < 60 ? fmt::format("{}分钟", minutes) : fmt::format("{}小时{}分钟", minutes / 60, minutes % 60);
}

struct GhMercenaryCell : Piece {
  static constexpr auto layout = "GhMercenaryCell";
  static constexpr int perRow = 3;
  using Piece::Piece;
  void show(const GHGuyongjunCardStruct& one) {
    ui.get<Label>("nameTTF").setText(showIcon(outlet("iconNod"), getHeadIconById(CardView::of(one))));
    ui.get<Label>("priceTTF").setText(one.price());
  }
};

// The two heroes whom the player lends, and those of the others.
class GhMercenariesPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhMercenariesPanel;
  explicit GhMercenariesPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("shuomingMBn", [] { showRules("guyongjun"); });
    for (int n = 1; n <= kPosts; ++n) {
      button(fmt::format("guidui{}MBn", n), [this, n] { recall(n - 1); });
      button(fmt::format("add{}MBn", n), [this] { offerToLend(posts_); });
    }
    on<Posts>([this](auto& posts) { show(posts); });
    on<GHAddGuyongjunResultMessage>(query);
    tabs.select(0);
    show({});
  }

 private:
  void show(const Posts& posts) {
    posts_ = posts;
    for (int n = 1; n <= kPosts; ++n) {
      const auto outlet = [&](const char* name, const char* kind) { return fmt::format("{}{}{}", name, n, kind); };
      const bool lent = n <= posts.selfguyongjun_size();
      ui.get<Node>(outlet("have", "Nod")).setVisible(lent);
      ui.get<Node>(outlet("null", "Nod")).setVisible(!lent);
      if (!lent) continue;
      auto& post = posts.selfguyongjun(n - 1);
      ui.get<Label>(outlet("gold", "BTF")).setText(post.totalgain());
      ui.get<Label>(outlet("time", "BTF")).setText(lentFor(post.totaltime()));
      auto& bag = dataCenter().cardBagData();
      const auto card = std::ranges::find(bag, post.carduid(), [](auto& one) { return one->carduid(); });
      showIcon(ui.get<Node>(outlet("icon", "Nod")), card == bag.end() ? Icon() : getHeadIconById(CardView::of(**card)));
    }
    list.show(posts.otherguyongjun(), Reload::keepPlace);
  }
  static void query() { client().send(toGuild<GHQueryGuyongjunRequestMessage>()); }
  void recall(int at) {
    if (at >= posts_.selfguyongjun_size()) return;
    GHDelGuyongjunRequestMessage home;
    home.set_carduid(posts_.selfguyongjun(at).carduid());
    ask(toGuild(home), query);
  }

  Posts posts_;
  Rows<GhMercenaryCell> list = rows<GhMercenaryCell>("listNod");
  Tabs tabs{*this, {"tab1MBn", "tab2MBn"}, [this](int tab) {
              ui.get<Node>("postsNod").setVisible(tab == 0);
              ui.get<Node>("listNod").setVisible(tab == 1);
            }};
};

const RegisterScreen<GhMercenariesPanel> panel;
const RegisterPiece<GhMercenaryCell> offered;

}  // namespace
