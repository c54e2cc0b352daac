#include "AdvancePanel.h"
#include "config.h"
#include "equip.pb.h"
#include "growth.h"
#include "keys.h"

namespace {

// A pet grows up into the next one.
class PetColorUpPanel final : public AdvancePanel {
 public:
  static constexpr auto key = kCCB_PetColorUpPanel;
  using AdvancePanel::AdvancePanel;

 private:
  void refresh() override {
    const Row table = config().equipConfig(), row = table[piece->equipid()];
    const int grade = row.num("colorID") + 1;
    const Row step = config().table("petAdvancedConfig")[grade], next = table[step.num("displayId")];
    if (!next) return;  // fully grown
    showSides(row, grade - 1, next, grade);
    gains.show(grownUp(row, next, piece->level()));
    showPrice(step.num("itemId"), step.num("needNum"), step.num("cost"));
    ui.get<Label>("foodTTF").setText(fmt::format("以后改吃{}，别的它一口不碰。", next.text("equipName")));
  }

  void advance() override { client().send(aboutGear<PetAdvancedRequestMessage>(piece->equipuid())); }
};

const RegisterScreen<PetColorUpPanel> registered;

}  // namespace
