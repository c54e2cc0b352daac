#include "GuozhanFormationPanel.h"

#include "FormationItem.h"
#include "TroopCell.h"
#include "arena/places.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "icons.h"
#include "screen.h"

namespace {

class GuozhanFormationPanelScreen final : public BasePanel, public GuozhanFormationPanel {
 public:
  using GuozhanFormationPanel::key;
  bool keepsUp() const override { return false; }  // the answer that closes it may be lost
  explicit GuozhanFormationPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("okMBn", [this] { close(); });
    button("bianduiMBn", [this] { edit(); });
    button("backMBn", [this] {
      BackFormationRequestMessage asked;
      asked.set_fid(fID_);
      client().send(asked);
    });
    button("toHallMBn", [this] {
      FormationToHallRequestMessage asked;
      asked.add_formations(fID_);
      client().send(asked);
    });
    setType(false);
    on<CheckZhenrongQueryResultMessage>([this](auto& troop) { show(troop); });
  }
  void setType(bool own) override {
    own_ = own;
    ui.get<Node>("selfNod").setVisible(own);
    ui.get<Node>("otherNod").setVisible(!own);
    for (auto* way : {"backMBn", "toHallMBn"})
      ui.get<Node>(way).setVisible(false);  // until it is told where the troop is
  }

 private:
  void show(const CheckZhenrongQueryResultMessage& troop) {
    fID_ = troop.fid();
    if (own_) {
      ui.get<Node>("backMBn").setVisible(troop.state() != kHome);
      ui.get<Node>("toHallMBn").setVisible(troop.state() == kHome);
    }
    ui.get<Node>("ghflagTTF").setVisible(!troop.gonghuiname().empty());
    ui.get<Label>("ghTTF").setText(troop.gonghuiname());
    ui.get<Label>("nameTTF").setText(troop.playername());
    ui.get<Label>("lvBTF").setText(troop.level());
    ui.get<Label>("zdlBTF").setText(troop.zhanli());
    showHead(ui.get<Node>("headNod"), troop.headcardid(), 68);
    showPlaces(*this, "item", Opponent::crew(troop.items()), {.facing = true});
  }

  void edit() {
    auto* page = gameUI().get<FormationItem>();
    const auto fID = fID_;
    close();
    if (page) page->addFormation(fID);
  }

  std::string fID_;
  bool own_ = false;
};

const RegisterScreen<GuozhanFormationPanelScreen> registered;

}  // namespace
