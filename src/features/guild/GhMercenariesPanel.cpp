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

constexpr size_t kPosts = 2;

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
    for (size_t n = 1; n <= kPosts; ++n) {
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
    arrange();
    for (size_t n = 1; n <= kPosts; ++n) {
      const auto outlet = [&](const char* name, const char* kind) { return fmt::format("{}{}{}", name, n, kind); };
      const auto* lent = lentAt(n - 1);
      ui.get<Node>(outlet("have", "Nod")).setVisible(lent);
      ui.get<Node>(outlet("null", "Nod")).setVisible(!lent);
      if (!lent) continue;
      ui.get<Label>(outlet("gold", "BTF")).setText(lent->totalgain());
      ui.get<Label>(outlet("time", "BTF")).setText(lentFor(lent->totaltime()));
      auto& bag = dataCenter().cardBagData();
      const auto card = std::ranges::find(bag, lent->carduid(), [](auto& one) { return one->carduid(); });
      showIcon(ui.get<Node>(outlet("icon", "Nod")), card == bag.end() ? Icon() : getHeadIconById(CardView::of(**card)));
    }
    list.show(posts.otherguyongjun(), Reload::keepPlace);
  }
  static void query() { client().send(toGuild<GHQueryGuyongjunRequestMessage>()); }
  // Each hero keeps his post when the other goes home.
  void arrange() {
    for (size_t at = 0; at < kPosts; ++at)
      if (!lentAt(at)) heroes_[at].clear();
    for (auto& lent : posts_.selfguyongjun()) {
      if (std::ranges::find(heroes_, lent.carduid()) != heroes_.end()) continue;
      if (const auto free = std::ranges::find(heroes_, ""); free != heroes_.end()) *free = lent.carduid();
    }
  }
  const GHGuyongjunSelfCardStruct* lentAt(size_t post) const {
    const auto& lent = posts_.selfguyongjun();
    const auto at = std::ranges::find(lent, heroes_[post], &GHGuyongjunSelfCardStruct::carduid);
    return at == lent.end() ? nullptr : &*at;
  }
  void recall(size_t post) {
    if (heroes_[post].empty()) return;
    GHDelGuyongjunRequestMessage home;
    home.set_carduid(heroes_[post]);
    ask(toGuild(home), query);
  }

  Posts posts_;
  std::array<std::string, kPosts> heroes_;  // by their posts
  Rows<GhMercenaryCell> list = rows<GhMercenaryCell>("listNod");
  Tabs tabs{*this, {"tab1MBn", "tab2MBn"}, [this](int tab) {
              ui.get<Node>("postsNod").setVisible(tab == 0);
              ui.get<Node>("listNod").setVisible(tab == 1);
            }};
};

const RegisterScreen<GhMercenariesPanel> panel;
const RegisterPiece<GhMercenaryCell> offered;

}  // namespace
