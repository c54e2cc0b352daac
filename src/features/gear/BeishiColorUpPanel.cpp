#include "AdvancePanel.h"
#include "action.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "growth.h"
#include "keys.h"
#include "sound_handler.h"

namespace {

// Wings take the next colour.
class BeishiColorUpPanel final : public AdvancePanel {
 public:
  static constexpr auto key = kCCB_BeishiColorUpPanel;
  using AdvancePanel::AdvancePanel;

 private:
  Row step() const { return nextColour(piece->equipid(), piece->color()); }

  void refresh() override {
    const Row row = rowOf(*piece), next = step();
    if (!next) return;  // at the top
    showSides(row, piece->color(), row, piece->color() + 1);
    gains.show(grownByQuality(row, piece->level(), piece->color()));
    showPrice(next.num("needSuipianID"), next.num("needNum"), next.num("needCoin"));
  }

  void advance() override {
    const int limit = step().num("levelLimit");
    if (limit > piece->level()) return createAutoCloseAlert(fmt::format("需要{}级可以进阶!", limit));
    ask(aboutGear<EquipChibangColorUpRequestMessage>(piece->equipuid()),
        [this, to = piece->color() + 1](const EquipChibangColorUpResultMessage& now) { advanced(to, now.ismax()); });
  }
  void advanced(int colour, bool isTop) {
    if (isTop) {
      close();
      return createAutoCloseAlert("进阶成功,该翅膀已经进阶到顶级！");
    }
    piece->set_color(colour);  // the bag may hear of it before or after
    refresh();
    showAction();
  }

  // Four words drop in, one after the other. All go once the last has landed.
  void showAction() {
    soundHandler().playFanfare("ui_card_stageup", 5, *this);
    for (int i = 0; i < 4; ++i) {
      auto& word = ui.get<Node>(fmt::format("word{}Spr", i + 1));
      word.stopAllActions();
      word.setVisible(false);
      word.setY(320);
      word.run(act::sequence(act::delay(.2 * i), act::show(),
                             act::parallel(act::fadeIn(.2), act::moveBy(.2, {0, -230})), act::delay(.2 * (3 - i)),
                             act::hide()));
    }
  }
};

const RegisterScreen<BeishiColorUpPanel> registered;

}  // namespace
