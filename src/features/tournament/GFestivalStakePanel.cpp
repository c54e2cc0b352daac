#include "betting.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"

namespace {

using Contestant = netmessage::festival_pb::BattleStruct;
constexpr int kFirst = 32, kFinal = 2;

struct Pair {
  Contestant one, other;
};

// A match of two captains, each from his own sea.
struct GFestivalStakeCell : Piece {
  static constexpr auto layout = "GFestivalStakeCell";
  using Piece::Piece;
  std::function<void()> open;
  void show(const Pair& pair) {
    const bool over = pair.one.iswin() || pair.other.iswin();
    showSide(1, pair.one, over);
    showSide(2, pair.other, over);
    auto& match = button("matchMBn", [this] { open(); });
    match.setVisible(!pair.one.playeruid().empty() && !pair.other.playeruid().empty());
    match.setNormalFrame(over ? "jingcai/ciyuan_jingcai_hf.png" : "jingcai/ciyuan_jingcai_jc.png");
    const auto own = [](const Contestant& who) { return who.playeruid().ends_with(":" + dataCenter().playerUID()); };
    ui.get<Sprite>("rowSpr").setFrame(own(pair.one) || own(pair.other) ? "row_on.png" : "row.png");
  }

 private:
  void showSide(int side, const Contestant& who, bool over) {
    const auto name = [side](const char* what) { return fmt::format(fmt::runtime(what), side); };
    showIcon(outlet(name("head{}Nod")), {who.playeruid().empty() ? nullptr : roundHead(who.headid(), 74)});
    ui.get<Label>(name("name{}TTF")).setText(who.playername());
    ui.get<Label>(name("lv{}TTF"))
        .setText(who.playeruid().empty() ? "" : fmt::format("Lv.{}  {}", who.playerlevel(), seaOf(who.playeruid())));
    ui.get<Node>(name("bet{}Nod")).setVisible(!over && who.isstake());
    auto& result = ui.get<Sprite>(name("result{}Spr"));
    result.setVisible(over);
    result.setFrame(who.iswin() ? "saichang/ciyuan_saichang_shengli.png" : "saichang/ciyuan_saichang_shibai.png");
  }
};

// The seas' bracket, a stage at a time.
class GFestivalStakePanel final : public BettingPage<GFestival> {
 public:
  static constexpr auto key = kCCB_GFestivalStakePanel;
  explicit GFestivalStakePanel(Layout& layout) : BettingPage(layout, kFirst) {
    button("lastMBn", [this] { step(asked_ * 2); });
    button("nextMBn", [this] { step(asked_ / 2); });
    list_.each() = [this](GFestivalStakeCell& cell, int row) {
      cell.open = [this, match = count_ - 1 - row] { openMatch(match); };
    };
    query(type_);
  }

 private:
  void step(int type) {
    if (type >= kFinal && type <= kFirst) query(type);
  }

  void draw() override {
    ui.get<Sprite>("titleSpr").setFrame(fmt::format("yiciyuan/yiciyuan_{}qiang.png", type_));
    ui.get<Node>("lastMBn").setVisible(type_ < kFirst);
    ui.get<Node>("nextMBn").setVisible(type_ > kFinal);
    std::vector<Pair> pairs;  // the first match at the bottom
    count_ = matches();
    for (int match = count_ - 1; match >= 0; --match)
      pairs.push_back({contestant(2 * match), contestant(2 * match + 1)});
    list_.show(pairs, Reload::keepPlace);
  }

  int count_ = 0;
  Rows<GFestivalStakeCell> list_ = rows<GFestivalStakeCell>("listNod");
};

const RegisterScreen<GFestivalStakePanel> registered;
const RegisterPiece<GFestivalStakeCell> row;

}  // namespace
