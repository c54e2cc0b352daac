#include "account.pb.h"
#include "config.h"
#include "data_center.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

constexpr int kBasic = 2, kPurple = 4;  // qualities

enum class Heading { basic, heroes };
struct HeadingRow : Piece {
  static constexpr auto layout = "PlayerHeadHeading";
  using Piece::Piece;
  static float heightOf(Heading heading) { return heading == Heading::basic ? 60 : 92; }
  void show(Heading heading) {
    ui.get<Node>("basicNod").setVisible(heading == Heading::basic);
    ui.get<Node>("heroNod").setVisible(heading == Heading::heroes);
  }
};

struct Head {
  int id, color;
};
struct HeadCell : Piece {
  static constexpr auto layout = "PlayerHeadCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  void show(const Head& head) {
    showIcon(outlet("headNod"), getLayerByItemID(head.id, {.quality = head.color}));
    onTap(node(), [this, head] {
      ChooseHeadImageRequestMessage choice;
      choice.set_type(head.color == kBasic ? 0 : 1);
      choice.set_cardid(head.id);
      ask(choice, [] { gameUI().remove(kCCB_PlayerHeadPanel); });
    });
  }
};

// The player's portrait: a basic one, or that of a hero who is purple or better.
class PlayerHeadPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_PlayerHeadPanel;
  explicit PlayerHeadPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    std::vector<std::variant<Heading, Head>> lines{Heading::basic};
    for (Row row : config().cardinfo())
      if (row.num("basicImage") == 1) lines.push_back(Head{row.id(), kBasic});
    lines.push_back(Heading::heroes);
    for (auto& card : dataCenter().cardBagData())
      if (card->colorid() >= kPurple) lines.push_back(Head{card->cardid(), card->colorid()});
    list.show(lines);
  }

 private:
  Rows<HeadingRow, HeadCell> list = rows<HeadingRow, HeadCell>("listNod");
};

const RegisterScreen<PlayerHeadPanel> registered;
const RegisterPiece<HeadingRow> heading;
const RegisterPiece<HeadCell> cell;

}  // namespace
