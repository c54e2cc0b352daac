/*
 * Asks whether to pay diamonds for new entries to a stage, and sends the reset if the player
 * agrees.
 */
#include "ChongzhiPanel.h"

#include "battle_handler.h"
#include "fb.pb.h"
#include "game_ui.h"
#include "keys.h"
#include "offers.h"
#include "StagesClr.h"

namespace {

class ChongzhiPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ChongzhiPanel;
  explicit ChongzhiPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("noMBn", [this] { close(); });
  }
  void show(const Row& stage, int bought) {
    // The table is keyed by the number of the coming reset: after 2 today, row 3 has the price.
    const int price = config().table("fbBuy")[bought + 1].num("diamond");
    ui.get<Label>("contentBTF")
        .setText(fmt::format("重置副本进入次数需要花费{}钻石\n是否继续？（今日已重置{}次）", price, bought));
    // Set anew on each show(), so the button reports the price that the text names.
    button("yesMBn", [this, id = stage.id(), map = stage.num("mapID"), price] {
      FBBuyChallengeRequestMessage reset;
      reset.set_mapid(map);
      reset.set_fbid(id);
      client().send(reset);
      reportPurchase("重置副本", price);
      close();
    });
  }
};

const RegisterScreen<ChongzhiPanel> registered;

}  // namespace

void offerEntries(const Piece& page, const Row& stage) {
  gameUI().follow<ChongzhiPanel>(page, [stage](ChongzhiPanel& dialog) {
    // Looked up afresh on each run, so the price follows buy(). done() counts the entries still
    // left, not those used.
    const auto* now = StagesClr::stage(stage.id());
    if (!now || now->done()) return false;  // a new day has new ones
    dialog.show(stage, now->buy());
    return true;
  });
}
