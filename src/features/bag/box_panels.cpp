// What comes out of boxes: one thing of the player's choice, or all at once.
#include "action.h"
#include "bag_panels.h"
#include "config.h"
#include "data_center.h"
#include "draws/arrival.h"
#include "draws/SevenDayAwardPanel.h"
#include "huodong.pb.h"
#include "icons.h"
#include "item.pb.h"
#include "keys.h"
#include "rows.h"

namespace {

struct BoxCell : Piece {
  static constexpr auto layout = "BoxCell";
  using Piece::Piece;
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  Node& chosenSpr = outlet("chosenSpr");
  void show(const AwardView& award) {
    nameTTF.setText(showIcon(iconNod, getLayerByItemID(award)));
    chosenSpr.setVisible(false);
  }
};

class ChoiceBox final : public BasePanel, public ChoiceBoxPanel {
 public:
  using ChoiceBoxPanel::key;
  explicit ChoiceBox(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("drawMBn", [this] { take(); });
    list.each() = [this](BoxCell& cell, int i) {
      const int id = awards_[size_t(i)].id;
      cell.chosenSpr.setVisible(id == chosen_);
      cell.onTap(cell.iconNod, [this, id] {
        chosen_ = id;
        list.refresh();
      });
    };
  }
  void show(int boxId) override {
    box_ = boxId;
    chosen_ = 0;
    const Row row = config().choiceBoxConfig()[boxId];
    ui.get<Label>("titleTTF").setText(row.text("packageName"));
    ui.get<Label>("descTTF").setText(row.text("desc"));
    awards_ = awardViews(row.rows("award"));
    list.show(awards_);
  }

 private:
  void take() {
    if (!box_ || !chosen_) return;
    rememberHeroes();
    UseChoiceBoxRequestMessage request;
    request.set_itemid(box_);
    request.set_choiceitemid(chosen_);
    client().send(request);
  }
  int box_ = 0, chosen_ = 0;
  std::vector<AwardView> awards_;
  Rows<BoxCell> list = rows<BoxCell>("listNod", {.perRow = 3});
};

// All of them stand in a list; each shows itself when its turn comes, and every fifth row the list moves on.
class UseAll final : public BasePanel, public UseAllGoldBoxAndTreasurePanel {
 public:
  using UseAllGoldBoxAndTreasurePanel::key;
  explicit UseAll(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
    list.each() = [this](BoxCell& cell, int i) { cell.node().setVisible(i < revealed_); };
  }
  void show(const std::vector<AwardView>& items) override {
    count_ = int(items.size());
    revealed_ = 0;
    finishNod.setVisible(false);
    list.view().setTouchEnabled(false);
    list.show(items, Reload::top);
    reveal();
  }

 private:
  static constexpr int kPerRow = 4, kRows = 4;
  static constexpr double kStep = 0.2;

  void reveal() {
    if (revealed_ == count_) {
      finishNod.setVisible(true);
      return list.view().setTouchEnabled(true);
    }
    const int row = revealed_ / kPerRow;
    if (revealed_ && revealed_ % (kPerRow * kRows) == 0) return scrollTo(float(row) * rowHeight());
    next_ = after(kStep, [this] { showNext(); });
  }
  void showNext() {
    if (auto* cell = list.cell(revealed_++)) {
      cell->node().setVisible(true);
      cell->node().setScale(0.6f);
      cell->node().run(act::scaleTo(0.12, 1));
    }
    reveal();
  }
  void scrollTo(float target) {
    constexpr double glide = 0.6;
    list.view().scrollTo(std::min(target, list.view().maxOffset()), glide);
    next_ = after(glide + kStep, [this] { showNext(); });
  }
  float rowHeight() const { return Layout(BoxCell::layout).root()->size().height; }

  int count_ = 0, revealed_ = 0;
  Timer next_;
  Node& finishNod = outlet("finishNod");
  Rows<BoxCell> list = rows<BoxCell>("listNod", {.perRow = kPerRow});
};

// The answers: a hero arrives with all pomp, other things are listed.
class BoxClr : public Clr {
 public:
  BoxClr() {
    on<UseChoiceBoxResultMessage>([](auto& got) {
      gameUI().remove(kCCB_ChoiceBoxPanel);
      const auto award = AwardView::of(got);
      if (isHero(award.id)) showArrival(award);
      else gameUI().openOrGet<SevenDayAwardPanel>().show({award});
    });
    on<UseAllTreasureResultMessage>([](auto& got) { showAll(got); });
    on<AllGoldBoxOpenResultMessage>([](auto& got) { showAll(got); });
  }

 private:
  template <class M> static void showAll(const M& got) {
    gameUI().openOrGet<UseAllGoldBoxAndTreasurePanel>().show(awardViews(got.items()));
  }
};

const RegisterScreen<ChoiceBox> choice;
const RegisterScreen<UseAll> all;
const RegisterPiece<BoxCell> cell;
const RegisterClr<BoxClr> clr;

}  // namespace
