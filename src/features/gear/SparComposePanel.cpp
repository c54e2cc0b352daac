#include "SparComposePanel.h"

#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "grow_dialogs.h"
#include "material.h"
#include "offers.h"

namespace {

enum SparMaterial { gear = 1, crystal = 2 };

class SparComposePanelScreen final : public BasePanel, public SparComposePanel {
 public:
  using SparComposePanel::key;
  explicit SparComposePanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("hechengMBn", [this] { onCompose(); });
  }

  void show(int id) override {
    material = id;
    const Row row = config().equipConfig()[id];
    type = row.num("type") == kCrystal ? SparMaterial::crystal : SparMaterial::gear;
    const Row price = config().table("sparComposeConfig")[type == SparMaterial::crystal ? row.num("colorID") + 1 : 2];
    EquipItem product;
    product.set_equipid(price.num("displayId"));
    showPiece(ui, product, 6);
    ui.get<Label>("descBTF").setText(rowOf(product).text("equipDesc"));
    cost = price.num("cost");
    ui.get<Label>("costBTF").setText(cost);
    used = materials([id](const EquipItem& piece) { return piece.equipid() == id && !piece.stoneid(); });
    needed.show(getLayerByItemID(id), int(used.size()), price.num("needNum"));
    used.resize(std::min(used.size(), size_t(price.num("needNum"))));
  }

 private:
  void onCompose() {
    if (!needed.enough()) return createAutoCloseAlert("材料不足，不可合成！");
    useUp(
        *this, used, [this] { send(); }, "消耗装备已经被强化过，是否继续？");
  }

  void send() {
    EquipSparComposeRequestMessage request;
    request.set_id(material);
    request.set_type(type);
    close();
    client().send(request);
    reportPurchase("晶石 合成", cost);
  }

  int material = 0, cost = 0;
  Records<EquipItem> used;
  SparMaterial type = SparMaterial::gear;
  MaterialBar needed{*this};
};

const RegisterScreen<SparComposePanelScreen> registered;

}  // namespace
