#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "tower.pb.h"

namespace {

struct DMRankingListCell : Piece {
  static constexpr auto layout = "DMRankingListCell";
  using Piece::Piece;
  void show(const netmessage::tower_pb::TowerRankStruct& one) {
    showIcon(outlet("numNod"), {rankBadge(one.rank())});
    ui.get<Label>("nameBTF").setText(one.playername());
    ui.get<Label>("lvBTF").setText(fmt::format("Lv.{}", one.playerlevel()));
    ui.get<Label>("starNumBTF").setText(one.maxstar());
    auto& head = ui.get<Node>("headiconNod");
    head.removeAllChildren();
    if (one.headid()) showIcon(head, {roundHead(one.headid(), 68)});
  }
};

// Who got deepest, by stars.
class DMRankingListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_DMRankingListPanel;
  explicit DMRankingListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<TowerRankQueryResultMessage>([this](auto& ranking) { list.show(ranking.rankitems()); });
    client().send(TowerRankQueryRequestMessage());
  }

 private:
  Rows<DMRankingListCell> list = rows<DMRankingListCell>("listNod");
};

const RegisterScreen<DMRankingListPanel> registered;
const RegisterPiece<DMRankingListCell> row;

}  // namespace
