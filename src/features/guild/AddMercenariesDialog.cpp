/*
 * Shows the player's heroes whom he can lend to the guild and sends the server the one he taps.
 * offerToLend() opens the dialog, or takes the open one, and hands it the guild's posts; show()
 * leaves out the heroes already lent.
 */
#include "AddMercenariesDialog.h"

#include "data_center.h"
#include "gonghui.pb.h"
#include "GuildClr.h"
#include "icons.h"
#include "keys.h"
#include "rows.h"
#include "zhenrong.pb.h"

namespace {

using namespace netmessage::gonghui_pb;
using Posts = GHQueryGuyongjunResultMessage;

struct LentCell : Piece {
  static constexpr auto layout = "LentCell";
  static constexpr int perRow = 4;
  using Piece::Piece;
  void show(const std::shared_ptr<OneCardItem>& card) {
    ui.get<Label>("nameTTF").setText(showIcon(outlet("iconNod"), getHeadIconById(CardView::of(*card))));
  }
};

class AddMercenariesDialog final : public BasePanel {
 public:
  static constexpr auto key = kCCB_AddMercenariesDialog;
  explicit AddMercenariesDialog(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    list.each() = [this](LentCell& cell, int i) {
      // The uid is copied into the handler, so a tap doesn't depend on offered_, which show()
      // replaces.
      cell.onTap(cell.node(), [this, uid = offered_[size_t(i)]->carduid()] {
        GHAddGuyongjunRequestMessage lend;
        lend.set_carduid(uid);
        client().send(toGuild(lend));
        close();
      });
    };
    // Fills the list at once with empty posts, so nobody counts as lent until the real ones are
    // shown.
    show({});
  }
  void show(const Posts& posts) {
    // Starts from the whole crew each time, so a hero left out before can come back.
    offered_ = dataCenter().cardBagData();
    std::erase_if(offered_, [&](auto& card) {
      return !card->cardid() || std::ranges::find(posts.selfguyongjun(), card->carduid(),
                                                  &GHGuyongjunSelfCardStruct::carduid) != posts.selfguyongjun().end();
    });
    list.show(offered_);
  }

 private:
  Records<OneCardItem> offered_;
  Rows<LentCell> list = rows<LentCell>("listNod");
};

const RegisterScreen<AddMercenariesDialog> registered;
const RegisterPiece<LentCell> cell;

}  // namespace

void offerToLend(const GHQueryGuyongjunResultMessage& posts) { gameUI().openOrGet<AddMercenariesDialog>().show(posts); }
