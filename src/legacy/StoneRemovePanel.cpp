/*
 * Shows a gem's icon, name, description and gains, and offers to take it out of its gear. The
 * removal button passes the price and the request on to buy(), and the server's result closes the
 * panel.
 */
#include "StoneRemovePanel.h"

#include "config.h"
#include "equip.pb.h"
#include "gear/gains.h"
#include "gear/gear_sheet.h"
#include "gear/gear_slots.h"
#include "gear/growth.h"
#include "icons.h"
#include "rows.h"

namespace legacy {
namespace {

class Panel final : public BasePanel, public StoneRemovePanel {
 public:
  using StoneRemovePanel::key;
  static constexpr auto layout = "legacy/StoneRemovePanel";
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<StoneRemoveResultMessage>([this] { close(); });
  }

  void setData(int gem, const std::string& holder) override {
    const Row row = config().equipConfig()[gem];
    ui.get<Label>("nameTTF").setText(showIcon(ui.get<Node>("iconNod"), getLayerByItemID(gem)));
    ui.get<Label>("descTTF").setText(row.text("equipDesc"));
    typeBadge(ui.get<Sprite>("typeSpr"), row.num("type"), kPet);
    showGains(row);
    // Bound anew with each gem, so that the tap uses the present gem and holder. A gem that sits
    // in no gear has no button.
    button("removeMBn", [this, gem, holder] {
      after(0.05, [this, gem, holder] { offer(gem, holder); });
    }).setVisible(!holder.empty());
  }

 private:
  void showGains(const Row& gem) {
    std::vector<GainLine> lines;
    // Without a mainPropID the other gains are left out too. A main gain of 0 drops just its own
    // line.
    if (gem.num("mainPropID")) {
      if (const Gain main = mainGain(gem, 1); main.value != 0) lines.push_back({main.name + ":", main.text()});
      for (auto& gain : otherGains(gem)) lines.push_back({gain.name + ":", gain.text()});
    }
    gains_.show(lines);
  }

  void offer(int gem, const std::string& holder) {
    const int cost = config().stoneComposeConfig()[gem].num("changeCost");
    // The callback has its own copy of the UID and needs nothing from the panel.
    buy(fmt::format("是否支付{}钻石卸下钻石？", cost), cost,
        [holder] { client().send(aboutGear<StoneRemoveRequestMessage>(holder)); });
  }

  Rows<GainRow> gains_ = rows<GainRow>("gainsNod");
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
