#include "client.h"
#include "gonghui.pb.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"

namespace {

using netmessage::gonghui_pb::GHRankItemStruct;

struct GhRankCell : Piece {
  static constexpr auto layout = "GhRankCell";
  using Piece::Piece;
  void show(const GHRankItemStruct& one, int at) {
    showIcon(outlet("numNod"), {rankBadge(at + 1)});
    showIcon(outlet("logoNod"), {guildEmblem(one.logo(), 68)});
    showIcon(outlet("countryNod"), {getRaceIcon(one.countryid())});
    ui.get<Label>("nameTTF").setText(one.name());
    ui.get<Label>("zhanliTTF").setText(one.zhanli());
  }
};

// The guilds by their power; those without any take no place.
class GhRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhRankPanel;
  explicit GhRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(GHRankRequestMessage(), [this](const GHRankResultMessage& ranking) {
      std::vector<GHRankItemStruct> all(ranking.rankitems().begin(), ranking.rankitems().end());
      std::erase_if(all, [](auto& one) { return one.zhanli() <= 0; });
      std::ranges::stable_sort(all, std::greater(), &GHRankItemStruct::zhanli);
      list.show(all);
    });
  }

 private:
  Rows<GhRankCell> list = rows<GhRankCell>("listNod");
};

const RegisterScreen<GhRankPanel> registered;
const RegisterPiece<GhRankCell> cell;

}  // namespace
