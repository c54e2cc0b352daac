#include "GuildClr.h"
#include "bounds.h"
#include "clock.h"
#include "gonghui.pb.h"
#include "keys.h"
#include "rows.h"

namespace {

using netmessage::gonghui_pb::GHRecordStruct;

struct GhRecordCell : Piece {
  static constexpr auto layout = "GhRecordCell";
  using Piece::Piece;
  void show(const GHRecordStruct& entry) {
    static constexpr const char* kDone[] = {"加入军团", "被踢出军团", "成为参谋", "成为指挥官", "退出军团"};
    ui.get<Label>("timeTTF").setText(dateText("%Y年%m月%d日 %H:%M", entry.timestamp() / 1000));
    ui.get<Label>("nameTTF").setText(entry.playername());
    ui.get<Label>("doneTTF").setText(entryOr(kDone, entry.action() - 1, "取消参谋"));
  }
};

// Who came, went, rose and fell.
class GhRecordsPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhRecordsPanel;
  explicit GhRecordsPanel(Layout& layout) : BasePanel(layout) {
    ui.get<Label>("actBTF").setText("");
    button("closeMBn", [this] { close(); });
    ask(toGuild<GHRecordRequestMessage>(), [this](const GHRecordResultMessage& log) {
      ui.get<Label>("actBTF").setText(log.act());
      list.show(log.records());
    });
  }

 private:
  Rows<GhRecordCell> list = rows<GhRecordCell>("listNod");
};

const RegisterScreen<GhRecordsPanel> registered;
const RegisterPiece<GhRecordCell> cell;

}  // namespace
