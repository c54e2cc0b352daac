#include "TechLevelUpPanel.h"
#include "Workplace.h"
#include "guozhan.pb.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "tabs.h"

namespace {

using Study = netmessage::guozhan_pb::TechInfo;
constexpr int kSoldiers = 1;  // a technology's type; all others are talents

struct TechCell : Piece {
  static constexpr auto layout = "TechCell";
  static constexpr int perRow = 2;
  using Piece::Piece;
  void show(const TechChoice& tech) {
    showTechIcon(ui.get<Node>("iconNod"), tech.technology);
    ui.get<Label>("nameTTF").setText(tech.technology.rows("childs")[tech.level].text("name"));
    ui.get<Label>("lvTTF").setText(fmt::format("{}级", tech.level));
  }
};

// The workshop, where the guild learns.
class TechItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_TechItem;
  explicit TechItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    for (int n : {1, 2}) button(fmt::format("jiasu{}MBn", n), [this, n] { hurry(n); });
    list.each() = [this](TechCell& cell, int i) {
      const auto open = [this, tech = shown_[size_t(i)]] { onLevelUp(tech); };
      cell.button("levelUpMBn", open);
      cell.onTap(cell.ui.get<Node>("iconNod"), open);
    };
    on<TechQueryResultMessage>([this](auto& told) { show(told); });
  }

 private:
  const Study& study(int n) const { return n == 1 ? told_.techone() : told_.techtwo(); }
  int levelOf(int tech) const {
    const auto known = std::ranges::find_if(told_.techs(), [tech](auto& one) { return one.id() == tech; });
    return known == told_.techs().end() ? 0 : known->level();
  }

  void show(const TechQueryResultMessage& told) {
    told_ = told;
    showTab(tabs.selected(), Reload::keepPlace);
    if (!std::exchange(filled_, true)) tabs.select(0);
    first.show(told.techone().id(), told.techone().resttime());
    second.show(told.techtwo().id(), told.techtwo().resttime());
    for (int n : {1, 2}) {
      Node& icon = ui.get<Node>(fmt::format("icon{}Nod", n));
      icon.removeAllChildren();
      if (study(n).id() && study(n).resttime() > 0)
        showTechIcon(icon, config().table("technologyConfig")[study(n).id()]);
    }
  }

  void showTab(int tab, std::optional<Reload> how = {}) {
    shown_.clear();
    for (const Row row : config().table("technologyConfig"))
      if ((row.num("type") == kSoldiers) == (tab == 0)) shown_.push_back(choice(row));
    list.show(shown_, how);
  }
  TechChoice choice(const Row& row) const {
    const int id = row.num("id"), one = study(1).id(), two = study(2).id();
    return {.technology = row, .level = levelOf(id), .isfull = one && two, .isLevelUpNow = id == one || id == two};
  }

  void onLevelUp(const TechChoice& tech) {
    if (!tech.technology.rows("childs")[tech.level + 1]) return createAutoCloseAlert("该科技已达到顶级!");
    gameUI().follow<TechLevelUpPanel>(*this, [this, row = tech.technology](auto& dialog) {
      const auto now = choice(row);
      if (!row.rows("childs")[now.level + 1]) return false;
      dialog.show(now);
      return true;
    });
  }
  void hurry(int n) {
    const int id = study(n).id();
    if (!id) return createAutoCloseAlert("当前没有可加速的科技!");
    const auto next = [this, id] { return config().table("technologyConfig")[id].rows("childs")[levelOf(id) + 1]; };
    if (!next()) return createAutoCloseAlert("该科技已经满级!");
    const auto price = [this, n, id, next] { return study(n).id() == id ? next().num("speedCost") : 0; };
    offerHurry(*this, price, [id] {
      TechTimeReduceRequestMessage asked;
      asked.set_techid(id);
      client().send(asked);
    });
  }

  TechQueryResultMessage told_;
  std::vector<TechChoice> shown_;
  bool filled_ = false;
  Rows<TechCell> list = rows<TechCell>("listNod");
  Tabs tabs{*this, {"soliderMBn", "talentMBn"}, [this](int tab) { showTab(tab); }};
  Workplace<TechQueryRequestMessage> first{*this, 1}, second{*this, 2};
};

const RegisterScreen<TechItem> registered;
const RegisterPiece<TechCell> cell;

}  // namespace
