#include "SelectequipPanel.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "grow_dialogs.h"
#include "masks.h"

namespace {

// Every hero has wings of his own, which are sewn for him from feathers.
class BeishiComposePanelScreen final : public BasePanel, public BeishiComposePanel {
 public:
  using BeishiComposePanel::key;
  explicit BeishiComposePanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("hechengMBn", [this] { onCompose(); });
  }

  void show(int cardId, const std::string& card) override {
    cardUID = card;
    wings = config().cardinfo()[cardId].num("beishiID");
    const Row row = config().equipConfig()[wings], price = config().table("equipChibangBuild")[wings];
    EquipItem piece;
    piece.set_equipid(wings);
    showPiece(ui, piece, 5);
    ui.get<Label>("descBTF").setText(row.text("equipDesc"));
    ui.get<Label>("coinBTF").setText(price.num("needCoin"));
    std::vector<GrowthLine> lines{{mainGain(row, 1).name, "", mainGain(row, 1).text(), ""}};
    for (const Gain& gain : otherGains(row))
      if (gain.value > 0) lines.push_back({gain.name, "", gain.text(), ""});
    gains.show(lines);
    material.show(price.num("needSuipianID"), price.num("needBuildNum"));
    verdict = !material.enough()                            ? Verdict::fewFeathers
              : dataCenter().gold() < price.num("needCoin") ? Verdict::poor
                                                            : Verdict::ready;
  }

 private:
  enum class Verdict { unknown, ready, fewFeathers, poor };

  void onCompose() {
    if (verdict == Verdict::fewFeathers) return createAutoCloseAlert("碎片不足，不可合成！");
    if (verdict == Verdict::poor) return createAutoCloseAlert("金币不足，不可合成！");
    if (verdict != Verdict::ready) return;
    SmallLoading2::show();
    EquipChibangBuildRequestMessage request;
    request.set_chibangid(wings);
    request.set_carduid(cardUID);
    client().send(request);
    SmallLoading2::removeWhenAnswered();
  }

  std::string cardUID;
  int wings = 0;
  Verdict verdict = Verdict::unknown;
  MaterialBar material{*this};
  Rows<GrowthCell> gains = rows<GrowthCell>("gainsNod", {.gap = 4});
};

const RegisterScreen<BeishiComposePanelScreen> registered;

}  // namespace
