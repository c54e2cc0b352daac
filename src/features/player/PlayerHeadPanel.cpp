#include "account.pb.h"
#include "config.h"
#include "data_center.h"
#include "icons.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kPerRow = 4, kBasic = 2, kPurple = 4;

struct Head {
  int id, color;
};
// A heading, or up to four portraits.
struct HeadRow {
  bool basic = false, hero = false;
  std::vector<Head> heads;
  bool isHeading() const { return basic || hero; }
};

struct PlayerHeadRow : Piece {
  static constexpr auto layout = "PlayerHeadRow";
  using Piece::Piece;
  Node& basicNod = outlet("basicNod");
  Node& heroNod = outlet("heroNod");
  std::vector<Node*> places = outlets<Node>("head", 1, kPerRow, "Nod");

  void show(const HeadRow& row) {
    basicNod.setVisible(row.basic);
    heroNod.setVisible(row.hero);
    node().setSize({node().width(), heightOf(row)});
    for (size_t i = 0; i < row.heads.size(); ++i) {
      const Head head = row.heads[i];
      showIcon(*places[i], getLayerByItemID(head.id, {.quality = head.color}));
      onTap(*places[i], [head] {
        ChooseHeadImageRequestMessage choice;
        choice.set_type(head.color == kBasic ? 0 : 1);
        choice.set_cardid(head.id);
        client().send(choice);
      });
    }
  }
  static float heightOf(const HeadRow& row) { return row.basic ? 60 : row.hero ? 92 : 112; }
};

// The player's portrait: a basic one, or one of his purple heroes'.
class PlayerHeadPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PlayerHeadPanel;
  explicit PlayerHeadPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<ChooseHeadImageResultMessage>([this] { close(); });
    std::vector<Head> basic, heroes;
    for (Row row : config().cardinfo())
      if (row.num("basicImage") == 1) basic.push_back({row.id(), kBasic});
    for (auto& card : dataCenter().cardBagData())
      if (card->colorid() == kPurple) heroes.push_back({card->cardid(), kPurple});
    std::vector<HeadRow> rows;
    const auto add = [&rows](HeadRow heading, const std::vector<Head>& heads) {
      rows.push_back(heading);
      for (size_t i = 0; i < heads.size(); ++i) {
        if (i % kPerRow == 0) rows.emplace_back();
        rows.back().heads.push_back(heads[i]);
      }
    };
    add({.basic = true}, basic);
    add({.hero = true}, heroes);
    list.show(rows);
  }

 private:
  Rows<PlayerHeadRow> list = this->rows<PlayerHeadRow>("listNod");
};

const RegisterScreen<PlayerHeadPanel> registered;
const RegisterPiece<PlayerHeadRow> row;

}  // namespace
