#include "ProtectPrincessDialog.h"

#include "ProtectClr.h"
#include "draws/arrival.h"
#include "icons.h"
#include "protect.pb.h"

namespace {

class ProtectPrincessDialogScreen final : public BasePanel, public ProtectPrincessDialog {
 public:
  using ProtectPrincessDialog::key;
  explicit ProtectPrincessDialogScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("sureMBn", [this] { close(); });
  }

  void setData(const ProtectDrawAwardResultMessage& chest) override {
    ui.get<Label>("jbTTF").setText(chest.coin());
    ui.get<Label>("jzTTF").setText(chest.protectcoin());
    ui.get<Node>("awardNod").setVisible(chest.awards_size());
    ui.run("lightTL");
    if (!chest.awards_size()) return;
    const auto award = AwardView::of(chest.awards(0));
    ui.get<Label>("nameBTF").setText(
        showIcon(outlet("itemNod"), getLayerByItemID(award.id, {.quality = award.color, .kind = RectType::Fang})));
    ui.get<Label>("numBTF").setText(fmt::format("x{}", award.num));
    if (isHero(award.id)) showArrival(award);
  }

  void closed() override {
    if (auto* road = gameUI().get<ProtectPrincessPanel>()) road->playAnimation();
  }
};

const RegisterScreen<ProtectPrincessDialogScreen> registered;

}  // namespace
