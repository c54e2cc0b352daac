#include "GuildClr.h"
#include "gonghui.pb.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"

namespace {

using netmessage::gonghui_pb::GHApplyStruct;

struct GhApplyCell : Piece {
  static constexpr auto layout = "GhApplyCell";
  using Piece::Piece;
  void show(const GHApplyStruct& one) {
    ui.get<Label>("nameTTF").setText(one.playername());
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", one.playerlevel()));
    showHead(outlet("headNod"), one.headid(), 68);
  }
};

// The players who want to join. An application disappears when it has been answered.
class GhApplyPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhApplyPanel;
  explicit GhApplyPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list.each() = [this](GhApplyCell& cell, int i) {
      const auto uid = all_[size_t(i)].playeruid();
      cell.button("agreeMBn", [this, uid] { answer(uid, 0); });
      cell.button("refuseMBn", [this, uid] { answer(uid, 1); });
    };
    ask(toGuild<GHQueryApplyRequestMessage>(), [this](const GHQueryApplyResultMessage& result) {
      all_.assign(result.apply().begin(), result.apply().end());
      show();
    });
  }

 private:
  void show() {
    list.show(all_, Reload::keepPlace);
    ui.get<Node>("noneBTF").setVisible(all_.empty());
  }
  void answer(const std::string& uid, int state) {
    GHHandleApplyRequestMessage handle;
    handle.set_applyuid(uid);
    handle.set_state(state);
    request(toGuild(handle), [this, uid] {
      std::erase_if(all_, [&](auto& one) { return one.playeruid() == uid; });
      show();
    });
  }

  std::vector<GHApplyStruct> all_;
  Rows<GhApplyCell> list = rows<GhApplyCell>("listNod");
};

const RegisterScreen<GhApplyPanel> registered;
const RegisterPiece<GhApplyCell> cell;

}  // namespace
